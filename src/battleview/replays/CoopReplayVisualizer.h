#pragma once

#include "battleview/replays/ReplayVisualizer.h"

namespace corvane {

class QxCoopTask;

/// "CoopReplay": the battle that two players have just fought, which neither has seen yet. It runs by itself, and then
/// the map shows what it has brought.
class CoopReplayVisualizer final : public ReplayVisualizer {
 public:
  static void PlayCoopReplay(std::shared_ptr<ReplayData> replay, std::shared_ptr<QxCoopTask> task);

  void BeginScreen() override;
  void quitReplay() override { SkipReplay(); }
  void SkipReplay() { CompleteReplay(); }

 private:
  void SetAutoplay() override;
  void ShowResult() override;
  void Leave();

  std::shared_ptr<QxCoopTask> coopTask_;
  std::map<std::string, std::shared_ptr<BattleEntity>> heroes_;  // who has used something, by key
};

}  // namespace corvane

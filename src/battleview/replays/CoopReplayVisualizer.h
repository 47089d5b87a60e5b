#pragma once

#include "battleview/replays/ReplayVisualizer.h"

namespace corvane {

class QxCoopTask;

/// "CoopReplay": shows the battle that two players have just fought together. It starts automatically, and the map then
/// shows the rewards.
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
  std::map<std::string, std::shared_ptr<BattleEntity>> heroes_;  // units that used an ability, by key
};

}  // namespace corvane

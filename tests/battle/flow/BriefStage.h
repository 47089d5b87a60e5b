/*
 * Lets a battle that expects a screen run without one. Played steps pile up until the test calls
 * ShowAll, which reports them as shown and begins the next stage once the battle has moved on. The
 * host hands this stage over at once and keeps questions about sending again, so that a test can
 * answer them when it likes.
 */
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInstance.h"

namespace corvane {

/// Replaces the battle screen: shows each step for one frame and moves on to the next stage.
class BriefStage : public Stagehand {
 public:
  std::shared_ptr<ShowGroup> NewGroup() override { return std::make_shared<Step>(); }
  void Play(std::shared_ptr<ShowGroup> step) override { steps_.push_back(std::static_pointer_cast<Step>(step)); }

  void ShowAll(MissionInstance& battle) {
    // The list is emptied before the callbacks run, because they may play new steps, which then
    // wait for the next call instead of changing the list during the loop.
    for (const auto& step : std::exchange(steps_, {}))
      if (step->after) step->after();
    if (!battle.IsRunning() || battle.currentStage() == stage_) return;
    stage_ = battle.currentStage();
    // The first stage, 0, begins without this call; later ones need it before beginStage.
    if (stage_ > 0) battle.preStageBegin();
    battle.beginStage();
  }

 private:
  struct Step : ShowGroup {
    void OnShown(std::function<void()> then) override { after = std::move(then); }
    std::function<void()> after;
  };
  std::vector<std::shared_ptr<Step>> steps_;
  std::int32_t stage_ = -1;
};

/// A host for such battles.
struct BriefScreen : BattleHost {
  void ShowBattle(std::shared_ptr<MissionInstance>, std::function<void(std::shared_ptr<Stagehand>)> onReady) override {
    onReady(stage);
  }
  void AskToSendAgain(std::function<void(bool)> onTried) override { asked.push_back(std::move(onTried)); }
  std::shared_ptr<BriefStage> stage = std::make_shared<BriefStage>();
  std::vector<std::function<void(bool)>> asked;
};

}  // namespace corvane

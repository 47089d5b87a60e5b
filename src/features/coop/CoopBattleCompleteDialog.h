#pragma once

#include <functional>
#include <memory>

#include "features/rewards/ItemRewardDialog.h"

namespace engine {
class Text;
}

namespace corvane {

class QxCoopTask;

/// "CoopSyncResultsDialog": the result of a co-op battle, with its replay and the rewards to collect.
class CoopBattleCompleteDialog final : public ItemRewardDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Show(std::shared_ptr<QxCoopTask> task, std::function<void()> onCollected);

 private:
  void PlayReplay() const;
  void Collect();

  engine::Ref<engine::SceneObject> victoryTMP_, defeatTMP_, victoryFlare_, defeatFlare_, rewardsLabel_;
  engine::Ref<engine::Text> missionNameLabel_, completeButtonLabel_;
  std::shared_ptr<QxCoopTask> task_;
  std::function<void()> onCollected_;
};

}  // namespace corvane

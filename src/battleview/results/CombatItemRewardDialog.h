#pragma once

#include <memory>

#include "features/rewards/ItemRewardDialog.h"

namespace corvane {

class BaseRiftRegion;
class MissionInfo;

/// "CombatItemRewardDialog": what a battle of the map brought, with a way to fight it again and one to the next.
class CombatItemRewardDialog : public ItemRewardDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidCancel() override { DialogDidConfirm(); }

  using ItemRewardDialog::show;
  /// `isFirstComplete`: the node was won for the first time.
  void show(const QxReward_RewardDefinition& rewards, std::shared_ptr<MissionInfo> info, bool isFirstComplete);

 private:
  void ShowButtons(bool isFirstComplete);
  void OnRepeatMission();
  void OnNextMission();
  void Play(const std::string& nodeKey) const;

  engine::Ref<engine::SceneObject> repeatMapButton_, nextMapButton_;
  engine::Ref<engine::SceneObject> confirm_, collectButton_;  // the same, golden and plain
  std::shared_ptr<MissionInfo> info_;
  std::shared_ptr<BaseRiftRegion> region_;
};

}  // namespace corvane

#pragma once

#include <memory>

#include "features/rewards/ItemRewardDialog.h"

namespace corvane {

class BaseRiftRegion;
class MissionInfo;

/// "CombatItemRewardDialog": the rewards of a battle on the map, with buttons to repeat it and for the next one.
class CombatItemRewardDialog : public ItemRewardDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidCancel() override { DialogDidConfirm(); }

  using ItemRewardDialog::show;
  /// `isFirstComplete` is true for the first victory at this node.
  void show(const QxReward_RewardDefinition& rewards, std::shared_ptr<MissionInfo> info, bool isFirstComplete);

 private:
  void ShowButtons(bool isFirstComplete);
  void OnRepeatMission();
  void OnNextMission();
  void Play(const std::string& nodeKey) const;

  engine::Ref<engine::SceneObject> repeatMapButton_, nextMapButton_;
  engine::Ref<engine::SceneObject> confirm_, collectButton_;  // golden and plain versions of the same button
  std::shared_ptr<MissionInfo> info_;
  std::shared_ptr<BaseRiftRegion> region_;
};

}  // namespace corvane

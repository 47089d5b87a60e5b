#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "features/hud/HudIcon.h"
#include "features/rewards/RewardItemVis.h"
#include "protocol/timedrewards.h"

namespace corvane {

/// Fired with the active groups of timed rewards, or with nothing if the server did not answer.
struct UpdatedTimedRewards : EventManagerEvent {
  using Groups = std::vector<QxTimedRewards_GroupData>;
  explicit UpdatedTimedRewards(std::optional<Groups> groupDatas) : groupDatas(std::move(groupDatas)) {}
  std::optional<Groups> groupDatas;
};

/// The next timed reward with its countdown. A tap collects it, or shows what it will be.
class MainHudTimedRewardsController final : public HudIcon {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  /// Receives the reason if the group could not be started. Not called if the server does not answer.
  using OnStarted = std::function<void(bool success, const std::string& failReason)>;
  static void StartRewardGroup(const std::string& group, OnStarted callback, bool showDescriptiveErrors);

 private:
  void OnTimedRewardsUpdated(const UpdatedTimedRewards& update);
  void ShowRoot(bool isShown);
  void UpdateData();
  engine::Routine Count();
  void OnPressed();

  engine::Ref<engine::SceneObject> root_, shine_;
  engine::Ref<engine::Text> time_, quanity_;
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Button> collectButton_;
  std::optional<QxTimedRewards_GroupData> curGroup_;
  bool canBeCollected_ = false;
  engine::RoutineHandle countdown_;
};

/// "TimedRewardItemInfo": details of the next timed reward.
class TimedRewardItemInfoController final : public BasicDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetItem(const QxItem_ItemDefinition& item, const std::string& description);

 private:
  engine::Ref<RewardItemVis> rewardItem_;
  engine::Ref<engine::Text> description_;
};

}  // namespace corvane

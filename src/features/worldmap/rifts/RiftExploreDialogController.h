#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "features/worldmap/regions/ExploreRegion.h"
#include "protocol/reward.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class RewardItemPanel;
class RewardWindowCharacterPanel;

/// The rewards of an exploration in a row. The player can select equipment and jewels to sell.
class ExploreScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetRewards(const QxReward_RewardDefinition& rewards);
  void MarkAllForSale();
  std::vector<QxGukey> ItemsToBeSold() const;

 private:
  engine::Ref<engine::Text> headerText_;
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;
};

/// The panel of a rift: starts, stops and finishes explorations and shows their rewards. Part of the map's screen:
/// `riftExploreView->SetRegion(region)`.
class RiftExploreDialogController : public engine::Component,
                                    public ItemsOf<ExploreScrollViewContentCell, QxReward_RewardDefinition> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override;

  void SetRegion(std::shared_ptr<ExploreRegion> region);

 private:
  void Show(ExploreScrollViewContentCell& cell, const QxReward_RewardDefinition& rewards) override {
    cell.SetRewards(rewards);
  }
  /// Closes the panel if the rift is gone, but keeps rewards until the player has seen them.
  void FollowMap();
  void Refresh();
  void ShowTimes();
  void ShowParticipants();
  void ShowXP(const QxReward_RewardDefinition& rewards);

  void Claim();
  void ShowRewards(const QxReward_RewardDefinition& initial, const std::vector<QxReward_RewardDefinition>& nodes);
  void TellOfMaxLevels(const QxReward_RewardDefinition& rewards) const;
  void MarkAllForSale();
  void SellItems();
  void Close() { Object().SetActive(false); }

  engine::Ref<engine::SceneObject> riftInfoPanel_, herosPanel_;
  engine::Ref<engine::Text> riftName_, exploreTime_, speedUpPriceText_;
  engine::Ref<engine::Image> riftImage_;
  engine::Ref<engine::Button> exploreButton_, speedUpButton_, stopExploreButton_, claimRewardsButton_;
  engine::Ref<engine::Button> sellRewardsButton_, markSellAllButton_;
  std::vector<engine::Ref<RewardWindowCharacterPanel>> heroContainers_;
  engine::Ref<ScrollViewContentController> scrollView_;

  std::shared_ptr<ExploreRegion> region_;
  Subscription regionUpdated_;
  std::int64_t shownSeconds_ = -1;
  std::unordered_map<QxGukey, std::int64_t> entryXPs_;  // experience of the heroes before the reward
};

}  // namespace corvane

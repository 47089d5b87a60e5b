#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "features/raids/QxTask.h"
#include "protocol/item.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class InventoryItem;
class RewardItemPanel;

/// A battle of a raid: waiting, in progress, or completed with its rewards.
class RaidScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  /// `onSell` is called when the player marks or unmarks an item for sale.
  using OnSell = std::function<void(const std::shared_ptr<InventoryItem>& item, bool sell)>;
  void SetSegment(std::shared_ptr<QxRaidTask> raid, std::size_t index, OnSell onSell);
  virtual void Refresh();

  bool GetSell(QxItem_InventoryType type) const;
  bool OffersSale() const;
  void SellAll();

 protected:
  const QxRaidTask::Segment* Segment() const;  ///< null if there is no segment
  RaidSegmentStatus Status() const;            ///< requires a segment
  /// Prepares the row for another battle.
  void Begin(std::size_t index, const OnSell& onSell);
  /// Items can be sold once the raid is over.
  void AllowToSell(bool isOver);
  void ShowStatus(const char* waiting, const char* ending = nullptr);
  /// Shows the rewards only once.
  void ShowRewards(const QxReward_RewardDefinition& rewards);

  std::size_t index_ = 0;
  engine::Ref<engine::SceneObject> progressContainer_;
  engine::Ref<engine::Button> showBattleDetailsButton_;

 private:
  void ShowProgress(const QxRaidTask::Segment& segment);
  void ShowEnd(const QxRaidTask::Segment& segment);
  void ShowButtons(const QxRaidTask::Segment& segment, bool isFought);
  void Show(std::shared_ptr<InventoryItem> item, std::size_t& tile);

  engine::Ref<engine::Text> headerText_, waitingText_, defeatText_, progressText_;
  engine::Ref<engine::SceneObject> rewardsContainer_;
  engine::Ref<engine::Slider> progressSlider_;
  engine::Ref<engine::Button> replayButton_;
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;

  std::shared_ptr<QxRaidTask> raid_;
  bool rewardsShown_ = false;
  bool canSell_ = false;
};

}  // namespace corvane

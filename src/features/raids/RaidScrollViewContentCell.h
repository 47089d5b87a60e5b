#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "features/raids/QxTask.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class InventoryItem;
class RewardItemPanel;

/// A battle of a raid: waiting, on its way, or what it has brought.
class RaidScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  /// `onSell` hears of the items that the player marks, or no longer does.
  using OnSell = std::function<void(const std::shared_ptr<InventoryItem>& item, bool sell)>;
  void SetSegment(std::shared_ptr<QxRaidTask> raid, std::size_t index, OnSell onSell);
  virtual void Refresh();

  bool GetSell(QxItem_InventoryType type) const;
  void SellAll();

 private:
  void ShowStatus(const char* waiting, const char* ending = nullptr);
  void ShowProgress(const QxRaidTask::Segment& segment);
  void ShowEnd(const QxRaidTask::Segment& segment);
  void ShowButtons(const QxRaidTask::Segment& segment, bool isFought);
  void ShowRewards(const QxReward_RewardDefinition& rewards);
  void Show(std::shared_ptr<InventoryItem> item, std::size_t& tile);

  engine::Ref<engine::Text> headerText_, waitingText_, defeatText_, progressText_;
  engine::Ref<engine::SceneObject> rewardsContainer_, progressContainer_;
  engine::Ref<engine::Slider> progressSlider_;
  engine::Ref<engine::Button> replayButton_, showBattleDetailsButton_;
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;

  std::shared_ptr<QxRaidTask> raid_;
  std::size_t index_ = 0;
  bool rewardsShown_ = false;
  bool canSell_ = false;
};

}  // namespace corvane

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "account/items/InventoryItem.h"
#include "gamedata/RewardTexts.h"
#include "protocol/store.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/texts/ToolTipXController.h"

namespace engine {
class Image;
}

namespace corvane {

class StarWidget;

/// Shows any reward by its key, or an offer of the store, with icon, name, quantity and stars. Templates can omit most
/// parts. A button that calls "OnClickReward" shows details.
class RewardItemVis : public engine::Component, public IToolTipXInjectable {
 public:
  void Bind(engine::Binding& bind) override;
  void InjectTTX(ToolTipXController& controller) override { toolTip_ = &controller; }

  /// A `starLevel` of -1 uses the item's natural stars. An empty `subText` shows the set bonus. Returns false for keys
  /// without a picture, such as unknown ones.
  virtual bool SetRewardByKey(const std::string& itemKey, std::int32_t starLevel = -1, std::int32_t quantity = 1,
                              const std::string& subText = {});
  void SetRewardAsOfferID(const QxStore_OfferItem& offer);
  void HideStarWidgets();
  void HideFragmentIcon();
  void OnClickReward();

 protected:
  engine::Ref<engine::Image> rewardIcon_;
  engine::Ref<engine::Text> rewardName_, rewardQuantity_, rewardSubText_;
  engine::Ref<ToolTipXController> toolTip_;
  struct Shown {
    std::string itemKey;
    std::int32_t starLevel = -1;
    std::int32_t quantity = 1;
    std::string subText;
    std::shared_ptr<const QxStore_OfferItem> offer;  // replaces the fields above
  };
  Shown shown_;

 private:
  void ShowStars(std::int32_t stars);

  engine::Ref<engine::Image> rewardFragmentIcon_;
  engine::Ref<engine::Text> rewardNameWithQuantity_;
  engine::Ref<StarWidget> starsWidget2_, starsWidget3_;
  bool usePrettyStringForQuantity_ = false;
  std::string InfoDialog_ = "RewardInfo";  ///< dialog with the details
};

/// Shows a reward on each tile and hides unused tiles.
void ShowRewards(const std::vector<engine::Ref<RewardItemVis>>& tiles, const std::vector<RewardItem>& rewards);

/// "RewardInfo": details of a reward.
class RewardInfoPopUpDialogController : public BasicDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void SetInfo(const QxStore_OfferItem& offer);
  virtual void SetInfo(const std::string& itemKey, std::int32_t starLevel, std::int32_t quantity,
                       const std::string& subText = {});

 private:
  engine::Ref<engine::Image> offerImage_;
  engine::Ref<engine::Text> offerTitleText_, offerDescriptionText_;
  engine::Ref<RewardItemVis> rewardVis_;
};

class RewardItemCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const RewardItem& reward);

 private:
  engine::Ref<RewardItemVis> rewardItemVis_;
};

/// A list of rewards: `bind("rewards", rewards_); rewards_->SetRewards(...)`.
class RewardItemsDataSource : public engine::Component, public CellsOf<RewardItemCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetRewards(std::vector<RewardItem> rewards);

  int NumberOfCellsInTable() override { return static_cast<int>(rewards_.size()); }
  using CellsOf::ConfigureCellForIndex;
  void ConfigureCellForIndex(RewardItemCell& cell, int index) override { cell.Show(rewards_.at(index)); }

 private:
  engine::Ref<ScrollViewContentController> list_;
  std::vector<RewardItem> rewards_;
};

}  // namespace corvane

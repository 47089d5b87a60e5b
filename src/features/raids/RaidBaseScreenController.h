#pragma once

#include <memory>
#include <vector>

#include "features/raids/QxTask.h"
#include "features/raids/RaidScrollViewContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class BasicDialogController;
class RewardWindowCharacterPanel;

/// Base class of the dialogs of raids. Shows the heroes and a row for each battle. Buttons stop the raid, finish it for
/// gems, and collect the rewards, some of which can be sold. Derived classes provide the raid and send the requests.
class RaidBaseScreenController : public ScreenDialogController, public CellsOf<RaidScrollViewContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 protected:
  /// Binds the list of rows.
  virtual void BindRows(engine::Binding& bind);

  // --- state of the raid ---
  virtual const QxTask* Task() const = 0;  ///< null if no raid is shown; the other functions are not called then
  virtual bool RaidIsComplete() const = 0;
  virtual bool RaidIsPrecomputing() const = 0;
  virtual bool RaidHasRewards() const = 0;
  virtual std::int32_t GetSpeedupCost() const = 0;
  virtual std::int32_t GetCurrentSegment() const = 0;
  virtual std::string TitleKey() const = 0;  ///< empty for the template's own title
  virtual bool BringsThingsToSell() const;   ///< by default true if a row offers a sale
  // --- actions ---
  virtual void StopRaid() = 0;
  virtual void OnSpeedUp() = 0;
  virtual void DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) = 0;

  /// Shows the heroes, with their experience if the battles are over.
  virtual void SetUpHeros(bool showResults);
  virtual void Refresh();
  /// Call when `Task()` has changed.
  void ShowRaid();
  /// Collects the rewards. If rare pieces are marked for sale, the player must confirm it first.
  void EndRaid();
  /// Closes the question of `EndRaid`. Call when the raid is over, because another device can collect it meanwhile.
  void CloseQuestion();
  /// Returns a callback for rows, which collects the items that the player marks for sale.
  RaidScrollViewContentCell::OnSell OnSellItemInfoUpdated();

  engine::Ref<ScrollViewContentController> segments_;
  std::vector<engine::Ref<RewardWindowCharacterPanel>> heroContainers_;

 private:
  void UpdateSellText();
  std::vector<QxWorldMap_RaidItemSellInfoRecord> BuildSellInfos() const;

  engine::Ref<engine::Button> stopRaidBtn_, claimRewardsBtn_, sellAllBtn_, speedUpButton_;
  engine::Ref<engine::Text> titleText_, claimRewardsText_, speedUpPriceText_, sellAmountText_;
  std::vector<std::shared_ptr<InventoryItem>> sellingItems_;
  engine::Ref<BasicDialogController> question_;
  bool showsResults_ = false;
  std::int32_t lastSegment_ = -1;
};

}  // namespace corvane

#pragma once

#include <memory>
#include <vector>

#include "features/raids/QxTask.h"
#include "features/raids/RaidScrollViewContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class RewardWindowCharacterPanel;

/// What all dialogs of a raid share: its heroes, a row a battle, and buttons to stop it, to finish it at once for gems,
/// and to collect, with things to be sold on the way. Which raid it is, and what is asked of the server, each says.
class RaidBaseScreenController : public ScreenDialogController, public CellsOf<RaidScrollViewContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 protected:
  /// Which rows it has.
  virtual void BindRows(engine::Binding& bind);

  // --- what a raid answers ---
  virtual const QxTask* Task() const = 0;  ///< null while none is shown; nothing else is asked then
  virtual bool RaidIsComplete() const = 0;
  virtual bool RaidIsPrecomputing() const = 0;
  virtual bool RaidHasRewards() const = 0;
  virtual std::int32_t GetSpeedupCost() const = 0;
  virtual std::int32_t GetCurrentSegment() const = 0;
  virtual std::string TitleKey() const = 0;  ///< empty: the template's own
  virtual bool BringsThingsToSell() const { return true; }
  // --- what it can be told ---
  virtual void StopRaid() = 0;
  virtual void OnSpeedUp() = 0;
  virtual void DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) = 0;

  /// With what it has taught them so far, once the battles are over.
  virtual void SetUpHeros(bool showResults);
  virtual void Refresh();
  /// `Task()` is another one now.
  void ShowRaid();
  void EndRaid();
  /// For the rows: hears which things the player marks.
  RaidScrollViewContentCell::OnSell OnSellItemInfoUpdated();

  engine::Ref<ScrollViewContentController> segments_;
  std::vector<engine::Ref<RewardWindowCharacterPanel>> heroContainers_;

 private:
  void UpdateSellText();
  std::vector<QxWorldMap_RaidItemSellInfoRecord> BuildSellInfos() const;

  engine::Ref<engine::Button> stopRaidBtn_, claimRewardsBtn_, sellAllBtn_, speedUpButton_;
  engine::Ref<engine::Text> titleText_, claimRewardsText_, speedUpPriceText_, sellAmountText_;
  std::vector<std::shared_ptr<InventoryItem>> sellingItems_;
  bool showsResults_ = false;
  std::int32_t lastSegment_ = -1;
};

}  // namespace corvane

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/raids/QxTask.h"
#include "features/raids/RaidScrollViewContentCell.h"
#include "features/raids/events.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class RewardWindowCharacterPanel;

/// "Raid": one raid at a time out of a list. It can be stopped, finished at once for gems, and collected; equipment and
/// jewels that were found can be sold on the way.
class RaidScreenController : public ScreenDialogController, public CellsOf<RaidScrollViewContentCell> {
 public:
  using Raids = std::vector<std::shared_ptr<QxRaidTask>>;
  using StartAction = ViewRaidsEvent::StartAction;
  static void ShowRaidsOf(Raids raids, StartAction startAction = StartAction::None, std::size_t start = 0);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// With one of them, which is done at once.
  void Initialize(Raids raids, std::size_t start = 0, StartAction startAction = StartAction::None);

 private:
  int NumberOfCellsInTable() override { return raid_ ? static_cast<int>(raid_->GetSegments().size()) : 0; }
  void ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) override;
  std::vector<RaidScrollViewContentCell*> Rows() const { return segments_->GetCells<RaidScrollViewContentCell>(); }

  void ShowRaid(std::size_t index);
  void SetUpHeros(bool showResults);
  void Refresh();
  void UpdateSellText();
  void StopRaid();
  void EndRaid();
  void OnEndRaid();

  engine::Ref<ScrollViewContentController> segments_;
  std::vector<engine::Ref<RewardWindowCharacterPanel>> heroContainers_;
  engine::Ref<engine::Button> stopRaidBtn_, claimRewardsBtn_, sellAllBtn_, speedUpButton_;
  engine::Ref<engine::Button> leftRaid_, rightRaid_;
  engine::Ref<engine::Text> titleText_, claimRewardsText_, speedUpPriceText_, sellAmountText_;

  Raids raids_;
  std::shared_ptr<QxRaidTask> raid_;  // the one shown
  std::size_t index_ = 0;
  bool closeOnNoTasksLeft_ = true;
  std::vector<std::shared_ptr<InventoryItem>> sellingItems_;
  bool showsResults_ = false;
  std::int32_t lastSegment_ = -1;
  Subscription ended_;
};

}  // namespace corvane

/*
 * Drives a raid dialog by polling: BeginScreen starts a loop that calls Refresh, which asks the
 * derived class for the state of the raid and shows or hides the buttons to match. ShowRaid resets
 * the screen and must run after Task() has changed. Rows report items marked for sale through the
 * callback of OnSellItemInfoUpdated, and sellingItems_ feeds the price text and the confirmation.
 * What is sent on collecting is read from the rows, in BuildSellInfos.
 */
#include "features/raids/RaidBaseScreenController.h"

#include "account/AccountCurrencyData.h"
#include "account/items/InventoryItem.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

constexpr double refreshInterval = 0.5;

void RaidBaseScreenController::BindRows(engine::Binding& bind) {
  bind.List("segments", segments_).Cells<RaidScrollViewContentCell>(this);
}

void RaidBaseScreenController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  BindRows(bind);
  bind("heroContainers", heroContainers_);
  bind("titleText", titleText_);
  bind("stopRaidBtn", stopRaidBtn_);
  bind("claimRewardsBtn", claimRewardsBtn_);
  bind("claimRewardsText", claimRewardsText_);
  bind("sellAllBtn", sellAllBtn_);
  bind("sellAmountText", sellAmountText_);
  bind("speedUpButton", speedUpButton_);
  bind("speedUpPriceText", speedUpPriceText_);
}

void RaidBaseScreenController::OnCreated() {
  stopRaidBtn_->onClick.Add([this] {
    if (Task()) StopRaid();
  });
  speedUpButton_->onClick.Add([this] {
    if (Task()) OnSpeedUp();
  });
  claimRewardsBtn_->onClick.Add([this] { EndRaid(); });
  sellAllBtn_->onClick.Add([this] {
    for (RaidScrollViewContentCell* row : segments_->GetCells<RaidScrollViewContentCell>()) row->SellAll();
    // Stays off until ShowRaid turns it on again for the next raid.
    sellAllBtn_->SetInteractable(false);
  });
}

void RaidBaseScreenController::BeginScreen() {
  // The screen is a parameter because the lambda object is gone after this statement. A coroutine
  // keeps its parameters in its frame, but a captured this would be read from the destroyed lambda
  // after the first wait.
  Run([](RaidBaseScreenController& screen) -> engine::Routine {
    while (true) {
      screen.Refresh();
      co_await engine::RealSeconds(refreshInterval);
    }
  }(*this));
}

void RaidBaseScreenController::ShowRaid() {
  // Makes the next Refresh see a changed segment, so it sets up the heroes again even if both
  // raids are at the same segment.
  lastSegment_ = -1;
  sellingItems_.clear();
  sellAllBtn_->SetInteractable(true);
  if (const std::string title = TitleKey(); !title.empty()) NullSafeSetTextFromLocOverride(titleText_, title);
  // The rows must be new before Refresh, which asks them whether they offer a sale.
  segments_->RecreateAllCells();
  segments_->ScrollToIndex(0);
  Refresh();
}

void RaidBaseScreenController::SetUpHeros(bool showResults) {
  std::vector<std::shared_ptr<Character>> heroes;
  Task()->GetParticipantHeroes(heroes);
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    SafeSetActive(heroContainers_[i], i < heroes.size());
    if (i < heroes.size()) heroContainers_[i]->setCharacter(heroes[i], {}, showResults, false);
  }
}

void RaidBaseScreenController::Refresh() {
  if (!Task()) return;
  const bool isComplete = RaidIsComplete();
  const bool isUnderWay = !isComplete && !RaidIsPrecomputing();
  NullSafeSetTextFromLocOverride(claimRewardsText_,
                                 RaidHasRewards() ? "worldmap_raid_collect" : "worldmap_raid_complete_no_rewards");
  SafeSetActive(claimRewardsBtn_, isComplete);
  const bool sells = isComplete && BringsThingsToSell();
  SafeSetActive(sellAllBtn_, sells);
  SafeSetActive(sellAmountText_, sells);
  SafeSetActive(stopRaidBtn_, isUnderWay);
  SafeSetActive(speedUpButton_, isUnderWay);
  if (isUnderWay) NullSafeSetTextFromLoc(speedUpPriceText_, "worldmap_speedup_price_text", {GetSpeedupCost()});
  const std::int32_t segment = GetCurrentSegment();
  // Stands outside the condition below because || would skip it when the completion has changed.
  // The old segment would then cause a second update on the next pass.
  const bool isNews = std::exchange(lastSegment_, segment) != segment;
  if (std::exchange(showsResults_, isComplete) != isComplete || isNews) {
    SetUpHeros(isComplete);
    UpdateSellText();
  }
}

RaidScrollViewContentCell::OnSell RaidBaseScreenController::OnSellItemInfoUpdated() {
  return Bound(this, [this](const std::shared_ptr<InventoryItem>& item, bool sell) {
    // Removing first keeps an item from being listed and priced twice if it is marked again. With
    // sell false, the removal is all that happens.
    std::erase(sellingItems_, item);
    if (sell) sellingItems_.push_back(item);
    UpdateSellText();
  });
}

bool RaidBaseScreenController::BringsThingsToSell() const {
  return std::ranges::any_of(segments_->GetCells<RaidScrollViewContentCell>(),
                             [](const auto* row) { return row->OffersSale(); });
}

void RaidBaseScreenController::UpdateSellText() {
  AccountCurrencyData price;
  for (const auto& item : sellingItems_) price += item->getSellPrice();
  const auto count = static_cast<std::int32_t>(sellingItems_.size());
  if (count == 0)
    NullSafeSetTextFromLocOverride(sellAmountText_, Task() && RaidIsComplete() ? "raid_no_items_sold" : "");
  else if (count == 1)
    NullSafeSetTextFromLocOverride(sellAmountText_, "raid_selling_1_item_for", {price.ToPriceString()});
  else
    NullSafeSetTextFromLocOverride(sellAmountText_, "raid_selling_X_items_for", {count, price.ToPriceString()});
}

std::vector<QxWorldMap_RaidItemSellInfoRecord> RaidBaseScreenController::BuildSellInfos() const {
  std::vector<QxWorldMap_RaidItemSellInfoRecord> sold;
  const auto rows = segments_->GetCells<RaidScrollViewContentCell>();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    QxWorldMap_RaidItemSellInfoRecord record;
    // The position of a row is sent as its segment index, so GetCells has to return the rows in
    // segment order without gaps. Rows 0, 1 and 2 with a mark only in row 2 give one record with
    // index 2.
    record.segmentIndex = static_cast<std::int32_t>(i);
    record.sellEquipment = rows[i]->GetSell(QxItem_InventoryType::Equipment);
    record.sellJewel = rows[i]->GetSell(QxItem_InventoryType::Jewel);
    if (record.sellEquipment || record.sellJewel) sold.push_back(record);
  }
  return sold;
}

void RaidBaseScreenController::EndRaid() {
  if (!Task()) return DialogDidCancel();
  // The records are built when the sale goes ahead, not at the tap, so they hold the marks of that
  // moment.
  ConfirmSale(sellingItems_, Bound(this, [this] { DoEndRaid(BuildSellInfos()); }),
              Bound(this, [this](BasicDialogController& question) { question_ = &question; }));
}

void RaidBaseScreenController::CloseQuestion() {
  if (question_) Director().Close(*question_);
}

}  // namespace corvane

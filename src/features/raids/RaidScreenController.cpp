#include "features/raids/RaidScreenController.h"

#include <set>

#include "account/AccountCurrencyData.h"
#include "account/items/InventoryItem.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr double refreshInterval = 0.5;

/// All that the raid has taught a hero, as one reward.
QxReward_RewardDefinition SumOf(const QxRaidTask& raid, const QxGukey& heroID) {
  QxReward_RewardDefinition sum;
  std::set<std::pair<std::uint64_t, std::uint64_t>> taught, ranked;
  for (const QxReward_RewardDefinition& rewards : raid.TotalRewardsAquiredThusFar(heroID)) {
    sum.heroXPReward = SaturatingAdd(sum.heroXPReward, rewards.heroXPReward);
    sum.rankXPReward = SaturatingAdd(sum.rankXPReward, rewards.rankXPReward);
    for (const QxGukey& id : QxRewardDefinitionExtensions::AllXpUpdatedHeroIDs(rewards))
      if (taught.insert({id.c0, id.c1}).second) sum.heroXpUpdatedHeroIDs.push_back(id);
    for (const QxGukey& id : rewards.rankXpUpdatedHeroIDs)
      if (ranked.insert({id.c0, id.c1}).second) sum.rankXpUpdatedHeroIDs.push_back(id);
  }
  return sum;
}

}  // namespace

void RaidScreenController::ShowRaidsOf(Raids raids, StartAction startAction, std::size_t start) {
  ScreenDirector::Director().PushDialogWithKey(
      "Raid", [=](RaidScreenController& screen) { screen.Initialize(raids, start, startAction); });
}

void RaidScreenController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("segments", segments_).Cells<RaidScrollViewContentCell>(this);
  bind("heroContainers", heroContainers_);
  bind("titleText", titleText_);
  bind("stopRaidBtn", stopRaidBtn_);
  bind("claimRewardsBtn", claimRewardsBtn_);
  bind("claimRewardsText", claimRewardsText_);
  bind("sellAllBtn", sellAllBtn_);
  bind("sellAmountText", sellAmountText_);
  bind("speedUpButton", speedUpButton_);
  bind("speedUpPriceText", speedUpPriceText_);
  bind("leftRaid", leftRaid_, engine::Need::Optional);
  bind("rightRaid", rightRaid_, engine::Need::Optional);
}

void RaidScreenController::OnCreated() {
  stopRaidBtn_->onClick.Add([this] { StopRaid(); });
  claimRewardsBtn_->onClick.Add([this] { EndRaid(); });
  speedUpButton_->onClick.Add([this] {
    if (raid_) raid_->SpeedUpRaid();
  });
  sellAllBtn_->onClick.Add([this] {
    for (RaidScrollViewContentCell* row : Rows()) row->SellAll();
    sellAllBtn_->SetInteractable(false);
  });
  if (leftRaid_) leftRaid_->onClick.Add([this] { ShowRaid(index_ - 1); });
  if (rightRaid_) rightRaid_->onClick.Add([this] { ShowRaid(index_ + 1); });
}

void RaidScreenController::BeginScreen() {
  Run([](RaidScreenController& screen) -> engine::Routine {
    while (true) {
      screen.Refresh();
      co_await engine::RealSeconds(refreshInterval);
    }
  }(*this));
}

void RaidScreenController::Initialize(Raids raids, std::size_t start, StartAction startAction) {
  closeOnNoTasksLeft_ = startAction != StartAction::Stop;
  if (raids.empty()) return Logger::Warning("Can not initialize raid screen with 0 raids");
  raids_ = std::move(raids);
  ShowRaid(start);
  if (startAction == StartAction::Stop) StopRaid();
  if (startAction == StartAction::SpeedUp && raid_) raid_->SpeedUpRaid();
  if (startAction == StartAction::Complete) EndRaid();
}

void RaidScreenController::ShowRaid(std::size_t index) {
  if (index >= raids_.size()) return;
  index_ = index;
  raid_ = raids_[index];
  ended_ = raid_->endRaidDelegate.Add(Bound(this, [this](const QxRaidTask&) { OnEndRaid(); }));
  lastSegment_ = -1;
  sellingItems_.clear();
  sellAllBtn_->SetInteractable(true);
  if (const std::string title = NodeTypeData::Of(raid_->GetNodeKey()).TitleKey; !title.empty())
    NullSafeSetTextFromLocOverride(titleText_, title);
  SafeSetActive(leftRaid_, index > 0);
  SafeSetActive(rightRaid_, index + 1 < raids_.size());
  segments_->RecreateAllCells();
  segments_->ScrollToIndex(0);
  Refresh();
}

void RaidScreenController::ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) {
  cell.SetSegment(raid_, static_cast<std::size_t>(index),
                  Bound(this, [this](const std::shared_ptr<InventoryItem>& item, bool sell) {
                    std::erase(sellingItems_, item);
                    if (sell) sellingItems_.push_back(item);
                    UpdateSellText();
                  }));
}

void RaidScreenController::SetUpHeros(bool showResults) {
  std::vector<std::shared_ptr<Character>> heroes;
  raid_->GetParticipantHeroes(heroes);
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    SafeSetActive(heroContainers_[i], i < heroes.size());
    if (i < heroes.size())
      heroContainers_[i]->setCharacter(heroes[i], SumOf(*raid_, heroes[i]->uniqueID), showResults, false);
  }
}

void RaidScreenController::Refresh() {
  if (!raid_) return;
  const bool isComplete = raid_->IsComplete();
  const bool isUnderWay = !isComplete && raid_->raidState() != QxWorldMap_RaidState::PreComputing;
  NullSafeSetTextFromLocOverride(claimRewardsText_,
                                 raid_->HasRewards() ? "worldmap_raid_collect" : "worldmap_raid_complete_no_rewards");
  SafeSetActive(claimRewardsBtn_, isComplete);
  SafeSetActive(sellAllBtn_, isComplete);
  SafeSetActive(stopRaidBtn_, isUnderWay);
  SafeSetActive(speedUpButton_, isUnderWay);
  if (isUnderWay) NullSafeSetTextFromLoc(speedUpPriceText_, "worldmap_speedup_price_text", {raid_->GetSpeedUpCost()});
  const bool isNews = std::exchange(lastSegment_, raid_->GetCurrentSegment()) != lastSegment_;
  if (std::exchange(showsResults_, isComplete) != isComplete || isNews) {
    SetUpHeros(isComplete);
    UpdateSellText();
  }
}

void RaidScreenController::UpdateSellText() {
  AccountCurrencyData price;
  for (const auto& item : sellingItems_) price += item->getSellPrice();
  const auto count = static_cast<std::int32_t>(sellingItems_.size());
  if (count == 0)
    NullSafeSetTextFromLocOverride(sellAmountText_, raid_->IsComplete() ? "raid_no_items_sold" : "");
  else if (count == 1)
    NullSafeSetTextFromLocOverride(sellAmountText_, "raid_selling_1_item_for", {price.ToPriceString()});
  else
    NullSafeSetTextFromLocOverride(sellAmountText_, "raid_selling_X_items_for", {count, price.ToPriceString()});
}

void RaidScreenController::StopRaid() {
  if (raid_) raid_->StopRaid(TapShieldType::Show, Bound(this, [this] { Refresh(); }));
}

void RaidScreenController::EndRaid() {
  if (!raid_) return DialogDidCancel();
  std::vector<QxWorldMap_RaidItemSellInfoRecord> sold;
  const auto rows = Rows();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    QxWorldMap_RaidItemSellInfoRecord record;
    record.segmentIndex = static_cast<std::int32_t>(i);
    record.sellEquipment = rows[i]->GetSell(QxItem_InventoryType::Equipment);
    record.sellJewel = rows[i]->GetSell(QxItem_InventoryType::Jewel);
    if (record.sellEquipment || record.sellJewel) sold.push_back(record);
  }
  raid_->EndRaid(std::move(sold));
}

void RaidScreenController::OnEndRaid() {
  std::erase(raids_, raid_);
  raid_ = nullptr;
  if (!raids_.empty())
    ShowRaid(std::min(index_, raids_.size() - 1));
  else if (closeOnNoTasksLeft_)
    DialogDidCancel();
}

}  // namespace corvane

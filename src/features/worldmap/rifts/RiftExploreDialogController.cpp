#include "features/worldmap/rifts/RiftExploreDialogController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "battleview/results/RewardDialogController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/heroes/events.h"
#include "features/raids/QxTask.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItems.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/rifts/Exploration.h"
#include "features/worldmap/rifts/events.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "protocol/item.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum QxWorldMap_ServerRegionState;

/// Returns all rewards in display order.
std::vector<std::shared_ptr<InventoryItem>> InOrder(const QxReward_RewardDefinition& rewards) {
  std::vector<std::shared_ptr<InventoryItem>> items;
  for (const QxCurrency_Pair& pair : CurrenciesInOrder(rewards)) items.push_back(std::make_shared<CurrencyItem>(pair));
  std::ranges::move(RewardedItems(rewards), std::back_inserter(items));
  return items;
}

}  // namespace

// --- row of rewards ---

void ExploreScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("headerText", headerText_, engine::Need::Optional);
  bind("rewardItemPanels", rewardItemPanels_);
}

void ExploreScrollViewContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  NullSafeSetTextFromLoc(headerText_, "reward");
}

void ExploreScrollViewContentCell::SetRewards(const QxReward_RewardDefinition& rewards) {
  const auto items = InOrder(rewards);
  for (std::size_t i = 0; i < rewardItemPanels_.size(); ++i) {
    SafeSetActive(rewardItemPanels_[i], i < items.size());
    if (i >= items.size()) continue;
    rewardItemPanels_[i]->setItem(items[i], true);
    rewardItemPanels_[i]->SetSell(false);
  }
}

void ExploreScrollViewContentCell::MarkAllForSale() {
  for (const auto& panel : rewardItemPanels_)
    if (panel->Object().ActiveSelf()) panel->SetSell(true);
}

std::vector<QxGukey> ExploreScrollViewContentCell::ItemsToBeSold() const {
  std::vector<QxGukey> ids;
  for (const auto& panel : rewardItemPanels_)
    if (panel->IsToBeSold()) ids.push_back(panel->Item()->uniqueID);
  // Some may have been sold before the connection was lost.
  std::erase_if(ids, [](const QxGukey& id) { return !LocalPlayer().Owns(id); });
  return ids;
}

// --- panel ---

void RiftExploreDialogController::Bind(engine::Binding& bind) {
  using engine::Need;
  bind("riftInfoPanel", riftInfoPanel_, Need::Optional);
  bind("riftImage", riftImage_, Need::Optional);
  bind("riftName", riftName_);
  bind("exploreTime", exploreTime_);
  bind("exploreButton", exploreButton_);
  bind("speedUpButton", speedUpButton_);
  bind("speedUpPriceText", speedUpPriceText_);
  bind("stopExploreButton", stopExploreButton_);
  bind("herosPanel", herosPanel_, Need::Optional);
  bind("heroContainers", heroContainers_, Need::Required, 5);
  bind("claimRewardsButton", claimRewardsButton_);
  bind.List("scrollView", scrollView_).Cells<ExploreScrollViewContentCell>(this);
  bind("sellRewardsButton", sellRewardsButton_);
  bind("markSellAllButton", markSellAllButton_);
  bind.Action(
      "OnClose", [this] { Close(); }, Need::Optional);
}

void RiftExploreDialogController::OnCreated() {
  exploreButton_->onClick.Add([this] {
    if (NodeLaunch::CheckAndBuyInventoryCapacity({})) Exploration::Begin(region_);
  });
  speedUpButton_->onClick.Add([this] { Exploration::SpeedUpRegion(region_); });
  stopExploreButton_->onClick.Add([this] { Exploration::StopExplore(region_); });
  claimRewardsButton_->onClick.Add([this] { Claim(); });
  markSellAllButton_->onClick.Add([this] { MarkAllForSale(); });
  sellRewardsButton_->onClick.Add([this] { SellItems(); });
  Listen<LocaleChanged>([this](const auto&) {
    if (region_) Refresh();
  });
  const auto follow = [this](const auto&) { FollowMap(); };
  Listen<WorldMapUpdatedMessage>(follow);
  Listen<RemoveRegionMessage>(follow);
}

void RiftExploreDialogController::SetRegion(std::shared_ptr<ExploreRegion> region) {
  region_ = std::move(region);
  regionUpdated_ = region_->regionUpdatedDelegate.Add([this](const auto&) { Refresh(); });
  SafeSetSpriteAsync(riftImage_, region_->RegionAtlas(), region_->RegionImage());
  ShowItems(*scrollView_, {});
  markSellAllButton_->SetInteractable(true);
  Refresh();
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "exploredialog"));
}

void RiftExploreDialogController::OnEnabled() {
  if (region_) Refresh();
}

void RiftExploreDialogController::FollowMap() {
  if (!region_) return;
  const bool showsRewards = region_->regionState == RiftRegionStateExploredRewardsClaimed;
  if (!showsRewards && !LocalPlayer().Get<WorldMap>().GetActiveRegionForID(region_->regionID)) return Close();
  Refresh();
}

void RiftExploreDialogController::Refresh() {
  if (region_->regionState > RiftRegionStateExploredRewardsClaimed) return;
  const bool isExploring = region_->IsExploring();
  const bool isExplored = region_->regionState == RiftRegionStateExplored;
  const bool isClaimed = region_->regionState == RiftRegionStateExploredRewardsClaimed;
  NullSafeSetText(riftName_, region_->RegionTitle());
  SafeSetActive(riftInfoPanel_, !isClaimed);
  SafeSetActive(exploreButton_, region_->CanBeExplored());
  SafeSetActive(speedUpButton_, isExploring);
  SafeSetActive(stopExploreButton_, isExploring);
  SafeSetActive(claimRewardsButton_, isExplored && region_->explorationTask());
  SafeSetActive(herosPanel_, isExploring || isExplored || isClaimed);
  SafeSetActive(scrollView_, isClaimed);
  SafeSetActive(sellRewardsButton_, isClaimed);
  SafeSetActive(markSellAllButton_, isClaimed);
  if (isExploring || isExplored) ShowParticipants();
  shownSeconds_ = -1;
  ShowTimes();
}

void RiftExploreDialogController::OnStep() {
  if (region_ && region_->IsExploring()) ShowTimes();
}

void RiftExploreDialogController::ShowTimes() {
  const auto in = [&](const char* key, double seconds) {
    NullSafeSetTextFromLoc(exploreTime_, key, {TimeTools::GetPrettyStringForSeconds(seconds)});
  };
  if (region_->CanBeExplored())
    return in("worldmap_region_explore_in", static_cast<double>(region_->ExplorationSecondsTotalForHeroes()));
  if (!region_->IsExploring()) return NullSafeSetTextFromLoc(exploreTime_, "worldmap_region_explore_complete");
  const std::int64_t seconds = TruncateToInt64(std::ceil(region_->explorationTask()->SecondsRemainingOnTask()));
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  in("worldmap_region_explored_in", static_cast<double>(seconds));
  if (Exploration::IsSpeedUpFree(*region_))
    NullSafeSetTextFromLoc(speedUpPriceText_, "worldmap_free_speedup_price_text");
  else
    NullSafeSetTextFromLoc(speedUpPriceText_, "worldmap_speedup_price_text",
                           {region_->ExplorationSpeedUpHardCurrencyCost()});
}

// --- heroes ---

void RiftExploreDialogController::ShowParticipants() {
  std::vector<std::shared_ptr<Character>> heroes;
  if (const auto& task = region_->explorationTask()) task->GetParticipantHeroes(heroes);
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    SafeSetActive(heroContainers_[i], i < heroes.size());
    if (i >= heroes.size()) continue;
    heroContainers_[i]->setCharacter(heroes[i], {}, false, false);
    entryXPs_[heroes[i]->uniqueID] = heroes[i]->XP;
  }
}

void RiftExploreDialogController::ShowXP(const QxReward_RewardDefinition& rewards) {
  const auto heroes = TaughtHeroes(rewards);
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    SafeSetActive(heroContainers_[i], i < heroes.size());
    if (i < heroes.size()) heroContainers_[i]->setCharacter(heroes[i], rewards, true, true);
  }
}

void RiftExploreDialogController::TellOfMaxLevels(const QxReward_RewardDefinition& rewards) const {
  if (rewards.heroXPReward < 1) return;
  for (const auto& hero : TaughtHeroes(rewards)) {
    const auto before = entryXPs_.find(hero->uniqueID);
    if (before == entryXPs_.end() || !hero->isMaxStar() || !hero->IsMaxLevel()) continue;
    if (hero->GetLevelForXp(before->second) != hero->Level())
      EventManager::Fire(HeroNews(HeroNews::Kind::ReachedMaxLevel, hero));
  }
}

// --- rewards ---

void RiftExploreDialogController::Claim() {
  Exploration::ClaimRewards(region_, Bound(this, [this, region = region_](const auto& initial, const auto& nodes) {
                              // The panel may show another region now.
                              if (region == region_) ShowRewards(initial, nodes);
                            }));
}

void RiftExploreDialogController::ShowRewards(const QxReward_RewardDefinition& initial,
                                              const std::vector<QxReward_RewardDefinition>& nodes) {
  std::vector<QxReward_RewardDefinition> rows{initial};
  rows.insert(rows.end(), nodes.begin(), nodes.end());
  ShowXP(initial);
  ShowItems(*scrollView_, std::move(rows));
  TellOfMaxLevels(initial);
}

void RiftExploreDialogController::MarkAllForSale() {
  for (auto* cell : scrollView_->GetCells<ExploreScrollViewContentCell>()) cell->MarkAllForSale();
  markSellAllButton_->SetInteractable(false);
}

void RiftExploreDialogController::SellItems() {
  QxItem_SellItemsRequest request;
  for (const auto* cell : scrollView_->GetCells<ExploreScrollViewContentCell>())
    for (const QxGukey& id : cell->ItemsToBeSold())
      if (std::ranges::count(request.itemIDs, id) == 0) request.itemIDs.push_back(id);
  if (request.itemIDs.empty()) return Close();
  ConfirmSale(
      request.itemIDs, Bound(this, [this, request] {
        CommsManager::Instance().Request(
            request, {}, Bound(this, [this](ResponseResult, const auto* response) {
              if (!response)
                return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
              if (response->success) return Close();
              Logger::Error("sell item error: " + response->failReasonStr, Logger::LocalAndRemote);
              TellPlayer("worldmap_error", response->failReasonStr);
            }));
      }));
}

}  // namespace corvane

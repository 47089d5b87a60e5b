/*
 * Draws one battle of a raid as a row that keeps itself up to date. SetSegment gives the row its
 * raid and index, and a loop started by OnEnabled calls Refresh each half second, which picks one
 * display by the status of the battle: a waiting text, progress, or the result with its rewards.
 * rewardsShown_ and canSell_ remember what the tiles already show, so repeated refreshes leave
 * them alone. The screen reads the sale marks back through GetSell and OffersSale.
 */
#include "features/raids/RaidScrollViewContentCell.h"

#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemPanel.h"
#include "features/rewards/RewardItems.h"
#include "net/ClientTime.h"
#include "protocol/currency.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr double refreshInterval = 0.5;

engine::Routine KeepRefreshing(RaidScrollViewContentCell& cell) {
  while (true) {
    cell.Refresh();
    co_await engine::RealSeconds(refreshInterval);
  }
}

}  // namespace

void RaidScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("headerText", headerText_);
  bind("waitingText", waitingText_);
  bind("defeatText", defeatText_);
  bind("progressContainer", progressContainer_, engine::Need::Optional);
  bind("progressSlider", progressSlider_, engine::Need::Optional);
  bind("progressText", progressText_, engine::Need::Optional);
  bind("rewardsContainer", rewardsContainer_, engine::Need::Optional);
  bind("rewardItemPanels", rewardItemPanels_);
  bind("replayButton", replayButton_, engine::Need::Optional);
  bind("showBattleDetailsButton", showBattleDetailsButton_, engine::Need::Optional);
}

void RaidScrollViewContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  const auto onTap = [this](const engine::Ref<engine::Button>& button, auto show) {
    if (button)
      button->onClick.Add([this, show] {
        // The segment is looked up at the tap, because the row can have been given another one
        // since the handler was added.
        if (Segment()) show(*Segment());
      });
  };
  onTap(replayButton_,
        [](const QxRaidTask::Segment& segment) { Services::Get<ReplayManager>().PlayEntryWithGukey(segment.ticket); });
  onTap(showBattleDetailsButton_, [](const QxRaidTask::Segment& segment) {
    if (!segment.damageSummaries.empty())
      CombatStatsController::OnCombatStatsButtonClick(segment.damageSummaries.back());
  });
}

void RaidScrollViewContentCell::OnEnabled() { Run(KeepRefreshing(*this)); }

void RaidScrollViewContentCell::SetSegment(std::shared_ptr<QxRaidTask> raid, std::size_t index, OnSell onSell) {
  raid_ = std::move(raid);
  Begin(index, onSell);
  Refresh();
}

void RaidScrollViewContentCell::Begin(std::size_t index, const OnSell& onSell) {
  index_ = index;
  // Without this, ShowRewards would return early and the new segment would have no tiles, as the
  // old ones are hidden below.
  rewardsShown_ = false;
  for (const auto& panel : rewardItemPanels_) {
    SafeSetActive(panel, false);
    panel->updateItemSellInfoDelegate = onSell;
  }
  NullSafeSetTextFromLoc(headerText_, "worldmap_raid_header", {static_cast<std::int32_t>(index) + 1});
}

void RaidScrollViewContentCell::AllowToSell(bool isOver) {
  // Refresh calls this each half second, so the tiles are touched only when the state changes.
  // Tiles filled later get canSell_ through Show.
  if (std::exchange(canSell_, isOver) == isOver) return;
  for (const auto& panel : rewardItemPanels_) panel->SetSellBtnVisibilty(isOver);
}

const QxRaidTask::Segment* RaidScrollViewContentCell::Segment() const {
  // Null without a raid or past its last segment. The pointer leads into the raid's own list, so
  // callers fetch it anew instead of keeping it.
  return raid_ && index_ < raid_->GetSegments().size() ? &raid_->GetSegments()[index_] : nullptr;
}

RaidSegmentStatus RaidScrollViewContentCell::Status() const {
  return raid_->raidState() == QxWorldMap_RaidState::PreComputing ? RaidSegmentStatus::PRECOMPUTING
                                                                  : raid_->GetRaidSegmentStatus(*Segment());
}

void RaidScrollViewContentCell::Refresh() {
  if (!Segment()) return;
  const QxRaidTask::Segment& segment = *Segment();
  const bool isOver = raid_->IsComplete();
  // Comes before ShowEnd, whose new tiles take canSell_ from here.
  AllowToSell(isOver);

  const RaidSegmentStatus status = Status();
  ShowButtons(segment, status == RaidSegmentStatus::RAIDED);
  // The order of the tests matters. In a raid of 10 stopped after 4 battles, rows 1 to 4 are
  // RAIDED and keep their results, while isOver gives the others the stopped text before their own
  // status is looked at.
  if (status == RaidSegmentStatus::PRECOMPUTING)
    ShowStatus("worldmap_raid_updating");
  else if (status == RaidSegmentStatus::RAIDED)
    ShowEnd(segment);
  else if (isOver)
    ShowStatus("worldmap_raid_stopped");
  else if (status == RaidSegmentStatus::INPROGRESS)
    ShowProgress(segment);
  else
    ShowStatus("worldmap_raid_waiting");
}

void RaidScrollViewContentCell::ShowStatus(const char* waiting, const char* ending) {
  SafeSetActive(progressContainer_, false);
  SafeSetActive(waitingText_, waiting != nullptr);
  SafeSetActive(defeatText_, ending != nullptr);
  // ShowEnd fills the tiles before it calls ShowStatus, so that rewardsShown_ is already right
  // here.
  SafeSetActive(rewardsContainer_, rewardsShown_);
  if (waiting) NullSafeSetTextFromLoc(waitingText_, waiting);
  if (ending) NullSafeSetTextFromLoc(defeatText_, ending);
}

void RaidScrollViewContentCell::ShowProgress(const QxRaidTask::Segment& segment) {
  ShowStatus(nullptr);
  // Has to follow ShowStatus, which hides the bar.
  SafeSetActive(progressContainer_, true);
  const double length = (segment.endDate - segment.beginDate).TotalSeconds();
  const double passed = (ClientTime::CurrentTime() - segment.beginDate).TotalSeconds();
  // The clock can be outside the dates of the battle, hence the clamp, and a battle without length
  // counts as done. For 40 seconds with 10 passed, part is 0.25 and the text gets 25.
  const double part = length > 0 ? std::clamp(passed / length, 0.0, 1.0) : 1;
  if (progressSlider_) progressSlider_->SetValue(static_cast<float>(part));
  NullSafeSetTextFromLoc(progressText_, "worldmap_raid_progress", {static_cast<std::int32_t>(part * 100)});
}

void RaidScrollViewContentCell::ShowEnd(const QxRaidTask::Segment& segment) {
  using enum QxMission_MissionResult;
  if (segment.result == Victory || segment.result == Defeat) ShowRewards(segment.rewards);
  switch (segment.result) {
    case Victory:
      return ShowStatus(nullptr);
    case Defeat:
      return ShowStatus(nullptr, "worldmap_raid_defeat");
    case Timeout:
      return ShowStatus(nullptr, "worldmap_raid_timeout");
    case Error:
      return ShowStatus(nullptr, "worldmap_raid_error");
    default:
      return ShowStatus("worldmap_raid_updating");
  }
}

void RaidScrollViewContentCell::ShowButtons(const QxRaidTask::Segment& segment, bool isFought) {
  const auto* replays = Services::Find<ReplayManager>();
  SafeSetActive(replayButton_, isFought && replays && replays->HasEntryForUniqueID(segment.ticket));
  SafeSetActive(showBattleDetailsButton_, isFought && !segment.damageSummaries.empty());
}

void RaidScrollViewContentCell::ShowRewards(const QxReward_RewardDefinition& rewards) {
  if (rewardsShown_) return;
  std::size_t tile = 0;
  for (const QxCurrency_Pair& pair : CurrenciesInOrder(rewards))
    if (pair.currencyAmount > 0) Show(std::make_shared<CurrencyItem>(pair, BonusOf(rewards, pair.currencyKey)), tile);
  for (auto& item : RewardedItems(rewards)) Show(std::move(item), tile);
  // Stays false if nothing was shown, so the next Refresh tries again and picks up rewards that
  // arrive late.
  rewardsShown_ = tile > 0;
}

void RaidScrollViewContentCell::Show(std::shared_ptr<InventoryItem> item, std::size_t& tile) {
  // Rewards beyond the last tile are dropped: with 4 tiles and 6 rewards, the last 2 do not
  // appear. Currencies are placed first, so items are the first to be left out.
  if (tile >= rewardItemPanels_.size()) return;
  const auto& panel = rewardItemPanels_[tile++];
  SafeSetActive(panel, true);
  panel->setItem(std::move(item), canSell_);
}

bool RaidScrollViewContentCell::GetSell(QxItem_InventoryType type) const {
  return std::ranges::any_of(rewardItemPanels_, [&](const auto& panel) { return panel->GetSell(type); });
}

bool RaidScrollViewContentCell::OffersSale() const {
  return std::ranges::any_of(rewardItemPanels_, [](const auto& panel) { return panel->OffersSale(); });
}

void RaidScrollViewContentCell::SellAll() {
  // Begin hides the tiles that this segment does not use, and those must not be marked.
  for (const auto& panel : rewardItemPanels_)
    if (panel->Object().ActiveSelf()) panel->SetSell(true);
}

}  // namespace corvane

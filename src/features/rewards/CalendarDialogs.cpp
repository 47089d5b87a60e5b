#include "features/rewards/CalendarDialogs.h"

#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "engine/ui/Text.h"
#include "engine/ui/Tween.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Need;
using CalendarTypes = DailyLoginRewardsManager::CalendarTypes;

const DailyLoginRewardsManager& Calendars() { return LocalPlayer().Get<DailyLoginRewardsManager>(); }

std::string TimeUntil(DateTime end) {
  return TimeTools::GetPrettyStringForSeconds((end - ClientTime::CurrentTime()).TotalSeconds());
}

}  // namespace

void DailyRewardCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("rewardVis", rewardVis_);
  bind("collectedStamp", collectedStamp_);
}

void DailyRewardCell::SetReward(const CalendarRewardTableEntry& entry, std::int32_t index, std::int32_t numGranted) {
  if (entry.rewardItems.empty()) return;
  shown_ = entry.rewardItems.front();
  shown_.quantity = 0;
  for (const RewardItem& item : entry.rewardItems)
    if (item.rewardItemKey == shown_.rewardItemKey) shown_.quantity += item.quantity;
  shown_.rewardDescription = entry.rewardDesc;
  rewardVis_->SetRewardByKey(shown_.rewardItemKey, ItemManager::GetItemStarLevel(shown_.rewardItemKey), shown_.quantity,
                             Localized("daily_reward_cell_day", {entry.day}));
  collectedStamp_->SetActive(index < numGranted);
}

void DailyRewardCell::PlayStamp() {
  collectedStamp_->SetScale({2.5f, 2.5f});
  engine::Tween::Scale(*collectedStamp_, {1, 1}, 0.4f).Ease("InQuad").Delay(0.4f).RealTime();
}

void DailyRewardCell::OnContentCellSelected() {
  ScrollViewContentCell::OnContentCellSelected();
  if (shown_.rewardItemKey.empty()) return;
  ScreenDirector::Director().PushDialogWithKey(
      "DailyLoginItemInfo",
      [shown = shown_](DailyLoginInfoDialogController& dialog) { dialog.SetInfo(shown, shown.quantity); });
}

void DailyLoginInfoDialogController::SetInfo(const RewardItem& item, std::int32_t quantity) {
  SetInfo(item.rewardItemKey, ItemManager::GetItemStarLevel(item.rewardItemKey), quantity,
          Localized(item.rewardDescription));
}

void DailyLoginRewardsScreenDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("expiryText", expiryText_, Need::Optional);
  bind("laterText", laterText_, Need::Optional);
  bind.List("scrollView", list_).Cells<DailyRewardCell>(this);
}

void DailyLoginRewardsScreenDialogController::OnEnabled() { Run(Count()); }

void DailyLoginRewardsScreenDialogController::BeginScreen() {
  rewardTable_ = Calendars().GetCurrentTable(CalendarTypes::DAILY);
  SafeSetActive(laterText_, Calendars().GetCurrentTable(CalendarTypes::NONE) != rewardTable_);
  ShowTimeLeft();
  list_->RecreateAllCells();
  const int newest = std::min(Calendars().GetNumGranted(CalendarTypes::DAILY), NumberOfCellsInTable()) - 1;
  if (newest > 0) list_->ScrollToIndex(newest);
}

int DailyLoginRewardsScreenDialogController::NumberOfCellsInTable() {
  return rewardTable_ ? std::min(DEFAULT_MONTHLY_CALENDAR_DISPLAY_LENGTH_MAX, rewardTable_->GetRewardsLength()) : 0;
}

void DailyLoginRewardsScreenDialogController::ConfigureCellForIndex(DailyRewardCell& cell, int index) {
  cell.SetReward(rewardTable_->getRewardByIndex(index), index, Calendars().GetNumGranted(CalendarTypes::DAILY));
  if (toAnimate_.erase(index) > 0) cell.PlayStamp();
}

void DailyLoginRewardsScreenDialogController::AnimateNewRewards(std::int32_t number) {
  for (int day = Calendars().GetNumGranted(CalendarTypes::DAILY); number > 0 && day > 0; --number) {
    toAnimate_.insert(--day);
    list_->RefreshCell(day);  // does nothing if the cell does not exist yet
  }
}

engine::Routine DailyLoginRewardsScreenDialogController::Count() {
  for (;;) {
    co_await engine::RealSeconds(1);
    ShowTimeLeft();
  }
}

void DailyLoginRewardsScreenDialogController::ShowTimeLeft() {
  if (!expiryText_) return;
  const std::string* timespan = rewardTable_ ? GameData::Current().monthlyCalendarData.Find(rewardTable_->ID) : nullptr;
  const DateTime now = ClientTime::CurrentTime();
  const bool isShown = timespan && !timespan->empty() && IsTimeWithinTimespan(now, *timespan);
  SafeSetActive(expiryText_, isShown);
  if (isShown)
    NullSafeSetTextFromLoc(expiryText_, "daily_login_reward_desc", {TimeUntil(GetNextTimespanEnd(now, *timespan))});
}

void NewPlayerRewardsScreenDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("cells", cells_, Need::Required, 7);
}

void NewPlayerRewardsScreenDialogController::BeginScreen() {
  BasicDialogController::BeginScreen();
  const auto table = Calendars().GetCurrentTable(Kind());
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(cells_.size()); ++i) {
    const auto& cell = cells_[static_cast<std::size_t>(i)];
    const bool isDay = i < table->GetRewardsLength() && !table->getRewardByIndex(i).rewardItems.empty();
    SafeSetActive(cell, isDay);
    if (isDay) cell->SetReward(table->getRewardByIndex(i), i, Calendars().GetNumGranted(Kind()));
  }
}

void NewPlayerRewardsScreenDialogController::AnimateNewRewards(std::int32_t number) {
  for (auto day = static_cast<std::size_t>(Calendars().GetNumGranted(Kind())); number > 0 && day > 0; --number)
    if (--day < cells_.size()) cells_[day]->PlayStamp();
}

void LapsedPlayerRewardsScreenDialogController::OnEnabled() { Run(Count()); }

engine::Routine LapsedPlayerRewardsScreenDialogController::Count() {
  const DateTime end = Calendars().GetLapsedExpirationTime();
  for (; end > ClientTime::CurrentTime(); co_await engine::RealSeconds(1))
    NullSafeSetTextFromLoc(DialogMessage, "lapsed_player_login_reward_message", {TimeUntil(end)});
}

}  // namespace corvane

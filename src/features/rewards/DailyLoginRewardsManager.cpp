#include "features/rewards/DailyLoginRewardsManager.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/board/events.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/debug.h"
#include "protocol/quest.h"
#include "ui/StoryProgress.h"

namespace corvane {

// --- CalendarRewardTable ---

std::shared_ptr<const CalendarRewardTable> CalendarRewardTable::getTable(const std::string& calendarId,
                                                                         std::int32_t version) {
  auto& table = _parsedTables[calendarId];
  if (!table || table->Version != version) table = std::make_shared<CalendarRewardTable>(calendarId, version);
  return table;
}

CalendarRewardTable::CalendarRewardTable(std::string calendarId, std::int32_t version)
    : ID(std::move(calendarId)), Version(version) {
  for (const Row row : GameData::Current().calendarRewardsData[ID]) {
    if (row.GetOr("version", 1) != version) continue;
    CalendarRewardTableEntry& entry = rewardEntries.emplace_back();
    entry.day = row.GetOr("day", 0);
    entry.rewardDesc = row.GetOr("rewardDesc", "");
    entry.notifString = row.GetOr("notifString", "notif_calendar_reward");
    entry.rewardItems = getRewardItemPairsFromString(row.GetOr("rewardItems", ""));
  }
}

// --- DailyLoginRewardsManager ---

using Manager = DailyLoginRewardsManager;

/// Players without this calendar have an empty record.
static bool IsThere(const QxDailyLoginRewards_CalendarData& calendar) {
  return !calendar.currentCalendarId.empty() || calendar.startDate.IsSet() || calendar.numGranted > 0;
}

void Manager::Start(const LoginAccountData&) {
  CalendarRewardTable::_parsedTables.clear();  // the login may have brought newer tables
}

void Manager::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>([this](const auto&) {
    if (calendarsUnlocked_) RequestCalendarReward();
  }));
  calendarsUnlocked_ = CalendarUnlocked(CalendarTypes::DAILY);
  if (calendarsUnlocked_) return RequestCalendarReward();
  untilUnlocked_ = EventManager::Listen<UpdateStoryProgressMessage>([this](const auto&) { OnStoryProgress(); });
}

void Manager::OnStoryProgress() {
  if (calendarsUnlocked_ || !CalendarUnlocked(CalendarTypes::DAILY)) return;
  calendarsUnlocked_ = true;
  RequestCalendarReward();
  untilUnlocked_.Cancel();
}

bool Manager::CalendarUnlocked(CalendarTypes kind) {
  return StoryProgress::OpenedBy(kind == CalendarTypes::LAPSED      ? "main_hud_lapsed_login_unlock"
                                 : kind == CalendarTypes::NEWPLAYER ? "main_hud_new_login_unlock"
                                                                    : "main_hud_daily_login_unlock");
}

void Manager::RequestCalendarReward() {
  CommsManager::Instance().Request(
      QxDailyLoginRewards_RewardsDataRequest(), {.shield = TapShieldType::None},
      Bound(this, [this](ResponseResult result, const QxDailyLoginRewards_RewardsDataResponse* response) {
        if (response && response->success) OnDailyLoginRewardsUpdate(*response);
        if (result == ResponseResult::FAILURE) AskAgainLater(*this, [this] { RequestCalendarReward(); });
      }));
}

void Manager::DebugResetRewards() {
  CommsManager::Instance().Request(QxDebug_ResetDailyLoginRewardsRequest(), {}, [](ResponseResult, const auto*) {});
}

void Manager::OnDailyLoginRewardsUpdate(const QxDailyLoginRewards_RewardsDataResponse& response) {
  using Status = QxDailyLoginRewards_UpdateMessage;
  const Status before = std::exchange(status_, response.status);
  // Adds a notification for each new reward, even if the answer that granted it was lost.
  const auto tell = [&](auto calendar, bool isGrantedNow, const DailyLoginRewardsEvent& event) {
    const auto &was = before.*calendar, &is = status_.*calendar;
    const int rewards = std::max<int>(isGrantedNow, IsThere(was) ? is.numGranted - was.numGranted : 0);
    for (int i = 0; i < rewards; ++i)
      account_.Get<ClientNotificationsManager>().AddNotif(std::make_shared<DailyLoginRewardsEvent>(event));
    return rewards > 0;
  };
  if (!tell(&Status::newPlayerCalendar, status_.newPlayerRewardGrantedNow, {true, false}))
    tell(&Status::lapsedLoginCalendar, status_.lapsedRewardGrantedThisLogin, {false, true});
  tell(&Status::dailyLoginCalendar, status_.dailyLoginRewardGrantedNow, {false, false});
}

Manager::Table Manager::GetCurrentTable(CalendarTypes kind) const {
  if (kind == CalendarTypes::NONE)
    kind = !HasCompletedNewPlayerCalendar()  ? CalendarTypes::NEWPLAYER
           : HasActiveLapsedPlayerCalendar() ? CalendarTypes::LAPSED
                                             : CalendarTypes::DAILY;
  const JsonObject& defs = GameData::Current().gameDefs;
  if (kind == CalendarTypes::NEWPLAYER)
    return CalendarRewardTable::getTable(defs.Get<std::string>("new_player_calendar_id"),
                                         account_.newPlayerCalendarVersion);
  if (kind == CalendarTypes::LAPSED)
    return CalendarRewardTable::getTable(defs.Get<std::string>("lapsed_player_calendar_id"), 1);
  const QxDailyLoginRewards_CalendarData& daily = status_.dailyLoginCalendar;
  if (daily.currentCalendarId.empty()) return nullptr;
  return CalendarRewardTable::getTable(daily.currentCalendarId, 1);
}

std::int32_t Manager::GetNumGranted(CalendarTypes kind) const {
  const QxDailyLoginRewards_CalendarData& calendar = kind == CalendarTypes::LAPSED      ? status_.lapsedLoginCalendar
                                                     : kind == CalendarTypes::NEWPLAYER ? status_.newPlayerCalendar
                                                                                        : status_.dailyLoginCalendar;
  return calendar.numGranted;
}

bool Manager::HasCompletedNewPlayerCalendar() const {
  if (!IsThere(status_.newPlayerCalendar)) return true;
  // The player may have more rewards than the calendar has days, since calendars can be shortened.
  return GetNumGranted(CalendarTypes::NEWPLAYER) >= GetCurrentTable(CalendarTypes::NEWPLAYER)->GetRewardsLength();
}

bool Manager::HasLapsedRewardsLeft() const {
  const QxDailyLoginRewards_CalendarData& lapsed = status_.lapsedLoginCalendar;
  return lapsed.startDate.IsSet() && lapsed.numGranted < GetCurrentTable(CalendarTypes::LAPSED)->GetRewardsLength();
}

DateTime Manager::LapsedEnd() const {
  return status_.lapsedLoginCalendar.startDate + TimeSpan::FromHours(GameData::Current().gameDefs.Get<std::int32_t>(
                                                     "hours_til_lapsed_player_calendar_expires"));
}

bool Manager::HasActiveLapsedPlayerCalendar() const {
  return HasLapsedRewardsLeft() && LapsedEnd() > ClientTime::CurrentTime();
}

DateTime Manager::GetLapsedExpirationTime() const {
  return HasLapsedRewardsLeft() ? LapsedEnd() : ClientTime::CurrentTime();
}

}  // namespace corvane

/*
 * Turns registered kinds of reminders into alarms of the phone. Losing focus runs each suitable
 * kind's `find`, which calls `Reminders::At`, and regaining focus cancels the alarms, so every
 * absence starts from the current state of the game. A login also requests the epic dates, which
 * are kept here for a kind to read later.
 */
#include "services/LocalNotificationsManager.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/device/Alarms.h"
#include "engine/files/Preferences.h"
#include "features/quests/QuestManager.h"
#include "features/store/OfferTexts.h"
#include "foundation/Clock.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/Timespans.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/store.h"
#include "protocol/worldmap.h"

namespace corvane {
namespace {

constexpr const char* LOCAL_NOTIFICATIONS_ENABLED_KEY = "lclNtfEnbld";

// The list is created at its first use, so `Add` does not depend on the order in which globals are
// initialised.
std::vector<LocalNotificationsManager::Kind>& Kinds() {
  static std::vector<LocalNotificationsManager::Kind> kinds;
  return kinds;
}

}  // namespace

// --- reminders ---

void Reminders::At(DateTime date, std::string_view textKey, std::initializer_list<FormatArgument> arguments) const {
  Schedule(date, Localized(textKey, arguments), id_);
}

void Reminders::At(DateTime date, std::string_view textKey, const std::string& id) const {
  Schedule(date, Localized(textKey), id.empty() ? id_ : id);
}

void Reminders::Schedule(DateTime date, std::string text, std::string id) const {
  // The wait is measured in server time and then added to the device's clock. If the server says
  // 12:00, the phone 12:05 and the date is 13:00, the alarm is set for 13:05 on the phone.
  const TimeSpan wait = date - ClientTime::CurrentTime();
  if (wait <= TimeSpan() || date == Never) return;
  // The phone uses its own clock, which may be wrong.
  engine::Alarms::Current()->Schedule({std::move(id), std::move(text), Clock::UtcNow() + wait});
}

void LocalNotificationsManager::Add(Kind kind) {
  // A kind with the same id is replaced. The ids are compared as text, because equal literals can
  // have different addresses.
  std::erase_if(Kinds(), [&](const Kind& earlier) { return std::string_view(earlier.id) == kind.id; });
  Kinds().push_back(kind);
}

DateTime LocalNotificationsManager::NextDailyReset() {
  return ClientTime::CurrentTime() + GetTimeUntilNextOfferRefresh(QxStore_OfferRefreshType::daily);
}

// --- events ---

LocalNotificationsManager::LocalNotificationsManager()
    : focus_(engine::Driver::Current().OnFocus(
          [this](bool focused) { focused ? CancelAllLocalNotifications() : ScheduleLocalNotifications(); })),
      login_(
          EventManager::Listen<PlayerDidLoginMessage>([this](const auto&) { engine::Run(AskForEpicTimes(), this); })) {}

void LocalNotificationsManager::ScheduleLocalNotifications() const {
  if (!engine::Alarms::Current() || !NotificationsEnabled()) return;
  // Comes before the check for a player, so the test text also works without a login.
  if (!testNotifID.empty()) Reminders("test").At(ClientTime::CurrentTime() + TimeSpan::FromSeconds(15), testNotifID);
  if (!Session::Current().HasLocalPlayer()) return;
  const bool isNewcomer = !LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted();
  // Each kind has its own guard, so that a failure in one does not keep the later ones from being
  // scheduled.
  for (const Kind& kind : Kinds())
    if (!isNewcomer || !kind.afterIntroTutorials) Logger::Guard([&] { kind.find(Reminders(kind.id)); });
}

void LocalNotificationsManager::CancelAllLocalNotifications() const {
  if (engine::Alarms::Current()) engine::Alarms::Current()->CancelAll();
}

bool LocalNotificationsManager::NotificationsEnabled() {
  // `SetNotificationsEnabled` stores 1 or -1, and a 0 counts as enabled too.
  return engine::Preferences::GetInt(LOCAL_NOTIFICATIONS_ENABLED_KEY) >= 0;
}

void LocalNotificationsManager::SetNotificationsEnabled(bool enabled) {
  engine::Preferences::SetInt(LOCAL_NOTIFICATIONS_ENABLED_KEY, enabled ? 1 : -1);
  // Alarms that are already set would otherwise still appear. Switching on sets none until the
  // game next loses focus.
  if (!enabled && engine::Alarms::Current()) engine::Alarms::Current()->CancelAll();
}

engine::Routine LocalNotificationsManager::AskForEpicTimes() {
  co_await engine::RealSeconds(2);  // after the requests of the login
  const auto reply =
      co_await CommsManager::Instance().Request(QxWorldMap_EpicTimesRequest(), {.shield = TapShieldType::None});
  // Without a reply, or after a failed one, the dates of an earlier login stay in place.
  if (!reply) co_return;
  if (reply->success)
    epicDates_ = reply->startTimes;
  else
    Logger::Error("LocalNotificationsManager got a failed QxWorldMap_EpicTimesResponse: " + reply->failReasonStr);
}

}  // namespace corvane

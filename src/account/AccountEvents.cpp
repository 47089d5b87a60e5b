#include "account/AccountEvents.h"

#include "account/AskAgain.h"
#include "account/events.h"
#include "account/items/ItemTexts.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/ServerTables.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/copy.h"
#include "protocol/events.h"
#include "protocol/quest.h"

namespace corvane {

void AccountEvents::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxEvents_EventsUpdateMessage>(
      [this](const auto& message) { OnEvents(message); }));
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>(
      [this](const auto&) { RefreshTimetables(); }));
  LoadEventsInformation();
}

void AccountEvents::LoadEventsInformation(std::function<void(bool success)> callback) {
  // The server sends the events in a separate message.
  CommsManager::Instance().Request(
      QxEvents_EventsDataRequest(), {.shield = TapShieldType::None},
      Bound(this, [this, callback = std::move(callback)](ResponseResult result, QxEvents_EventsDataResponse* response) {
        if (callback) callback(response && response->success);
        if (result == ResponseResult::FAILURE) AskAgainLater(*this, [this] { LoadEventsInformation(); });
      }));
}

void AccountEvents::RefreshTimetables() {
  CommsManager::Instance().Request(QxCopyCSVRequest(), {.shield = TapShieldType::None},
                                   Bound(this, [this](ResponseResult result, const QxCopyCSVResponse* response) {
                                     if (response && response->success) TakeServerTables(*response);
                                     if (result == ResponseResult::FAILURE)
                                       AskAgainLater(*this, [this] { RefreshTimetables(); });
                                   }));
}

void AccountEvents::OnEvents(const QxEvents_EventsUpdateMessage& message) {
  const auto idsOf = [](const std::vector<QxEvents_EventRecord>& events) {
    std::vector<std::string> ids;
    for (const QxEvents_EventRecord& event : events) ids.push_back(event.eventID);
    return ids;
  };
  std::tuple events(idsOf(message.events), idsOf(message.nextEvents), message.nextEvent.eventID);
  // The events also arrive after each reconnect. An unnecessary report would close questions with prices.
  if (std::tie(activeEventIDs_, nextEventIDs_, nextEventID_) == events) return;
  std::tie(activeEventIDs_, nextEventIDs_, nextEventID_) = std::move(events);
  EventManager::Fire(EventsUpdatedEvent());
}

void AccountEvents::DEBUG_PrintEvents() const {
  const DateTime now = ClientTime::CurrentTime();
  const auto print = [now](const std::string& id, bool isNext) {
    const Row row = GameData::Current().eventsData[id];
    if (!row) return;
    const std::string timespan = row.GetOr("activeTimespan", "");
    const DateTime start = GetNextTimespanStart(now, timespan);
    const DateTime end = GetNextTimespanEnd(now, timespan);
    const std::string when = isNext ? "'  starts in " + TimeTools::GetPrettyStringForTime(start - now)
                                    : "'  remaining " + TimeTools::GetPrettyStringForTime(end - now);
    Logger::Log("event '" + id + "'  timespan '" + timespan + when + "  '" +
                Localized(row.GetOr("eventDisplayID", "")) + "'  " +
                (IsTimeWithinTimespan(now, timespan) ? "" : "NOT WITHIN"));
  };
  Logger::Log("num active events " + std::to_string(activeEventIDs_.size()));
  for (const std::string& id : activeEventIDs_) print(id, false);
  if (nextEventID_.empty()) return Logger::Log("no next event");
  Logger::Log("next event");
  print(nextEventID_, true);
}

}  // namespace corvane

#include "features/guildwar/DefenseEvents.h"

#include <algorithm>

#include "engine/files/Preferences.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

JsonObject DefenseEventToJson(const QxGuildWar_DefenseEvent& event) {
  JsonArray heroes;
  for (const QxGukey& id : event.attackerHeroIDs) heroes.Add(id.ToString());
  return {{"attackerAccountID", event.attackerAccountID.ToString()},
          {"attackerHeroIDs", heroes},
          {"attackerReplayID", event.attackerReplayID.ToString()},
          {"defenseSuccess", event.defenseSuccess},
          {"nodeID", event.nodeID},
          {"messageID", event.messageID.ToString()},
          {"timestamp", event.timestamp.ticks}};
}

QxGuildWar_DefenseEvent DefenseEventFromJson(const JsonObject& json) {
  const auto key = [&json](const char* name) { return QxGukey(json.Get<std::string>(name)); };
  QxGuildWar_DefenseEvent event;
  event.attackerAccountID = key("attackerAccountID");
  for (const std::string& id : json.GetList<std::string>("attackerHeroIDs")) event.attackerHeroIDs.emplace_back(id);
  event.attackerReplayID = key("attackerReplayID");
  event.defenseSuccess = json.Get<bool>("defenseSuccess");
  event.nodeID = json.Get<std::string>("nodeID");
  event.messageID = key("messageID");
  event.timestamp.ticks = json.Get<std::int64_t>("timestamp");
  return event;
}

JsonArray Stored(const std::string& text) {
  try {
    return text.empty() ? JsonArray() : JsonArray::Parse(text);
  } catch (const std::exception& error) {
    Logger::Exception(error, "The stored defense events cannot be read");
    return {};
  }
}

}  // namespace

void DefenseEvents::Add(const std::vector<QxGuildWar_DefenseEvent>& events) {
  bool isNew = false;
  for (const QxGuildWar_DefenseEvent& event : events) {
    if (std::ranges::count(recent_, event.messageID, &QxGuildWar_DefenseEvent::messageID) > 0) continue;
    recent_.push_back(event);
    isNew = true;
  }
  if (recent_.size() > MAXIMUM_DEFENSE_EVENTS) recent_.erase(recent_.begin(), recent_.end() - MAXIMUM_DEFENSE_EVENTS);
  if (isNew) Save();
}

void DefenseEvents::Load() {
  std::vector<QxGuildWar_DefenseEvent> events;
  for (const JsonValue& value : Stored(engine::Preferences::GetString(MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY))) try {
      const JsonObject* json = value.AsObject();
      events.push_back(DefenseEventFromJson(json ? *json : JsonObject()));
    } catch (const std::exception&) {
      Logger::Warning("Exception parsing json for defense event");
    }
  Add(events);
}

void DefenseEvents::Save() const {
  JsonArray events;
  for (const QxGuildWar_DefenseEvent& event : recent_) events.Add(DefenseEventToJson(event));
  engine::Preferences::SetString(MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY, events.ToJson());
}

}  // namespace corvane

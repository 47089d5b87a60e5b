#include "features/launch/LastUsedTeamManager.h"

#include <map>

#include "engine/files/Preferences.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

// GCC 12 wrongly treats a moved number as a string.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"

namespace corvane {
namespace {

constexpr const char* preference = "lastUsedTeamManager";

struct Memory {
  std::map<std::string, std::vector<QxGukey>> teams;
  std::map<std::string, AttackOrders> orders;
};
std::optional<Memory> memory;

/// If the data is damaged, returns the entries before the error.
std::vector<std::int32_t> ReadStage(const JsonValue& json) {
  std::vector<std::int32_t> stage;
  if (const JsonArray* places = json.AsArray())
    Logger::Guard([&] {
      for (const JsonValue& place : *places) stage.push_back(place.To<std::int32_t>());
    });
  return stage;
}

const JsonObject& Record(const JsonValue& json) {
  const JsonObject* record = json.AsObject();
  return record ? *record : throw FormatError("A record is not an object");
}

const JsonArray& List(const JsonObject& json, std::string_view name) {
  const JsonArray* list = json.At(name).AsArray();
  return list ? *list : throw FormatError("\"" + std::string(name) + "\" is not an array");
}

/// Skips unreadable records, since the next save would otherwise lose all records after them.
template <class Read>
void ForEachRecord(const JsonObject& json, std::string_view name, const Read& read) {
  if (!json.Has(name)) return;
  for (const JsonValue& item : List(json, name)) Logger::Guard([&] { read(Record(item)); });
}

void Read(Memory& its, const JsonObject& json) {
  ForEachRecord(json, "lastTeam", [&](const JsonObject& record) {
    std::vector<QxGukey> team;
    for (const JsonValue& hero : List(record, "h")) team.emplace_back(hero.To<std::string>());
    its.teams[record.Get<std::string>("id")] = std::move(team);
  });
  ForEachRecord(json, "lastOrder", [&](const JsonObject& record) {
    AttackOrders orders;
    for (const JsonValue& stage : List(record, "ao")) orders.push_back(ReadStage(stage));
    its.orders[record.Get<std::string>("id")] = std::move(orders);
  });
}

Memory& Remembered() {
  if (memory) return *memory;
  memory.emplace();
  const std::string text = engine::Preferences::GetString(preference);
  if (!text.empty()) Logger::Guard([&] { Read(*memory, JsonObject::Parse(text)); });
  return *memory;
}

void Save() {
  JsonArray teams, orders;
  for (const auto& [ident, heroes] : memory->teams) {
    JsonArray ids;
    for (const QxGukey& hero : heroes) ids.Add(hero.ToString());
    teams.Add(JsonObject{{"id", ident}, {"h", ids}});
  }
  for (const auto& [ident, stages] : memory->orders) {
    JsonArray all;
    for (const auto& stage : stages) all.Add(JsonArray::Of(stage));
    orders.Add(JsonObject{{"id", ident}, {"ao", all}});
  }
  engine::Preferences::SetString(preference, JsonObject{{"lastTeam", teams}, {"lastOrder", orders}}.ToJson());
}

/// Changes the id to that of its group. Returns false if there is none.
bool GoUp(std::string& ident) {
  const std::size_t bar = ident.rfind('|');
  if (bar == std::string::npos) return false;
  ident.resize(bar);
  return true;
}

}  // namespace

std::vector<QxGukey> LastUsedTeamManager::GetLastUsedTeam(std::string ident, bool allowFallback) {
  do {
    const auto team = Remembered().teams.find(ident);
    if (team != Remembered().teams.end()) return team->second;
  } while (allowFallback && GoUp(ident));
  return {};
}

void LastUsedTeamManager::SetLastUsedTeam(std::string ident, const std::vector<QxGukey>& heroIDs, bool rollUpTeam) {
  do {
    if (heroIDs.empty())
      Remembered().teams.erase(ident);
    else
      Remembered().teams[ident] = heroIDs;
  } while (rollUpTeam && GoUp(ident));
  Save();
}

AttackOrders LastUsedTeamManager::GetLastUsedAttackOrder(const std::string& ident) {
  const auto order = Remembered().orders.find(ident);
  return order == Remembered().orders.end() ? AttackOrders() : order->second;
}

void LastUsedTeamManager::SetLastUsedAttackOrder(const std::string& ident, AttackOrders order) {
  if (order.empty())
    Remembered().orders.erase(ident);
  else
    Remembered().orders[ident] = std::move(order);
  Save();
}

void LastUsedTeamManager::Forget() { memory.reset(); }

}  // namespace corvane

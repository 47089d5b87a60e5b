/*
 * Turns the table of timed modifiers into objects, at most one per type, when a modifier is asked
 * for. The first request, also after a logout, reads the whole table and splits it into running
 * and later entries. Requests more than a minute after that build move entries that have begun to
 * the running list and drop ended ones. Both ways finish by parsing the running entries again,
 * since currentModifiers is derived from them alone.
 */
#include "features/festivals/TimedModifierManager.h"

#include <algorithm>

#include "foundation/Clock.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {
namespace {

// A new modifier needs an entry here: the name before the first colon selects it, and make()
// creates the object that Load then fills.
constexpr struct {
  std::string_view name;
  TimedModifierType type;
  std::shared_ptr<ITimedModifier> (*make)();
} kinds[] = {
    {"duel_opponents", TimedModifierType::DuelOpponents,
     []() -> std::shared_ptr<ITimedModifier> { return std::make_shared<DuelOponentsModifier>(); }},
};

}  // namespace

bool DuelOponentsModifier::Load(const std::vector<std::string_view>& parts) {
  // The entry "duel_opponents:7,9" arrives as two parts and gives the opponents 7 and 9.
  if (parts.size() != 2) return false;
  const auto ids = Split(parts[1], ',');
  Opponents.assign(ids.begin(), ids.end());
  return !Opponents.empty();
}

void TimedModifierManager::RefreshCurrentModifiers() {
  if (!_lastCheckTime)
    BuildModifiersData();
  else if (Clock::UtcNow() - *_lastCheckTime > TimeSpan::FromMinutes(1))
    RefreshModifiers();
}

void TimedModifierManager::BuildModifiersData() {
  _lastCheckTime = Clock::UtcNow();
  currentData.clear();
  nextPossibleData.clear();
  const DateTime now = ClientTime::CurrentTime();
  for (const Row row : GameData::Current().timedModifierData) {
    TimedModifierData data{row.GetOr("timespan", ""), row.GetOr("modifiers", "")};
    if (IsTimeWithinTimespan(now, data.TimeSpanID))
      currentData.push_back(std::move(data));
    else if (GetNextTimespanStart(now, data.TimeSpanID) != Never)
      nextPossibleData.push_back(std::move(data));
  }
  ParseCurrentDataToModifers();
}

/// Modifiers that have ended are dropped until the next login.
void TimedModifierManager::RefreshModifiers() {
  const DateTime now = ClientTime::CurrentTime();
  const auto runs = [now](const TimedModifierData& data) { return IsTimeWithinTimespan(now, data.TimeSpanID); };
  std::erase_if(currentData, [&](const auto& data) { return !runs(data); });
  // Entries still waiting stay in front, and begun is the tail. It points into nextPossibleData,
  // so it must be copied before it is erased.
  const auto begun = std::ranges::stable_partition(nextPossibleData, [&](const auto& data) { return !runs(data); });
  currentData.insert(currentData.end(), begun.begin(), begun.end());
  nextPossibleData.erase(begun.begin(), begun.end());
  ParseCurrentDataToModifers();
}

void TimedModifierManager::ParseCurrentDataToModifers() {
  currentModifiers.clear();
  for (const TimedModifierData& data : currentData)
    for (const std::string_view entry : Split(data.ModifierStr, ';')) {
      const auto parts = Split(entry, ':');
      const auto kind = std::ranges::find(kinds, parts.empty() ? std::string_view() : parts[0],
                                          [](const auto& its) { return its.name; });
      if (kind == std::end(kinds)) continue;
      const auto modifier = kind->make();
      // If several running entries have the same type, the last valid one wins.
      if (modifier->Load(parts)) currentModifiers[kind->type] = modifier;
    }
}

}  // namespace corvane

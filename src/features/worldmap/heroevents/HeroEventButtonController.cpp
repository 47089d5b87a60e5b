#include "features/worldmap/heroevents/HeroEventButtonController.h"

#include "assets/SpriteLoaderManager.h"
#include "gamedata/EventLookups.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

Row HeroEventButtonController::GetNextEventDataRow() {
  const DateTime now = ClientTime::CurrentTime();
  Row next;
  DateTime first = Never;
  for (const Row row : GameData::Current().heroEventsData) {
    const std::string timespan = row.GetOr("activeTimespan", "");
    if (timespan.empty() || IsTimeWithinTimespan(now, timespan)) continue;
    const DateTime start = GetNextTimespanStart(now, timespan);
    if (start >= first) continue;
    first = start;
    next = row;
  }
  return next;
}

std::vector<std::string> HeroEventButtonController::EventKeys() {
  std::vector<std::string> keys;
  if (const Row current = GetCurrentHeroEventData()) keys.emplace_back(current.Key());
  const Row next = GetNextEventDataRow();
  if (next && IsEventWithinEventDisplayLimitTimespan(next.GetOr("activeTimespan", ""), next))
    keys.emplace_back(next.Key());
  return keys;
}

Row HeroEventButtonController::GetDataRow() const { return GameData::Current().heroEventsData.Find(eventID); }

EventButtonController::Texts HeroEventButtonController::TextsOf(const Row& row) const {
  return {row.GetOr("eventTitleKey", ""), eventID, row.GetOr("eventTitleKey", "Hero Event"),
          row.GetOr("eventDescKey", "Hero event")};
}

void HeroEventButtonController::SetButtonImagery() {
  const std::string icon = GetDataRow().GetOr("hudIcon", "");
  if (!icon.empty()) SafeSetSpriteAsync(eventImage, "events", icon);
}

}  // namespace corvane

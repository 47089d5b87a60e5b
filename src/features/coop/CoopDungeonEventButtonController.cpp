/*
 * Supplies the event buttons with at most one co-op dungeon: the one running now, or else the
 * upcoming one. EventKeys names it once the story allows, and the instance methods use eventID to
 * find its row, texts and time span.
 */
#include "features/coop/CoopDungeonEventButtonController.h"

#include "features/worldmap/regions/CoopRegion.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

std::optional<CoopRegion::CoopDungeonData> CurrentOrNext() {
  const auto current = CoopRegion::TryGetCurrentCoopDungeonData();
  return current ? current : CoopRegion::TryGetNextCoopDungeonData();
}

}  // namespace

std::vector<std::string> CoopDungeonEventButtonController::EventKeys() {
  const auto dungeon = CoopRegion::CheckForStoryUnlock(false) ? CurrentOrNext() : std::nullopt;
  return dungeon ? std::vector{dungeon->id} : std::vector<std::string>();
}

Row CoopDungeonEventButtonController::GetDataRow() const { return GameData::Current().coopDungeonData.Find(eventID); }

std::string CoopDungeonEventButtonController::GetTimeSpanID() const {
  const auto dungeon = CurrentOrNext();
  // The dungeon may have changed since the button was made. A button whose eventID no longer
  // matches gets an empty ID rather than the time span of another dungeon.
  if (!dungeon || dungeon->id != eventID) return {};
  const std::string current = dungeon->GetCurrentTimespanKey();
  return current.empty() ? dungeon->GetNextActiveTimespanKey() : current;
}

EventButtonController::Texts CoopDungeonEventButtonController::TextsOf(const Row& row) const {
  return {row.GetOr("header", ""), eventID, row.GetOr("title", "coop_dungeon_temple_screen_header"),
          row.GetOr("description", "coop_dungeon_temple_screen_description")};
}

}  // namespace corvane

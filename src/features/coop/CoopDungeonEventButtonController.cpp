#include "features/coop/CoopDungeonEventButtonController.h"

#include <limits>

#include "features/worldmap/regions/CoopRegion.h"
#include "gamedata/GameData.h"
#include "ui/screens/BasicDialogPresenter.h"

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
  if (!dungeon || dungeon->id != eventID) return {};
  const std::string current = dungeon->GetCurrentTimespanKey();
  return current.empty() ? dungeon->GetNextActiveTimespanKey() : current;
}

void CoopDungeonEventButtonController::RefreshDisplay() {
  const Row row = GetDataRow();
  if (!row) return;
  displayPriority = row.GetOr("displayPriority", std::numeric_limits<std::int32_t>::max());
  SetEventName(row.GetOr("header", ""), false);
  SetButtonImagery();
}

void CoopDungeonEventButtonController::OnButtonClicked() {
  const Row row = GetDataRow();
  if (!row || (openEventDialog && openEventDialog(eventID, isActive))) return;
  TellPlayer(row.GetOr("title", "coop_dungeon_temple_screen_header"),
             row.GetOr("description", "coop_dungeon_temple_screen_description"));
}

}  // namespace corvane

#include "battle/effects/Locator.h"
#include "battle/units/BattleEntity.h"
#include "battleview/hud/CharacterBillboard.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "battleview/stage/events.h"
#include "engine/space/SpaceView.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

struct UnitHighlight final : TutorialHighlight {
  std::vector<engine::Ref<CharacterBillboard>> markers;
  Subscription taps;
};

/// Returns the area from the unit's feet to its bars, in pixels.
Rect PixelsOf(const CharacterSpawnController& unit) {
  const engine::SpaceView* view = engine::SpaceView::Of(unit.Object());
  const engine::Camera* camera = view ? view->ShownCamera() : nullptr;
  if (!camera) return {};
  const engine::Projection look = camera->Look();
  const Vec3 feet = look.ToPicture(unit.FigureSpot().WorldPosition()), head = look.ToPicture(unit.BillboardPoint());
  const Vec2 size = camera->PixelSize();
  const float height = (head.y + unit.BillboardHeight() * look.HeightOfUnit(head.z) - feet.y) * size.y;
  return {feet.x * size.x - height * 0.3f, feet.y * size.y, height * 0.6f, height};
}

Rect PixelsOf(const CharacterSpawnController& unit, Locator locator) {
  const engine::SpaceView* view = engine::SpaceView::Of(unit.Object());
  const engine::Camera* camera = view ? view->ShownCamera() : nullptr;
  const Vec3 at = camera ? camera->WorldToScreenPoint(unit.LocatorPoint(locator)) : Vec3{};
  return {at.x, at.y, 0, 0};
}

/// Returns null if no locator has this name.
const auto* FindLocator(std::string_view name) {
  const auto* found =
      std::ranges::find_if(locatorMembers, [&](const auto& row) { return EqualsIgnoringCase(row.second, name); });
  return found == std::end(locatorMembers) ? nullptr : found;
}

}  // namespace

CharacterBillboard* MarkerOf(std::string_view heroKey) {
  const MissionInstanceVisualizer* battle = BattleOnScreen();
  if (!battle || heroKey.empty()) return nullptr;
  for (const TeamType team : {TeamType::Player, TeamType::Opponent})
    for (const auto& unit : battle->SpawnersOf(team))
      if (unit && unit->character && unit->character->BaseXMLName == heroKey)
        if (auto* marker = battle->GetBillboardForCharacterSpawner(team, unit->placementOrder)) return marker;
  return nullptr;
}

void TutorialCommand_HighlightEntity::Describe(Fields& f) {
  TutorialCommand_Highlight::Describe(f);
  f("entityteam", entityTeam);
  f("entityspawner", entitySpawner);
  f("characterid", characterID);
  f("hidecondition", hideCondition);
  f("arrowlocator", arrowLocator);
}

std::vector<CharacterBillboard*> TutorialCommand_HighlightEntity::FindMarkers() const {
  const MissionInstanceVisualizer* battle = BattleOnScreen();
  if (!battle) return {};
  const TeamType team = entityTeam == EntityTeamType::Enemy ? TeamType::Opponent : TeamType::Player;
  std::vector<std::int32_t> places;
  for (const auto& unit : battle->SpawnersOf(team))
    if (places.empty() && !characterID.empty() && unit && unit->character && !unit->character->Dead &&
        unit->character->BaseXMLName == characterID)
      places.push_back(unit->placementOrder);
  if (places.empty())
    for (const std::string& text : entitySpawner.empty() ? std::vector<std::string>{"1"} : entitySpawner) {
      const auto place = ParseInteger<std::int32_t>(text);
      if (!place) throw FormatError("'" + text + "' is not a position of a unit");
      places.push_back(*place);
    }
  std::vector<CharacterBillboard*> markers;
  for (const std::int32_t place : places)
    if (CharacterBillboard* marker = battle->GetBillboardForCharacterSpawner(team, place);
        marker && marker->getCharacter() && !marker->getCharacter()->Dead)
      markers.push_back(marker);
  return markers;
}

/// Returns false if none of the units is alive.
bool TutorialCommand_HighlightEntity::Show(TutorialInstance& run) const {
  TutorialOverlay& overlay = *TutorialOverlay::Get();
  if (ScreenDirector::Director().CurrentDialog()) return overlay.StandAside(), true;  // it must be answered first
  std::vector<Rect> things;
  std::optional<Rect> first;
  for (const auto& marker : static_cast<const UnitHighlight&>(*run.held->highlight).markers) {
    const CharacterSpawnController* unit = marker ? marker->getSpawner() : nullptr;
    if (!unit || !marker->getCharacter() || marker->getCharacter()->Dead) continue;
    const Rect box = overlay.FromPixels(PixelsOf(*unit));
    if (!first) first = box;
    const auto* locator = FindLocator(arrowLocator);
    things.push_back(locator ? overlay.FromPixels(PixelsOf(*unit, locator->first)) : box);
  }
  if (!first) return false;
  if (showSpotlight) {
    const float size = std::max(first->width, first->height) * 1.4f;
    const Vec2 middle = first->Center() + parseCoordString(spotlightOffset);
    overlay.ShowSpotlightAt({middle.x - size / 2, middle.y - size / 2, size, size});
  }
  Explain(run, things, hideCondition == HideConditionType::SelectButton);
  return true;
}

Outcome TutorialCommand_HighlightEntity::Execute(TutorialInstance& run) const {
  const auto markers = FindMarkers();
  if (markers.empty()) return Outcome::Again;
  if (!arrowLocator.empty() && !FindLocator(arrowLocator))
    Logger::Error("tutorial highlight entity command is specifing an invalid locator", Logger::LocalAndRemote,
                  {{"arrow locator", arrowLocator}});
  TutorialManager::Instance().claimTutorialOverlayForTutorial(run);
  const auto shown = std::make_shared<UnitHighlight>();
  shown->markers.assign(markers.begin(), markers.end());
  if (hideCondition == HideConditionType::SelectEntity)
    shown->taps =
        EventManager::Listen<ClickedCharacterMessage>([shown = shown.get(), held = run.held.get()](const auto& tapped) {
          for (const auto& marker : shown->markers)
            if (marker && marker->getCharacter() && marker->getCharacter()->uniqueID == tapped.uniqueID)
              held->Release();
        });
  run.held->highlight = shown;
  Show(run);
  return Outcome::Blocks;
}

/// Ends if all highlighted units died, because dead units cannot be tapped.
bool TutorialCommand_HighlightEntity::IsOver(TutorialInstance& run) const { return !Show(run); }

}  // namespace corvane

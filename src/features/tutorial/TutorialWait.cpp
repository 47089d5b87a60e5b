#include "account/ClientAccountData.h"
#include "account/events.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialCommands.h"
#include "features/tutorial/TutorialManager.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/LoadScreenController.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;

void TutorialCommand_Wait::Describe(Fields& f) {
  f("duration", duration);
  f("panelopen", panelOpen);
  f("panelopenanywhere", panelOpenAnywhere);
  f("panelclose", panelClose);
  f("event", event);
  f("deathspawner", deathSpawner);
  f("deathcount", deathCount);
  f("enemyattacks", enemyAttacks);
  f("playerattacks", playerAttacks);
  f("winstage", winStage);
  f("startstage", startStage);
  f("selectedcharacters", selectedCharacters);
  f("summonhero", summonHero);
  f("upgradebuilding", upgradeBuilding);
  f("loadingscreen", loadingScreen);
  f("tutorial", tutorial);
  f("fusioncomplete", fusionComplete);
  f("itemequipped", itemEquipped);
  f("itemupgraded", itemUpgraded);
  f("showinputshield", showInputShield);
  f("showinputshieldclear", showInputShieldClear);
  f("waitforstoretransaction", waitForStoreTransaction);
  f("waitforstoreoffer", waitForStoreOffer);
  f("regionkey", regionKey);
  f("codesignal", codeSignal);
  f("ignorecharacterinput", ignoreCharacterInput);
}

Outcome TutorialCommand_Wait::Execute(TutorialInstance& run) const {
  run.held->timer = duration;
  if (showInputShield || showInputShieldClear) {
    TutorialManager::Instance().claimTutorialOverlayForTutorial(run);
    TutorialManager::Instance().ShowInputBlocker(!!showInputShieldClear);
  }
  if (showInputShield || showInputShieldClear || ignoreCharacterInput) IgnoreCharacterTaps(true);
  return Outcome::Blocks;
}

namespace {

bool IsInFront(std::string_view key) {
  const ScreenDirector& director = ScreenDirector::Director();
  const auto is = [&](const ScreenController* screen) { return screen && screen->ScreenKey() == key; };
  return is(director.CurrentScreen()) || is(director.CurrentDialog());
}

bool IsOnStack(std::string_view key) {
  const ScreenDirector& director = ScreenDirector::Director();
  return director.IsScreenActive(key) || director.IsDialogActive(key);
}

bool IsAnyOnStack(std::string_view keys) {
  return std::ranges::any_of(Split(keys, '|'), [](std::string_view key) { return !key.empty() && IsOnStack(key); });
}

bool IsLoadingScreenOpen() {
  return std::ranges::any_of(ScreenDirector::Director().ScreensOnStack(), [](const ScreenController* screen) {
    return dynamic_cast<const LoadScreenController*>(screen) != nullptr;
  });
}

bool IsRegionShown(std::string_view key) {
  const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>();
  return IsInFront("WorldMap") && LocalPlayer().Get<WorldMap>().GetCountForRegionKey(key) > 0 && board &&
         !board->ControllersForRegionKey(key, false).empty();
}

bool HasPlace(const std::vector<std::string>& places, std::int32_t place) {
  return std::ranges::any_of(places, [&](const std::string& text) {
    const auto number = ParseInteger<std::int32_t>(Trim(text));
    if (!number)
      Logger::Warning("A tutorial waits for a death at an invalid position", Logger::LocalOnly,
                      {{"deathspawner", text}});
    return number == place;
  });
}

}  // namespace

bool TutorialCommand_Wait::IsOver(TutorialInstance& run) const {
  using Kind = TutorialSignal::Kind;
  const auto counted = [&](Kind kind) { return run.held->counters[static_cast<std::size_t>(kind)]; };
  const auto reached = [&](std::int32_t wanted, Kind kind) { return wanted > 0 && counted(kind) >= wanted; };
  const auto happened = [&](const std::string& wanted, Kind kind) { return !wanted.empty() && counted(kind) > 0; };
  return (!panelOpen.empty() && IsInFront(panelOpen)) ||
         (!panelOpenAnywhere.empty() && IsAnyOnStack(panelOpenAnywhere)) ||
         (!panelClose.empty() && !IsOnStack(panelClose)) ||
         (deathCount > 0 && (!BattleOnScreen() || counted(Kind::EnemyDeath) >= deathCount)) ||
         reached(enemyAttacks, Kind::EnemyAttack) || reached(playerAttacks, Kind::PlayerAttack) ||
         reached(startStage, Kind::StageStart) || reached(winStage, Kind::StageWin) ||
         reached(selectedCharacters, Kind::SelectedCharacters) || happened(summonHero, Kind::HeroSummon) ||
         happened(upgradeBuilding, Kind::BuildingUpgrade) || happened(fusionComplete, Kind::FusionCompletion) ||
         happened(itemEquipped, Kind::ItemEquip) || happened(itemUpgraded, Kind::ItemUpgrade) ||
         happened(waitForStoreTransaction, Kind::StoreTransaction) || happened(codeSignal, Kind::CodeSignal) ||
         (!regionKey.empty() && IsRegionShown(regionKey)) || (loadingScreen && !IsLoadingScreenOpen()) ||
         (!tutorial.empty() && !std::ranges::count(TutorialManager::Instance().ActiveScriptList(), tutorial));
}

bool TutorialCommand_Wait::Counts(const TutorialSignal& signal) const {
  const auto isNamed = [&](const std::string& wanted) { return !wanted.empty() && wanted == signal.text; };
  switch (signal.kind) {
    case TutorialSignal::Kind::EnemyDeath:
      return BattleOnScreen() && HasPlace(deathSpawner, signal.number);
    case TutorialSignal::Kind::HeroSummon:
      return summonHero == "any" || isNamed(summonHero);
    case TutorialSignal::Kind::BuildingUpgrade:
      return upgradeBuilding == "any" || isNamed(upgradeBuilding);
    case TutorialSignal::Kind::StoreTransaction:
      return isNamed(waitForStoreTransaction);
    case TutorialSignal::Kind::CodeSignal:
      return isNamed(codeSignal);
    default:
      return true;
  }
}

}  // namespace corvane

/*
 * Runs the outpost's screen around a board that is kept when the screen goes away. When the screen
 * appears, the board is loaded and shown, and then an offer or a timed dialog may follow. When it
 * disappears, the board is hidden again. Links into the outpost arrive as an ID with extra data.
 * They first pass the check for unbuilt buildings, then a table picks what to open.
 */
#include "features/outpost/OutpostScreenController.h"

#include "account/ClientAccountData.h"
#include "features/festivals/EventActions.h"
#include "features/festivals/TimedDialogManager.h"
#include "features/heroes/BarracksManager.h"
#include "features/outpost/BuildingController.h"
#include "features/store/ContextualOffers.h"
#include "protocol/equipment.h"
#include "ui/CameraService.h"
#include "ui/RunningTutorials.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

KeptBoard& OutpostScreenController::Kept() {
  // Created on the first call and shared by all instances of this screen, so a new screen finds
  // the same board.
  static KeptBoard board("outpost_prefab", "OutpostPrefab2", "Outpost", {"atlas-worldboard"});
  return board;
}

void OutpostScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("TorvelButton", TorvelButton, engine::Need::Optional);
  bind("currencies", currencyHudController_, engine::Need::Optional);
}

void OutpostScreenController::BeginScreen() {
  Services::Get<CameraService>().LookAtBoard();
  SafeSetActive(TorvelButton, false);
  // Matches the save in `ScreenWillDisappear`, so the player finds the currencies scrolled as
  // before.
  if (currencyHudController_) currencyHudController_->LoadScrollPosition();
}

void OutpostScreenController::ScreenDidAppear() {
  StopRoutines();
  Kept().Load(Bound(this, [this] {
    // Loading can take a while. If the player has moved on to another screen by then, the board
    // must not appear there.
    if (!ActiveAndEnabled() || Director().CurrentScreen() != this) return;
    Kept().Show(true);
    const auto* tutorials = Services::Find<RunningTutorials>();
    // An open dialog or a running tutorial must not be interrupted by offers.
    if (Director().CurrentDialog() || (tutorials && tutorials->ScriptIsActive())) return;
    // The timed dialog gets its turn only if no contextual offer was handled, so the two do not
    // come together.
    if (!LocalPlayer().Get<ContextualOffers>().HandleContextualOfferScheduled())
      LocalPlayer().Get<TimedDialogManager>().TriggerNextDialog("outpost");
  }));
}

void OutpostScreenController::ScreenWillDisappear() {
  if (currencyHudController_) currencyHudController_->SaveScrollPosition();
  StopRoutines();
  // Hides the board without giving it up, for the next time the screen appears.
  Kept().Show(false);
}

// Returns null while there is no board, or if no building on it has this key. If several have it,
// the first one found wins.
BuildingController* OutpostScreenController::findBuildingControllerForBuildingKey(std::string_view buildingKey) {
  BuildingController* found = nullptr;
  if (engine::SceneObject* board = Kept().Get())
    board->ForEachInChildren<BuildingController>([&](BuildingController& building) {
      if (!found && building.BuildingKey() == buildingKey) found = &building;
    });
  return found;
}

namespace {

// Holds references to the arguments of `NavigateToSubscene`, so it is valid only during that call.
// Functions that run later, when a screen has opened, have to copy what they need.
struct Link {
  const std::string& extraData;
  const std::function<void()>& onDone;

  void Push(const char* screenKey) const {
    ScreenDirector::Director().PushScreenWithKey(
        screenKey, onDone ? onDone : [] {});
  }
};

constexpr struct {
  std::string_view id;
  void (*open)(const Link& link);
} subscenes[] = {
    {"store", [](const auto& link) { PerformAction("store|" + link.extraData, link.onDone); }},
    {"equipment",
     [](const auto& link) {
       // Copies the ID and the function, because the link is gone when the screen opens.
       ScreenDirector::Director().PushScreenWithKey(
           "Equipment", [heroID = link.extraData, onDone = link.onDone](IEquipmentScreen& screen) {
             // Extra data that is not a valid ID gives a null hero, as `ShowFirstHero` does for a
             // tap on the building.
             const auto hero = QxGukey::IsGukey(heroID) ? LocalPlayer().getHeroByID(QxGukey(heroID), true) : nullptr;
             screen.InitializeEquipmentScreen(hero, QxEquipment_SlotType::none);
             if (onDone) onDone();
           });
     }},
    {"materiallab", [](const auto& link) { link.Push("CurrencyFusion2"); }},
    {"barracks", [](const auto&) { Services::Get<BarracksManager>().ShowBarracks(); }},
    {"fusion", [](const auto& link) { link.Push("Fusion"); }},
    {"summon",
     [](const auto& link) {
       // The extra data can name a button of the offer list to press, such as "shardButton".
       ScreenDirector::Director().PushScreenWithKey(
           "Summon", [what = link.extraData, onDone = link.onDone](ScreenController& summon) {
             // Runs before `onDone`, so the caller hears back after the button was pressed.
             if (!what.empty()) summon.NavigateToSubscene(what, "", nullptr);
             if (onDone) onDone();
           });
     }},
    {"artifactSummon", [](const auto& link) { link.Push("ArtifactSummon"); }},
    {"heroCrafting", [](const auto& link) { link.Push("HeroCraftingRecipes"); }},
};

}  // namespace

void OutpostScreenController::NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                                                 std::function<void()> onDone) {
  // The player has been told or shown what to build, so the link ends here without calling
  // `onDone`.
  if (BuildingController::HasToBeBuilt(subsceneID)) return;
  // An ID that is not in the table opens nothing, and `onDone` is not called.
  for (const auto& subscene : subscenes)
    if (subscene.id == subsceneID) return subscene.open({extraData, onDone});
}

}  // namespace corvane

/*
 * Lists the airships that are out on a task and lets the player stop, speed up or complete each
 * one. Refresh gathers the busy airships and hands them to the cells, and each cell finds the
 * region its airship occupies. FlightOf reduces the different kinds of task to one Flight, from
 * which the cell sets its bar, texts and buttons. A cell updates itself once a second, and when
 * its airship no longer has a region it asks the screen to build the list again.
 */
#include "features/raids/OOAScreen.h"

#include "account/ClientAccountData.h"
#include "account/items/Airship.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/coop/QxCoopTask.h"
#include "features/festivals/EventActions.h"
#include "features/raids/QxTask.h"
#include "features/raids/RaidScreenController.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/rifts/Exploration.h"
#include "features/worldmap/rifts/events.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/PercentText.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

/// The task that keeps an airship busy.
struct Flight {
  // Runs from 0 to 1, and the cell treats 1 as returned.
  float progress = 0;
  double secondsLeft = -1;
  // Stays at -1 for mines, whose branch in FlightOf sets no cost.
  std::int32_t speedUpCost = -1;
  bool isMine = false;  ///< mines keep the airship until the time is over
  std::vector<QxGukey> crew = {};
};

/// Returns null if the region has no such task.
std::shared_ptr<QxCoopTask> CoopTaskOf(const BaseRiftRegion& region) {
  const auto* dungeon = dynamic_cast<const CoopRegion*>(&region);
  return dungeon ? dungeon->coopTask() : nullptr;
}

// The share of the total time that has passed: with 30 seconds left and 90 gone it is 1 - 30 / 120
// = 0.75. A completed task, or one whose times add up to 0 or less, gives 1, which also avoids a
// division by zero.
float ProgressOf(const QxTimedTask& task) {
  const float left = task.SecondsRemainingOnTask(), gone = task.SecondsSinceTaskStart();
  return task.IsComplete() || left + gone <= 0 ? 1 : std::clamp(1 - left / (left + gone), 0.0f, 1.0f);
}

// The first matching kind of task wins, and a raid is looked for before the region's type matters.
// OnStop, OnSpeedUp and OnComplete test in the same order, so a new kind of task has to be added
// there as well. A region that matches nothing keeps the defaults, with progress 0.
Flight FlightOf(const BaseRiftRegion& region) {
  Flight flight;
  if (const auto& raid = region.raidTask()) {
    flight = {.progress = raid->IsComplete() ? 1 : raid->GetRaidProgress(),
              .secondsLeft = (raid->CompleteDate() - ClientTime::CurrentTime()).TotalSeconds(),
              .speedUpCost = raid->GetSpeedUpCost(),
              .crew = raid->GetParticipants()};
  } else if (const auto coop = CoopTaskOf(region)) {
    flight = {.progress = coop->GetRaidProgress(),
              .secondsLeft = (coop->record().endDate - ClientTime::CurrentTime()).TotalSeconds(),
              .speedUpCost = coop->GetSpeedupCost(),
              .crew = coop->GetParticipants()};
  } else if (const auto* mine = dynamic_cast<const MineRegion*>(&region)) {
    const auto& shift = mine->expirationTask();
    // A mine without a running shift counts as finished.
    flight.progress = shift ? ProgressOf(*shift) : 1;
    flight.secondsLeft = shift ? shift->SecondsRemainingOnTask() : 0;
    // Set only while the shift runs. Once it is over, the cell drops the view button and offers
    // the complete button as for other tasks.
    flight.isMine = flight.progress < 1;
    if (mine->mineNode()) flight.crew = mine->mineNode()->defenderIDs;
  } else if (const auto* rift = dynamic_cast<const ExploreRegion*>(&region)) {
    const auto& exploration = rift->explorationTask();
    // A task alone is not enough: if the region is no longer exploring, the airship counts as
    // back.
    flight.progress = exploration && rift->IsExploring() ? ProgressOf(*exploration) : 1;
    flight.secondsLeft = exploration ? exploration->SecondsRemainingOnTask() : 0;
    flight.speedUpCost = rift->ExplorationSpeedUpHardCurrencyCost();
    if (exploration) flight.crew = exploration->GetParticipants();
  }
  return flight;
}

void ShowRaid(const BaseRiftRegion& region, ViewRaidsEvent::StartAction startAction) {
  const bool winsConquest = dynamic_cast<const DailyRegion*>(&region);
  ScreenDirector::Director().PopDialog();
  RaidScreenController::ShowRaidsOf({region.raidTask()}, startAction, 0, winsConquest);
}

}  // namespace

void OOACell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("progressBar", progressBar_);
  bind("progressStatusText", progressStatusText_);
  bind("progressPercentText", progressPercentText_, Need::Optional);
  bind("teamName", teamName_);
  bind("heroes", heroes_, Need::Optional);
  bind("stopBut", stopBut_);
  bind("completeBut", completeBut_);
  bind("speedUpBut", speedUpBut_);
  bind("speedUpText", speedUpText_, Need::Optional);
  bind("viewBut", viewBut_);
  bind("buyAirshipBut", buyAirshipBut_);
  bind("crewRoot", crewRoot_, Need::Optional);
  bind("buyRoot", buyRoot_, Need::Optional);
}

void OOACell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  stopBut_->onClick.Add([this] { OnStop(); });
  speedUpBut_->onClick.Add([this] { OnSpeedUp(); });
  completeBut_->onClick.Add([this] { OnComplete(); });
  viewBut_->onClick.Add([] { PerformAction("worldmap|gemmine|show"); });
  buyAirshipBut_->onClick.Add([] { PerformAction("store|offers"); });
}

// Follow refreshes at once and then after each second of real time, so the cell is up to date as
// soon as it is enabled.
void OOACell::OnEnabled() { Run(Follow()); }

void OOACell::SetupForBuyAirship() {
  // Without an airship, RefreshAirship and GetRegion return early, so the loop in Follow leaves a
  // buy cell alone.
  airship_ = nullptr;
  SafeSetActive(crewRoot_, false);
  SafeSetActive(buyRoot_, true);
}

void OOACell::SetupForAirship(const std::shared_ptr<Airship>& airship) {
  airship_ = airship;
  SafeSetActive(crewRoot_, true);
  SafeSetActive(buyRoot_, false);
  // An earlier OnStop or OnSpeedUp may have left the buttons of this cell locked.
  EnableButtons(true);
  RefreshAirship();
  SetupHeroes();
}

std::shared_ptr<BaseRiftRegion> OOACell::GetRegion() const {
  // A cell without an airship is normal and returns null silently. An airship without a region is
  // logged, and callers have to handle null in both cases.
  if (!airship_) return nullptr;
  auto region = LocalPlayer().Get<WorldMap>().GetRegionOccupiedForID(airship_->uniqueID);
  if (!region)
    Logger::Error("Failed to find region for airship.", Logger::LocalAndRemote,
                  {{"airship", airship_->uniqueID.ToString()}});
  return region;
}

engine::Routine OOACell::Follow() {
  for (;;) {
    RefreshAirship();
    co_await engine::RealSeconds(1);
  }
}

void OOACell::RefreshAirship() {
  if (!airship_) return;
  const auto region = GetRegion();
  if (!region) {  // the airship is free again
    // Cleared before the screen refreshes, so that the next tick does not search for the region
    // and log the error again.
    airship_ = nullptr;
    if (auto* screen = Object().GetInParents<OOAScreen>()) screen->Refresh();
    return;
  }
  const Flight flight = FlightOf(*region);
  const bool isBack = flight.progress >= 1;
  // Scales progress to the slider's own range: from 10 to 110, a progress of 0.25 gives 10 + 0.25
  // * 100 = 35.
  progressBar_->SetValue(progressBar_->Minimum() +
                         flight.progress * (progressBar_->Maximum() - progressBar_->Minimum()));
  NullSafeSetText(progressPercentText_, PercentText(flight.progress));
  NullSafeSetText(teamName_, region->RegionTitle());
  if (isBack)
    NullSafeSetTextFromLoc(progressStatusText_, "ooa_time_finished");
  else
    NullSafeSetTextFromLoc(progressStatusText_, "ooa_time_remaining",
                           {TimeTools::GetPrettyStringForSeconds(flight.secondsLeft)});
  NullSafeSetTextFromLoc(speedUpText_, "ooa_speedup", {flight.speedUpCost});
  // The buttons form three cases: a running mine can only be viewed, another running task can be
  // stopped or sped up, and a finished one can only be completed.
  SafeSetActive(viewBut_, flight.isMine);
  SafeSetActive(stopBut_, !isBack && !flight.isMine);
  SafeSetActive(speedUpBut_, !isBack && !flight.isMine);
  SafeSetActive(completeBut_, isBack);
}

void OOACell::SetupHeroes() {
  const auto region = GetRegion();
  std::vector<std::shared_ptr<Character>> crew;
  if (region)
    for (const QxGukey& id : FlightOf(*region).crew)
      if (auto hero = LocalPlayer().getHeroByID(id, false)) crew.push_back(std::move(hero));
  // Also called with an empty crew when there is no region, which replaces the heroes of the
  // previous airship. IDs without a matching hero were skipped above.
  ShowCharacters(heroes_, crew);
}

void OOACell::EnableButtons(bool enable) {
  for (const auto& button : {speedUpBut_, completeBut_, stopBut_}) button->SetInteractable(enable);
}

void OOACell::OnStop() {
  const auto region = GetRegion();
  if (!region) return;
  if (FlightOf(*region).progress >= 1) return RefreshAirship();  // it has returned in the meantime
  // Raids and co-op tasks are stopped in their own screens, which are opened with the Stop action.
  // Only an exploration is stopped from here.
  if (region->raidTask()) return ShowRaid(*region, ViewRaidsEvent::StartAction::Stop);
  if (const auto coop = CoopTaskOf(*region)) {
    ScreenDirector::Director().PopDialog();
    return coop->OpenRaidDialog(ViewRaidsEvent::StartAction::Stop);
  }
  const auto rift = std::dynamic_pointer_cast<ExploreRegion>(region);
  if (!rift) return;
  // Locked before the request starts, so that a second tap cannot send another one. The last
  // callback unlocks the buttons again.
  EnableButtons(false);
  Exploration::StopExplore(rift,
                           Bound(this,
                                 [this] {
                                   if (auto* screen = Object().GetInParents<OOAScreen>()) screen->Refresh();
                                 }),
                           Bound(this, [this] { EnableButtons(true); }));
}

void OOACell::OnSpeedUp() {
  const auto region = GetRegion();
  if (!region) return;
  if (FlightOf(*region).progress >= 1) return RefreshAirship();  // it has returned in the meantime
  // After a successful speed-up the player is taken straight to the rewards. Otherwise the
  // buttons, locked below before the request, become usable again.
  const auto wasSpedUp = Bound(this, [this](bool spedUp) {
    if (spedUp)
      OnComplete();
    else
      EnableButtons(true);
  });
  EnableButtons(false);
  if (const auto raid = region->raidTask())
    raid->SpeedUpRaid(wasSpedUp);
  else if (const auto coop = CoopTaskOf(*region))
    coop->SpeedUpRaid(wasSpedUp);
  else if (const auto rift = std::dynamic_pointer_cast<ExploreRegion>(region))
    Exploration::SpeedUpRegion(rift, wasSpedUp);
}

/// Rewards are collected in the place from which the airship was sent.
void OOACell::OnComplete() const {
  const auto region = GetRegion();
  if (!region) return;
  ScreenDirector& director = ScreenDirector::Director();
  // The raid screen opens with no start action, since the raid is over and only its result is
  // wanted.
  if (region->raidTask()) return ShowRaid(*region, ViewRaidsEvent::StartAction::None);
  if (const auto coop = CoopTaskOf(*region)) {
    director.PopDialog();
    return coop->OpenRaidDialog();
  }
  if (std::dynamic_pointer_cast<MineRegion>(region)) return PerformAction("worldmap|gemmine");
  // The message is fired from the callback of the screen change instead of at once, because it
  // concerns a view on the world map.
  if (const auto rift = std::dynamic_pointer_cast<ExploreRegion>(region))
    director.ReplaceRootScreenWithKey("WorldMap", [rift] { EventManager::Fire(ShowRegionExploreViewMessage(rift)); });
}

void OOAScreen::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind.List("scrollview", scrollview_).Cells<OOACell>(this);
}

void OOAScreen::BeginScreen() {
  BasicDialogController::BeginScreen();
  Refresh();
}

void OOAScreen::Refresh() {
  // Cells and callbacks can ask for a refresh too, so the session is checked here before the
  // account is read.
  if (!Session::Current().HasLocalPlayer()) return;
  std::vector<std::shared_ptr<Airship>> airships;
  for (const auto& airship : LocalPlayer().getAllAirships())
    if (LocalPlayer().IsItemWithIDBusyInContext(airship->uniqueID, BusyContext::RiftExploreMission))
      airships.push_back(airship);
  // Must be counted before the extra entry is added below. With 5 airships of which 3 are
  // exploring, 2 are ready.
  const auto ready = static_cast<std::int64_t>(LocalPlayer().getAllAirships().size() - airships.size());
  NullSafeSetTextFromLocOverride(DialogMessage, ready > 0 ? "airships_ready" : "airships_hint", {ready});
  // The null entry is no airship: Show turns it into the buy cell at the end of the list. It is
  // added only if a "Store" template is registered.
  if (engine::Templates::Has("Store")) airships.push_back(nullptr);
  ShowItems(*scrollview_, std::move(airships));
}

void OOAScreen::Show(OOACell& cell, const std::shared_ptr<Airship>& airship) {
  if (airship)
    cell.SetupForAirship(airship);
  else
    cell.SetupForBuyAirship();
}

}  // namespace corvane

/*
 * Keeps the rifts on the world map in step with the player's WorldMap and gives them places.
 * OpenZones fills the pools of places, RefreshBoard drops inactive rifts and rebuilds which places
 * are taken, and SpawnRiftRegions then creates what is missing. A rift without a place first gets
 * one through a request to the server, and its object is created after the answer accepts it. The
 * index in a pool is the location number exchanged with the server, so places may only be
 * appended. Refresh messages just set a flag, which OnStep acts on when no request is running.
 */
#include "features/worldmap/board/WorldMapBoard.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/Templates.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/board/StoryRegionController.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "net/CommsManager.h"
#include "protocol/quest.h"
#include "protocol/region.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RiftZone::Bind(engine::Binding& bind) {
  bind("locations", zoneContainer, engine::Need::Optional);
  bind("cover", cover, engine::Need::Optional);
  bind.Value("zoneID", zoneID, 1);
}

KeptBoard& WorldMapBoard::Kept() {
  // Created on the first call and then shared by all callers.
  static KeptBoard board("worldmapbase", "WorldMapBoard3", "WorldMap", {"atlas-worldboard"});
  return board;
}

bool WorldMapBoard::GateIsOpen(std::string_view tunable) {
  const std::string quest = GameData::Current().gameDefs.GetOr(tunable, "");
  // A missing setting reads as empty and leaves the gate open. Any quest state other than Rewarded
  // keeps it closed.
  return quest.empty() || LocalPlayer().Get<QuestManager>().GetStateForQuest(quest) == QuestInstanceState::Rewarded;
}

void WorldMapBoard::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("zones", zones_, Optional, 0);
  bind("epicRiftsZone", epicRiftsZone_, Optional);
  bind("storyRegionsParentContainer", storyRegionsParentContainer_, Optional);
  bind("worldMapRiftViewContainer", worldMapRiftViewContainer_, Optional);
  bind("billboards", billboards_, Optional);
  bind("mineRegionController", mineRegionController, Optional);
  bind("elementalTemplesController", elementalTemplesController, Optional);
  bind("equipmentDungeonController", equipmentDungeonController, Optional);
  bind("lostDungeonController", lostDungeonController, Optional);
  bind("heroEventRegionsCtrl", heroEventRegionsCtrl, Optional);
  bind("heroVaultRegionsCtrl", heroVaultRegionsCtrl, Optional);
  bind("potaController", potaController, Optional);
  bind("guildWarController", guildWarController, Optional);
  bind("coopController", coopController, Optional);
  bind("corvaneRaidRegionController", corvaneRaidRegionController, Optional);
  bind("arenaController", arenaController, Optional);
  bind.Action(
      "OnTorvelClicked", [] { OnTorvelClicked(); }, Optional);
}

void WorldMapBoard::OnCreated() {
  // Fills the pool for normal rifts. The epic places below depend on no account level and go into
  // a pool of their own.
  OpenZones();
  if (epicRiftsZone_)
    for (engine::SceneObject* location : epicRiftsZone_->Children())
      epicRiftLocations_.push_back({EPIC_RIFT_ZONE_ID, location});
  Listen<RemoveRegionMessage>([this](const auto& message) { RemoveRegion(message.regionID, message.riftLocation); });
  // The account level may have risen, which can open further zones.
  Listen<ClientAccountData::Updated>([this](const auto&) { OpenZones(); });
  // Only sets a flag, so several messages within one frame lead to a single refresh.
  Listen<RefreshBoardMessage>([this](const auto&) { needsRefresh_ = true; });
}

/// Opens the player's guild, or the list of guilds to join.
void WorldMapBoard::OnTorvelClicked() {
  if (LocalPlayer().Get<AccountGuild>().HasGuild())
    ScreenDirector::Director().PushDialogWithKey("GuildRank");
  else if (!GetGuildsLocked(LocalPlayer().AccountLevel()))
    ScreenDirector::Director().PushDialogWithKey("GuildSearch");
}

void WorldMapBoard::OnStep() {
  // Waits for running requests. A refresh in between would clear their reserved places, still find
  // the regions without a location and request places for them a second time.
  if (needsRefresh_ && updatingCount_ <= 0) RefreshBoard();
}

/// Zones open in order. Those without places are skipped.
void WorldMapBoard::OpenZones() {
  const std::int32_t level = LocalPlayer().AccountLevel();
  const Table& table = GameData::Current().zoneData;
  std::size_t opened = 0;
  for (; opened < zones_.size(); ++opened) {
    const auto& zone = zones_[opened];
    // A skipped zone still counts as opened, so it does not block the ones behind it and leaves
    // the list as well.
    if (!zone || !zone->zoneContainer) continue;
    // Zone 1 reads row 0. A zoneID of 0 wraps to a huge index, which the size check below catches.
    const auto row = static_cast<std::size_t>(zone->zoneID - 1);
    // Stops at the first closed zone, even if a later one needs less. With required levels 1, 5
    // and 3, a player of level 4 gets only the first zone.
    if (row >= table.Size() || level < table[row].GetOr("accountLevelUnlocked", 0)) break;
    // Appending keeps the indices of the places that are already open, and stored locations refer
    // to these indices.
    for (engine::SceneObject* location : zone->zoneContainer->Children())
      riftLocations_.push_back({zone->zoneID, location});
    SafeSetActive(zone->cover, false);
  }
  // Without a newly opened zone there is nothing to refresh, so ordinary account updates end here.
  if (opened == 0) return;
  // Opened zones leave the list, otherwise the next account update would add their places again.
  zones_.erase(zones_.begin(), zones_.begin() + static_cast<std::ptrdiff_t>(opened));
  needsRefresh_ = true;
}

// --- regions ---

SpawnedRegion* WorldMapBoard::ExploreControllerForID(const QxGukey& regionID) const {
  // A reference to a destroyed object tests as false. Region() can be used directly, because
  // SpawnRegion sets the region before it adds the controller to the list.
  for (const auto& controller : exploreRegions_)
    if (controller && controller->Region()->regionID == regionID) return controller.Get();
  return nullptr;
}

std::vector<SpawnedRegion*> WorldMapBoard::ControllersForRegionKey(std::string_view regionKey,
                                                                   bool allowSubstring) const {
  std::vector<SpawnedRegion*> found;
  for (const auto& controller : exploreRegions_) {
    if (!controller) continue;
    const std::string& key = controller->Region()->regionKey;
    // With substrings allowed, "fire" finds "rift_fire_2", and an empty key finds every rift.
    if (key == regionKey || (allowSubstring && key.find(regionKey) != key.npos)) found.push_back(controller.Get());
  }
  return found;
}

StoryRegionController* WorldMapBoard::GetStoryRegionController(std::string_view storyKey) const {
  if (storyRegionsParentContainer_)
    for (engine::SceneObject* child : storyRegionsParentContainer_->Children())
      if (auto* story = child->Get<StoryRegionController>(); story && story->storyKey() == storyKey) return story;
  return nullptr;
}

// --- places ---

WorldMapBoard::Pool& WorldMapBoard::PoolOf(const ExploreRegion& region) {
  // The type of the region decides which numbering applies: location 3 of an epic rift is a
  // different place from location 3 of a normal one.
  return dynamic_cast<const EpicRegion*>(&region) ? epicRiftLocations_ : riftLocations_;
}

void WorldMapBoard::Occupy(const ExploreRegion& region, std::int32_t location, bool isOccupied) {
  Pool& pool = PoolOf(region);
  // Ignores numbers outside the pool, including -1 for a region without a place, so callers can
  // pass a location unchecked.
  if (location >= 0 && static_cast<std::size_t>(location) < pool.size())
    pool[static_cast<std::size_t>(location)].isOccupied = isOccupied;
}

std::int32_t WorldMapBoard::CountFreeLocations() const {
  // Counts both pools, whether or not the quest gates are open.
  const auto free = [](const Pool& pool) { return std::ranges::count(pool, false, &RiftLocation::isOccupied); };
  return static_cast<std::int32_t>(free(riftLocations_) + free(epicRiftLocations_));
}

void WorldMapBoard::RefreshBoard() {
  // Cleared first, so a refresh that is requested during the work below is kept for the next step.
  needsRefresh_ = false;
  const auto& map = LocalPlayer().Get<WorldMap>();
  // Keeps a controller only while its region is active, and hands it the current region object,
  // since the server may have replaced the old one.
  std::erase_if(exploreRegions_, [&](const auto& controller) {
    if (!controller) return true;
    if (auto region = map.GetActiveRegionForID<ExploreRegion>(controller->Region()->regionID)) {
      controller->SetRegion(std::move(region));
      return false;
    }
    controller->Object().Destroy();
    return true;
  });
  // Occupancy is rebuilt from nothing. All remaining rifts must be marked before new ones are
  // created, or a new rift could get a place that is in use.
  for (Pool* pool : {&riftLocations_, &epicRiftLocations_})
    for (RiftLocation& location : *pool) location.isOccupied = false;
  for (const auto& controller : exploreRegions_)
    Occupy(*controller->Region(), controller->Region()->WorldMapLocation(), true);
  SpawnRiftRegions();
}

void WorldMapBoard::SpawnRiftRegions() {
  updatingCount_ = 0;
  const auto& map = LocalPlayer().Get<WorldMap>();
  // A closed gate only prevents new objects. Rifts that are already on the board stay.
  if (GateIsOpen("epicRiftQuestGate")) SpawnRegionsUsingPool(map.GetEpicRegions(), epicRiftLocations_);
  if (GateIsOpen("normalRiftQuestGate")) SpawnRegionsUsingPool(map.GetExploreRegions(), riftLocations_);
}

// Works in two passes. Regions with a stored place are created at once, and only afterwards do the
// others draw from the places left over, so a random pick cannot take a stored place.
template <class Regions>
void WorldMapBoard::SpawnRegionsUsingPool(const Regions& regions, Pool& pool) {
  std::vector<Region> unplaced;
  for (const auto& region : regions) {
    if (ExploreControllerForID(region->regionID)) continue;
    const std::int32_t location = region->WorldMapLocation();
    // -1 means that the region has no place yet. A requested zone of 0 means that any free place
    // will do.
    if (location == -1) {
      if (region->requestedZone == 0)
        unplaced.push_back(region);
      else
        SpawnRiftAtZone(region);
    } else if (location >= 0 && static_cast<std::size_t>(location) < pool.size()) {
      Occupy(*region, location, true);
      SpawnRegion(region, *pool[static_cast<std::size_t>(location)].location);
    } else {
      // Reached for a location beyond the opened places, such as 12 in a pool of 10, and for
      // negative numbers other than -1. The region gets no object in this pass.
      Logger::Error("(migrating to new zone format) Argument out of range for location " + std::to_string(location));
    }
  }

  std::vector<std::int32_t> free;
  for (std::size_t i = 0; i < pool.size(); ++i)
    if (!pool[i].isOccupied) free.push_back(static_cast<std::int32_t>(i));
  std::vector<Wish> wishes;
  for (const Region& region : unplaced) {
    if (free.empty()) {
      Logger::Warning("No spawn locations remaining for regions");
      break;
    }
    // The chosen place is removed from the list, so no two regions draw the same one. With places
    // 2, 5 and 7 free, index 1 picks 5 and leaves 2 and 7. A fourth region would get nothing until
    // a later refresh.
    const auto chosen = free.begin() + static_cast<std::ptrdiff_t>(Random::Index(free.size()));
    wishes.push_back({region, *chosen});
    free.erase(chosen);
  }
  // All picks go out in one request. An empty list sends none.
  PlaceRegions(std::move(wishes));
}

/// Uses the last free place in the zone that the server requests.
bool WorldMapBoard::SpawnRiftAtZone(const Region& region) {
  // The test runs before the decrement, so the body sees the last index down to 0 and an empty
  // pool is skipped.
  for (std::size_t i = riftLocations_.size(); i-- > 0;)
    if (riftLocations_[i].zone == region->requestedZone && !riftLocations_[i].isOccupied) {
      // This marks the place as taken at once, so the next region for the same zone finds another
      // one.
      PlaceRegions({{region, static_cast<std::int32_t>(i)}});
      return true;
    }
  Logger::Log("no open locations for requested zone " + std::to_string(region->requestedZone));
  return false;
}

void WorldMapBoard::PlaceRegions(std::vector<Wish> wishes) {
  if (wishes.empty()) return;
  QxWorldMap_PlaceRegionsRequest request;
  // Both lists keep the order of the wishes, and the answer is matched to them by index. The
  // places are reserved before the answer, so nothing else picks them meanwhile.
  for (const Wish& wish : wishes) {
    request.regionIDs.push_back(wish.region->regionID);
    request.locations.push_back(wish.location);
    Occupy(*wish.region, wish.location, true);
  }
  // Has to be read before the wishes are moved into the lambda, which leaves the vector without
  // them.
  const auto count = static_cast<std::int32_t>(wishes.size());
  updatingCount_ += count;
  // Not bound to the board, because the regions need their places even if the board is destroyed.
  const auto placed = [board = engine::Ref(this), wishes = std::move(wishes), count](ResponseResult, auto* answer) {
    // Without an answer the loop is skipped, but the counter still goes down at the end, so that
    // OnStep can refresh again.
    if (!answer) Logger::Error("spawnRegionsUsingPool: placement timeout", Logger::LocalAndRemote);
    for (std::size_t i = 0; answer && i < wishes.size(); ++i) {
      // The lists in the answer can be shorter than the request. A missing entry counts as
      // refused.
      const bool accepted = i < answer->placed.size() && i < answer->locations.size() && answer->placed[i] == 1;
      const Wish& wish = wishes[i];
      if (!accepted && wish.region->requestedZone != 0)
        Logger::Warning(
            "failed to place region", Logger::LocalAndRemote,
            {{"region", wish.region->regionID.ToString()}, {"zone", std::to_string(wish.region->requestedZone)}});
      // Happens even without a board. A location that the region received in the meantime is not
      // overwritten.
      if (accepted && wish.region->WorldMapLocation() == -1) wish.region->SetWorldMapLocation(answer->locations[i]);
      if (!board) continue;
      // Releases the reservation if the server refused it or chose another place. If 4 was wished
      // and 6 comes back, 4 becomes free here and OnPlaced marks 6.
      if (!accepted || answer->locations[i] != wish.location) board->Occupy(*wish.region, wish.location, false);
      if (accepted) board->OnPlaced(wish, answer->locations[i]);
    }
    if (board) board->updatingCount_ -= count;
  };
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None}, placed);
}

void WorldMapBoard::OnPlaced(const Wish& wish, std::int32_t location) {
  Occupy(*wish.region, location, true);
  const Pool& pool = PoolOf(*wish.region);
  // The number comes from the server and may lie outside the opened places. Occupy checks this for
  // itself, but the access below needs its own check.
  if (location < 0 || static_cast<std::size_t>(location) >= pool.size()) return;
  // If the map is hidden, the next refresh creates the region.
  if (ActiveAndEnabled()) SpawnRegion(wish.region, *pool[static_cast<std::size_t>(location)].location);
}

// --- creating and removing regions ---

void WorldMapBoard::SpawnRegion(const Region& region, engine::SceneObject& location) {
  // The map may have changed during the request.
  if (ExploreControllerForID(region->regionID)) return;
  // Compares the objects and not just the IDs, so a region that was replaced during the request
  // ends here too.
  if (LocalPlayer().Get<WorldMap>().GetActiveRegionForID(region->regionID) != region) return;
  const std::string view = region->WorldViewPrefab();
  const bool isEpic = dynamic_cast<const EpicRegion*>(region.get()) != nullptr;
  const char* const controllerKey = isEpic ? "EpicRegionController" : "ExploreRegionController";
  if (view.empty() || !worldMapRiftViewContainer_ || !engine::Templates::Has(controllerKey)) return;
  if (!engine::Templates::Has(view))  // another version of the program may have this template
    return Logger::Error("The region has no view", Logger::LocalAndRemote, {{"view", view}});

  engine::SceneObject& object = engine::Templates::Build(controllerKey, worldMapRiftViewContainer_.Get());
  auto* controller = object.Get<SpawnedRegion>();
  // A template without the expected component would leave an object that nobody manages, so it is
  // removed again.
  if (!controller) return object.Destroy();
  // Turns the position of the place into an offset from the given container. A place at x 500 in a
  // container at x 200 gives 300. The rift and its billboard can have different containers, hence
  // the parameter.
  const auto place = [&](const engine::SceneObject& container) {
    return WorldPlane::PositionOf(location) - WorldPlane::PositionOf(container);
  };
  object.SetPosition(place(*worldMapRiftViewContainer_));
  engine::SceneObject& picture = engine::Templates::Build(view, &object);
  // Multiplies the template's own scale instead of replacing it: 1.5 in the template and 0.8 from
  // the region give 1.2.
  picture.SetScale(picture.GetPlace().scale * region->GetWorldViewScale());
  picture.SetActive(true);
  // The region is set before the object becomes active and before the controller joins the list,
  // because lookups there read it without a null check.
  controller->SetRegion(region);
  object.SetActive(true);
  controller->SetRegionButtonObject(&picture);
  exploreRegions_.emplace_back(controller);

  // Epic rifts fall back to the ordinary billboard if theirs has no template. Without a common
  // layer for billboards, the panel becomes a child of the rift and sits at its origin.
  engine::SceneObject& panel = engine::Templates::Build(
      isEpic && engine::Templates::Has("EpicRegionBillboard") ? "EpicRegionBillboard" : "ExploreRegionBillboard",
      billboards_ ? billboards_.Get() : &object);
  panel.SetPosition(billboards_ ? place(*billboards_) : engine::Vec2());
  panel.SetActive(true);
  if (auto* billboard = panel.Get<RiftRegionBillboard>()) {
    // The reference becomes empty with the controller, so a tap on a billboard that outlives its
    // rift does nothing.
    billboard->Init({.region = region, .target = &object, .onClicked = [controller = engine::Ref(controller)] {
                       if (controller) controller->onButtonClicked();
                     }});
    controller->SetBillboard(*billboard);
  }
  SortBillboards();
  // Sent for each created object, so also when a known rift appears on a newly built board.
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "riftspawned"));
}

/// Places further down are in front.
void WorldMapBoard::SortBillboards() const {
  if (!billboards_) return;
  // A copy of the children, so moving them in the loop below does not disturb the iteration.
  std::vector<engine::SceneObject*> panels = billboards_->Children();
  // Sorts by falling y, and the last sibling is drawn in front. Panels at 300, 100 and -50 end
  // with -50 on top. Equal heights keep their order.
  std::ranges::stable_sort(panels, std::greater(), [](const auto* panel) { return panel->GetPlace().position.y; });
  for (engine::SceneObject* panel : panels) panel->SetAsLastSibling();
}

void WorldMapBoard::RemoveRegion(const QxGukey& regionID, std::int32_t riftLocation) {
  SpawnedRegion* controller = ExploreControllerForID(regionID);
  if (!controller) return;
  // Must run before the object is destroyed, because the pool is found through the controller's
  // region.
  Occupy(*controller->Region(), riftLocation, false);
  controller->Object().Destroy();
  // The destroyed controller's reference now tests as false, so this sweep removes it along with
  // any other empty ones.
  std::erase_if(exploreRegions_, [](const auto& one) { return !one; });
}

}  // namespace corvane

/*
 * Holds the player's regions by type and keeps them in step with the server. Start takes the map
 * from the login, and later maps pass through UpdateWorldMap, which also starts tasks and informs
 * listeners. Lists are updated region by region, while the mine and the arena, of which there is
 * at most one each, go through Replace. Searches across types use ActiveRegions, whose order
 * decides which match is found first. The conditions at the end read the same story regions
 * through the local player.
 */
#include "features/worldmap/regions/WorldMap.h"

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"

namespace corvane {
namespace {

constexpr auto inactive = QxWorldMap_ServerRegionState::RiftRegionStateInactive;

/// Updates the list from the records in their order. Existing regions stay the same objects. Invalid records are
/// skipped.
template <class Region, class Record, class Key>
void Update(std::vector<std::shared_ptr<Region>>& regions, const std::vector<Record>& records, Key Record::*recordKey,
            Key BaseRiftRegion::*key) {
  // A new list is built, so regions without a record drop out and the order follows the records. A
  // region whose update throws is missing from it as well.
  std::vector<std::shared_ptr<Region>> updated;
  for (const Record& record : records)
    Logger::Guard([&] {
      // The search covers the old list only. Two records with the same new key therefore create
      // two regions, while two with a known key list the same object twice.
      const auto there =
          std::ranges::find_if(regions, [&](const auto& its) { return its.get()->*key == record.*recordKey; });
      // This leaves only the lambda; the loop goes on with the next record.
      if (there == regions.end()) return updated.push_back(BaseRiftRegion::Make<Region>(record));
      (*there)->UpdateRegion(record);
      updated.push_back(*there);
    });
  regions = std::move(updated);
}

template <class Region>
std::shared_ptr<Region> FindKey(const std::vector<std::shared_ptr<Region>>& regions, std::string_view key) {
  const auto region = std::ranges::find_if(regions, [&](const auto& its) { return its->regionKey == key; });
  return region == regions.end() ? nullptr : *region;
}

template <class Region>
bool RemoveFrom(std::vector<std::shared_ptr<Region>>& regions, const QxGukey& id) {
  // The result tells RemoveRegion whether it can stop searching the other lists.
  return std::erase_if(regions, [&](const auto& region) { return region->regionID == id; }) > 0;
}

}  // namespace

// Answers questions about the story for holders of the shared service, who may keep it longer than
// the map lives. The map is not owned; its destructor sets the pointer to null, and from then on
// every node counts as locked.
struct WorldMap::Progress final : StoryProgress {
  explicit Progress(const WorldMap& map) : map(&map) {}
  bool HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const override {
    return map && map->HasStoryNodeUnlocked(regionKey, nodeIndex);
  }
  const WorldMap* map;
};

WorldMap::WorldMap(ClientAccountData& account) : account_(account) {}

WorldMap::~WorldMap() {
  // There is no progress object if Start was not called.
  if (progress_) progress_->map = nullptr;
}

// --- life cycle ---

void WorldMap::Start(const LoginAccountData& login) {
  // The regions are filled before the service is registered, so its first answers already rest on
  // the login's map.
  Take(login.worldMap.map);
  progress_ = std::make_shared<Progress>(*this);
  Services::Set<StoryProgress>(progress_);
}

// The first login relies on the map taken by Start. Later ones find hasLoggedIn_ set and also
// request a new map.
void WorldMap::LocalPlayerDidLogin() {
  ListenForRegions();
  ListenForProgress();
  ListenForMine();
  // The subscription is kept in focus_, which LocalPlayerDidLogout clears.
  focus_ = engine::Driver::Current().OnFocus([this](bool focused) {
    if (focused) RefreshWorldmapSilently();
  });
  StartRaids();
  // Messages may be missing after a lost connection.
  if (std::exchange(hasLoggedIn_, true)) RefreshWorldmapSilently();
}

// The regions stay in place, and a later login updates them.
void WorldMap::LocalPlayerDidLogout() { focus_ = nullptr; }

void WorldMap::Take(const QxWorldMap_WorldMap& record) {
  const auto byID = [&](auto& regions, const auto& records) {
    using Record = typename std::decay_t<decltype(records)>::value_type;
    // A pointer to an inherited member has the type of the class that declares it. The cast turns
    // it into a member of Record, so that Update can deduce a single record type from both
    // arguments.
    Update(regions, records, static_cast<QxGukey Record::*>(&Record::regionID), &BaseRiftRegion::regionID);
  };
  byID(exploreRegions_, record.regions);
  byID(epicRegions_, record.epicRegions);
  byID(heroEventRegions_, record.heroEventRegions);
  byID(dailyRegions_, record.dailyRegions);
  byID(coopRegions_, record.coopRegions);
  byID(guildTempleRegions_, record.guildTempleRegions);
  TakeStory(record.storyRegions);
  // Progress is replaced, not merged: a temple missing from the record has no entry afterwards,
  // and its current node is 0 again.
  templeProgress_.clear();
  for (const QxWorldMap_TempleProgress& progress : record.templeProgress)
    templeProgress_[progress.templeRegionKey] = progress;
  Replace(mineRegion_, record.mineRegion);
  Replace(arenaRegion_, record.arenaRegion);
}

void WorldMap::TakeStory(const std::vector<QxWorldMap_ServerStoryRegion>& records) {
  // Story regions are matched by regionKey, unlike the other lists, which use regionID.
  Update(storyRegions_, records,
         static_cast<std::string QxWorldMap_ServerStoryRegion::*>(&QxWorldMap_ServerStoryRegion::regionKey),
         &BaseRiftRegion::regionKey);
}

void WorldMap::UpdateWorldMap(const QxWorldMap_WorldMap& record) {
  // The map is taken first, so listeners of the messages below see the new regions.
  // RemoveRegionMessage goes out earlier, from within this call.
  Take(record);
  StartRaids();
  TellStory();
  EventManager::Fire(WorldMapUpdatedMessage());
}

// Changes only the story: no tasks are started and no WorldMapUpdatedMessage is sent.
void WorldMap::DebugUpdateStoryRegions(const std::vector<QxWorldMap_ServerStoryRegion>& records) {
  TakeStory(records);
  TellStory();
}

void WorldMap::TellStory() const {
  const Regions<StoryRegion> regions = storyRegions_;  // copied, because listeners may change the list
  for (const auto& region : regions) EventManager::Fire(UpdateStoryProgressMessage(region));
}

void WorldMap::RefreshWorldmapSilently() {
  // The exchange sets the flag and returns its old value. While a request is under way, further
  // calls are dropped, not queued.
  if (std::exchange(silentlyRefreshing_, true)) return;
  CommsManager::Instance().Request(QxWorldMap_LoginDataRequest(), {.shield = TapShieldType::None},
                                   Bound(this, [this](ResponseResult, const QxWorldMap_LoginDataResponse* response) {
                                     // The flag is reset for every reply, including failures,
                                     // because otherwise no later refresh could start.
                                     silentlyRefreshing_ = false;
                                     // Refused requests contain an empty map.
                                     if (response && response->success) UpdateWorldMap(response->loginData.map);
                                   }));
}

void WorldMap::StartRaids() const {
  // This runs after each update, so regions that stay on the map get StartTasks repeatedly.
  for (const auto& region : ActiveRegions()) region->StartTasks();
}

template <class Region>
std::shared_ptr<Region> WorldMap::Replace(std::shared_ptr<Region>& region, const typename Region::Record& record) {
  // A null record clears the region without a RemoveRegionMessage.
  if (record.isNull) return region = nullptr;
  // A different ID means that another region takes the place. The old one is announced as removed
  // before the new one is made, instead of being updated into it.
  if (region && region->regionID != record.regionID) {
    std::int32_t location = -1;
    if constexpr (std::is_same_v<Region, MineRegion>) location = region->WorldMapLocation();
    // The message is filled while the region still exists. The region is cleared before the
    // message is sent, so listeners no longer find it on the map. Only the mine gives a location;
    // the arena sends -1.
    const auto removed = std::make_shared<RemoveRegionMessage>(region->regionID, location);
    region = nullptr;
    Queue(removed);
    EventManager::Fire(*removed);
  }
  // If the record is invalid, a new region stays null, while an existing object is kept.
  Logger::Guard([&] {
    if (region)
      region->UpdateRegion(record);
    else
      region = BaseRiftRegion::Make<Region>(record);
  });
  return region;
}

// The template is defined in this source file, so these instantiations are what other source files
// link to.
template std::shared_ptr<MineRegion> WorldMap::Replace(std::shared_ptr<MineRegion>&, const MineRegion::Record&);
template std::shared_ptr<ArenaRegion> WorldMap::Replace(std::shared_ptr<ArenaRegion>&, const ArenaRegion::Record&);

bool WorldMap::RemoveRegion(const QxGukey& id) {
  const auto removeOnly = [&](auto& region) {
    if (!region || region->regionID != id) return false;
    region = nullptr;
    return true;
  };
  // The search ends at the first list that contained the ID. Story regions are not searched and
  // can not be removed this way.
  return RemoveFrom(exploreRegions_, id) || RemoveFrom(epicRegions_, id) || RemoveFrom(dailyRegions_, id) ||
         RemoveFrom(guildTempleRegions_, id) || RemoveFrom(heroEventRegions_, id) || removeOnly(mineRegion_) ||
         removeOnly(arenaRegion_) || RemoveFrom(coopRegions_, id);
}

// --- all regions ---

WorldMap::Regions<BaseRiftRegion> WorldMap::ActiveRegions() const {
  // Only the mine and the arena are tested for being inactive; the other lists are added whole,
  // whatever their state. The result holds its own pointers, so the map's lists may change while a
  // caller loops over it.
  Regions<BaseRiftRegion> all;
  const auto add = [&](const auto& regions) { all.insert(all.end(), regions.begin(), regions.end()); };
  if (mineRegion_ && mineRegion_->regionState != inactive) all.push_back(mineRegion_);
  if (arenaRegion_ && arenaRegion_->regionState != inactive) all.push_back(arenaRegion_);
  add(coopRegions_);
  add(storyRegions_);
  add(dailyRegions_);
  add(guildTempleRegions_);
  add(heroEventRegions_);
  add(exploreRegions_);
  add(epicRegions_);
  return all;
}

template <class Suits>
std::shared_ptr<BaseRiftRegion> WorldMap::Find(Suits suits) const {
  for (const auto& region : ActiveRegions())
    if (suits(*region)) return region;
  return nullptr;
}

std::shared_ptr<BaseRiftRegion> WorldMap::GetActiveRegionForID(const QxGukey& id) const {
  return Find([&](const BaseRiftRegion& region) { return region.regionID == id; });
}

std::shared_ptr<BaseRiftRegion> WorldMap::GetRegionOccupiedForID(const QxGukey& itemID) const {
  // Unlike AddOccupiedItems, this search includes an active arena.
  return Find([&](const BaseRiftRegion& region) { return region.IsItemOccupied(itemID); });
}

bool WorldMap::IsItemOccupied(const QxGukey& id) const { return GetRegionOccupiedForID(id) != nullptr; }

void WorldMap::AddOccupiedItems(std::vector<QxGukey>& ids) const {
  // IDs are appended to what the caller's list already holds, and those of the arena are left out.
  for (const auto& region : ActiveRegions())
    if (region != arenaRegion_) region->GetOccupiedItemIDs(ids);
}

// --- regions by type ---

WorldMap::Regions<HeroEventRegion> WorldMap::GetHeroEventRegions() const {
  // This is a copy, so filtering leaves the map's own list complete. GetHeroVaultRegions returns
  // exactly the other part.
  auto regions = heroEventRegions_;
  std::erase_if(regions, [](const auto& region) { return region->isVaultEvent(); });
  return regions;
}

WorldMap::Regions<HeroEventRegion> WorldMap::GetHeroVaultRegions() const {
  auto regions = heroEventRegions_;
  std::erase_if(regions, [](const auto& region) { return !region->isVaultEvent(); });
  return regions;
}

std::shared_ptr<StoryRegion> WorldMap::GetStoryRegionForKey(std::string_view key) const {
  return FindKey(storyRegions_, key);
}

std::shared_ptr<CoopRegion> WorldMap::GetCoopRegionForKey(std::string_view key) const {
  return FindKey(coopRegions_, key);
}

std::shared_ptr<DailyRegion> WorldMap::GetTempleRegionForKey(std::string_view key) const {
  // The order matters if a key occurs in several lists: daily regions come before guild temples,
  // and these before hero events.
  if (auto region = FindKey(dailyRegions_, key)) return region;
  if (auto region = FindKey(guildTempleRegions_, key)) return region;
  return FindKey(heroEventRegions_, key);
}

// --- progress ---

std::int32_t WorldMap::GetTempleProgressCurrentNode(std::string_view templeKey) const {
  const auto progress = templeProgress_.find(templeKey);
  return progress == templeProgress_.end() ? 0 : progress->second.currentNodeIndex;
}

QxWorldMap_TempleProgress WorldMap::GetTempleProgress(std::string_view templeKey) const {
  const auto known = templeProgress_.find(templeKey);
  if (known != templeProgress_.end()) return known->second;
  QxWorldMap_TempleProgress progress;
  // Without an entry, a hero event takes both attempt indexes from its region. The remaining
  // members keep their defaults, as they all do for other unknown temples.
  if (const auto region = FindKey(heroEventRegions_, templeKey)) {
    progress.highestAttemptedIndex = region->highestNode;
    progress.recentAttemptedIndex = region->lastAttemptedNodeIndex;
  }
  return progress;
}

bool WorldMap::HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const {
  const auto region = GetStoryRegionForKey(regionKey);
  // Indexes start at 0 and run through all difficulties: a highestNodeIndex of 4 gives true for 4
  // and false for 5. A region that the player lacks gives false.
  return region && region->highestNodeIndex >= nodeIndex;
}

bool WorldMap::CheckUnlockForUnlockKeyDiff(std::string_view regionKey, std::string_view difficulty,
                                           std::int32_t node) const {
  // An empty key means that there is no requirement.
  if (regionKey.empty()) return true;
  const auto region = GetStoryRegionForKey(regionKey);
  // A node below 1 asks whether the whole difficulty is completed. From 1 on, it is enough that
  // this node is open: 5 needs the fifth node of the difficulty to be unlocked, not won.
  return region && (node < 1 ? region->HasCompleted(difficulty) : region->IsNodeUnlocked(difficulty, node));
}

// --- rifts ---

WorldMap::RiftCounts WorldMap::CountRifts() const {
  using enum QxWorldMap_ServerRegionState;
  RiftCounts counts;
  for (const auto& region : ActiveRegions()) {
    // The cast also accepts classes derived from ExploreRegion, so epic regions and an active mine
    // are counted too.
    const auto* rift = dynamic_cast<const ExploreRegion*>(region.get());
    if (!rift) continue;
    counts.unexplored += rift->CanBeExplored();
    // Each comparison adds 0 or 1. A rift whose task is complete no longer counts as exploring,
    // but counts as ready only when its state is Explored.
    counts.exploring += rift->IsExploring() && !rift->explorationTask()->IsComplete();
    counts.ready += rift->regionState == RiftRegionStateExplored;
    counts.active +=
        rift->regionState == RiftRegionStateExploredRewardsClaimed || rift->regionState == RiftRegionRaiding;
  }
  return counts;
}

std::int32_t WorldMap::GetCountForRegionKey(std::string_view key) const {
  const auto isIt = [&](const auto& region) { return region->regionKey == key; };
  // Regions count whatever their state is, including those already explored.
  return static_cast<std::int32_t>(std::ranges::count_if(exploreRegions_, isIt) +
                                   std::ranges::count_if(epicRegions_, isIt));
}

std::int32_t WorldMap::GetOpenSlots() const {
  Row furthest;
  for (const Row zone : GameData::Current().zoneData) {
    // The rows must be sorted by rising level, because the first zone out of reach ends the
    // search. The first zone counts even below its level. With zones from levels 1, 10 and 20 for
    // 3, 5 and 7 regions, level 12 gives 5.
    if (furthest && account_.AccountLevel() < zone.GetOr("accountLevelUnlocked", 0)) break;
    furthest = zone;
  }
  // Epic regions take no slot. The result is negative if there are more regions than the zone
  // allows.
  return (furthest ? furthest.GetOr("regionCount", 0) : 0) - static_cast<std::int32_t>(exploreRegions_.size());
}

DateTime WorldMap::GetNextRefreshTime() const {
  const std::int32_t resetHour = GameData::Current().gameDefs.GetOr("daily_reset_hour", 0);
  const DateTime now = ClientTime::CurrentTime();
  // A day begins at the reset hour. With a reset at 8, 06:00 on the 5th still belongs to the 4th.
  const DateTime day = now.Hour() < resetHour ? now.Date() - TimeSpan::FromDays(1) : now.Date();
  // The next reset is the latest possible answer, here 4th + 32 hours, which is 08:00 on the 5th.
  DateTime best = day + TimeSpan::FromHours(resetHour + 24);
  for (const Row row : GameData::Current().mapDumpData) {
    const std::int32_t hour = row.GetOr("hour", 0);
    // Hours before the reset fall on the next calendar date. An hour of 7 becomes 31, so 07:00 on
    // the 5th, and wins over the reset. An hour of 20 gives the evening of the 4th, which has
    // passed and is skipped.
    const DateTime time = day + TimeSpan::FromHours(hour < resetHour ? hour + 24 : hour);
    if (time > now) best = std::min(best, time);
  }
  return best;
}

// --- conditions ---

namespace {

/// Finds the node of a condition such as "story_2 story_diff01 5", the fifth node of this difficulty. Returns null if
/// the player does not have the region yet. Unknown nodes also give null and are reported.
StoryRegion::Node FindNode(const ConditionsChecker::Arguments& args) {
  const auto number = args.GetInt(2);
  if (!number) return nullptr;
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(args.words[0]);
  if (!region) {
    // A region that exists in the game data is merely not reached yet, which is no error.
    if (!GameData::Current().storyRegionData.Has(args.words[0]))
      Logger::Error("Validating condition, story region doesn't exist", Logger::LocalAndRemote,
                    {{"story region", args[0]}});
    return nullptr;
  }
  auto node = region->NodeForDifficultyAndLevel(args.words[1], *number);
  if (!node)
    Logger::Error("Validating condition, story node doesn't exist", Logger::LocalAndRemote,
                  {{"story region", args[0]}, {"story difficulty", args[1]}, {"node", args[2]}});
  return node;
}

bool IsUnlocked(const ConditionsChecker::Arguments& args) {
  const auto node = FindNode(args);
  return node && node->unlocked;
}

// The second condition is the exact opposite of the first. It therefore also holds when FindNode
// returns null, for example while the player does not have the region.
constexpr ConditionsChecker::Condition ofTheStory[] = {
    {"node_unlocked", "ValidateNodeUnlocked", 3, IsUnlocked},
    {"node_locked", "ValidateNodeLocked", 3,
     [](const ConditionsChecker::Arguments& args) { return !IsUnlocked(args); }}};

}  // namespace

// The array has static storage, so the returned span stays valid.
std::span<const ConditionsChecker::Condition> WorldMap::Conditions() { return ofTheStory; }

}  // namespace corvane

#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "ui/StoryProgress.h"  // UpdateStoryProgressMessage
#include "ui/screens/PopUpManager.h"

namespace corvane {

class ArenaRegion;
class BaseRiftRegion;
class CoopRegion;
class DailyRegion;
class EpicRegion;
class HeroEventRegion;
class MineRegion;
class StoryRegion;

/// Base of events about a region.
template <class Region>
struct RegionEvent : EventManagerEvent {
  explicit RegionEvent(std::shared_ptr<Region> region) : region(std::move(region)) {}
  std::shared_ptr<Region> region;
};

// --- events of the world map ---
/// Fired after the whole map was updated.
struct WorldMapUpdatedMessage : EventManagerEvent {};
struct UpdateTempleProgressMessage : EventManagerEvent {
  explicit UpdateTempleProgressMessage(std::string templeKey) : templeKey(std::move(templeKey)) {}
  std::string templeKey;
};
struct UpdateHeroRegionProgressMessage : EventManagerEvent {
  UpdateHeroRegionProgressMessage(std::string heroRegionKey, std::int32_t curNodeIndex)
      : heroRegionKey(std::move(heroRegionKey)), curNodeIndex(curNodeIndex) {}
  std::string heroRegionKey;
  std::int32_t curNodeIndex;
};
struct UpdateCoopDungeonRegionProgressMessage : EventManagerEvent {
  explicit UpdateCoopDungeonRegionProgressMessage(std::string regionKey) : regionKey(std::move(regionKey)) {}
  std::string regionKey;
};
/// Fired when the player has led the first victory on a co-op floor, which is announced to the guild.
struct CoopFloorWonMessage : EventManagerEvent {
  CoopFloorWonMessage(std::int32_t floorsDefeated, const QxGukey& partner)
      : floorsDefeated(floorsDefeated), partner(partner) {}
  std::int32_t floorsDefeated;
  QxGukey partner;  ///< zero if there was no partner
};
/// Also fired for guild temples.
struct AddTempleRegionMessage : RegionEvent<DailyRegion> {
  using RegionEvent::RegionEvent;
};
struct AddCoopRegionMessage : RegionEvent<CoopRegion> {
  using RegionEvent::RegionEvent;
};
struct AddHeroEventRegionMessage : RegionEvent<HeroEventRegion> {
  using RegionEvent::RegionEvent;
};
/// Fired when the exploration of a rift has ended.
struct ExploredRegionMessage : EventManagerEvent {
  explicit ExploredRegionMessage(const QxGukey& regionID) : regionID(regionID) {}
  QxGukey regionID;
};

// --- fired and also stored as notifications until the map is visible, like UpdateStoryProgressMessage ---
struct CompletedNodeMessage : EventManagerEvent {
  explicit CompletedNodeMessage(std::string nodeKey) : nodeKey(std::move(nodeKey)) {}
  std::string nodeKey;
};
struct RemoveRegionMessage : EventManagerEvent {
  RemoveRegionMessage(const QxGukey& regionID, std::int32_t riftLocation)
      : regionID(regionID), riftLocation(riftLocation) {}
  QxGukey regionID;
  std::int32_t riftLocation;  ///< place on the board, or -1
};

// --- only stored as notifications; the map fires some of them when it shows them ---
/// For regions without their own event below.
struct AddRegionMessage : RegionEvent<BaseRiftRegion> {
  using RegionEvent::RegionEvent;
};
struct AddEpicRegionMessage : RegionEvent<EpicRegion> {
  using RegionEvent::RegionEvent;
};
struct AddMineRegionMessage : RegionEvent<MineRegion> {
  using RegionEvent::RegionEvent;
};
struct AddArenaRegionMessage : RegionEvent<ArenaRegion> {
  using RegionEvent::RegionEvent;
};
struct MineWonMessage : EventManagerEvent {
  explicit MineWonMessage(const QxGukey& nodeID) : nodeID(nodeID) {}
  QxGukey nodeID;
};
struct MineLostMessage : EventManagerEvent {
  MineLostMessage(const QxGukey& nodeID, bool hasRewards) : nodeID(nodeID), hasRewards(hasRewards) {}
  QxGukey nodeID;
  bool hasRewards;  ///< true if rewards are waiting
};
struct ExpiredMineRegionMessage : EventManagerEvent {
  explicit ExpiredMineRegionMessage(bool hasRewards) : hasRewards(hasRewards) {}
  bool hasRewards;
};
/// Starts a node when the map is visible, either again or as the next one.
struct PlayMissionEvent : EventManagerEvent {
  PlayMissionEvent(const QxGukey& regionID, std::string nodeKey) : regionID(regionID), nodeKey(std::move(nodeKey)) {}
  QxGukey regionID;
  std::string nodeKey;
  PopUpManager::Hold quiet = PopUpManager::Forbid();
};

}  // namespace corvane

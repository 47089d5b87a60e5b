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

/// Base of what happens to a region.
template <class Region>
struct RegionEvent : EventManagerEvent {
  explicit RegionEvent(std::shared_ptr<Region> region) : region(std::move(region)) {}
  std::shared_ptr<Region> region;
};

// --- fired by the map ---
/// It was taken over anew as a whole.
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
/// The player led a team through a floor that it had never won before: news for the guild.
struct CoopFloorWonMessage : EventManagerEvent {
  CoopFloorWonMessage(std::int32_t floorsDefeated, const QxGukey& partner)
      : floorsDefeated(floorsDefeated), partner(partner) {}
  std::int32_t floorsDefeated;
  QxGukey partner;  ///< zero: alone
};
/// Also for guild temples.
struct AddTempleRegionMessage : RegionEvent<DailyRegion> {
  using RegionEvent::RegionEvent;
};
struct AddCoopRegionMessage : RegionEvent<CoopRegion> {
  using RegionEvent::RegionEvent;
};
struct AddHeroEventRegionMessage : RegionEvent<HeroEventRegion> {
  using RegionEvent::RegionEvent;
};
/// A rift is explored; its rewards wait.
struct ExploredRegionMessage : EventManagerEvent {
  explicit ExploredRegionMessage(const QxGukey& regionID) : regionID(regionID) {}
  QxGukey regionID;
};

// --- fired, and kept as notifications of the client until the map shows; UpdateStoryProgressMessage is one, too ---
struct CompletedNodeMessage : EventManagerEvent {
  explicit CompletedNodeMessage(std::string nodeKey) : nodeKey(std::move(nodeKey)) {}
  std::string nodeKey;
};
struct RemoveRegionMessage : EventManagerEvent {
  RemoveRegionMessage(const QxGukey& regionID, std::int32_t riftLocation)
      : regionID(regionID), riftLocation(riftLocation) {}
  QxGukey regionID;
  std::int32_t riftLocation;  ///< its place on the board; -1: none
};

// --- only kept as notifications; the map fires some of them when it shows them ---
/// Of any kind that has no event of its own below.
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
  bool hasRewards;  ///< something is left to collect
};
struct ExpiredMineRegionMessage : EventManagerEvent {
  explicit ExpiredMineRegionMessage(bool hasRewards) : hasRewards(hasRewards) {}
  bool hasRewards;
};
/// A node is to be played, again or as the next one, once the map shows.
struct PlayMissionEvent : EventManagerEvent {
  PlayMissionEvent(const QxGukey& regionID, std::string nodeKey) : regionID(regionID), nodeKey(std::move(nodeKey)) {}
  QxGukey regionID;
  std::string nodeKey;
  PopUpManager::Hold quiet = PopUpManager::Forbid();
};

}  // namespace corvane

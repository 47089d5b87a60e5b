#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Binding.h"
#include "features/worldmap/board/events.h"
#include "foundation/QxGukey.h"

namespace corvane {

class ExploreRegion;
class KeptBoard;
class RiftUnlockController;
class SpawnedRegion;
class StoryRegionController;
class WorldMap;

/// A group of places for rifts that opens at an account level. The places are children of "locations".
class RiftZone : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<engine::SceneObject> zoneContainer, cover;
  std::int32_t zoneID = 1;  ///< number of its row, starting at 1
};

/// The islands of the world map and everything on them. Story and features have fixed places. Rifts get a free place,
/// which the server stores.
class WorldMapBoard : public engine::Component {
 public:
  /// The board of the process, which outlives the map's screen.
  static KeptBoard& Kept();
  /// True if the reward of the quest in this setting was claimed, or if the setting is empty.
  static bool GateIsOpen(std::string_view tunable);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  // --- rifts in order of their arrival; null if missing ---
  SpawnedRegion* ExploreControllerForID(const QxGukey& regionID) const;
  std::vector<SpawnedRegion*> ControllersForRegionKey(std::string_view regionKey, bool allowSubstring) const;
  void RefreshBoard();
  std::int32_t CountFreeLocations() const;  ///< for additional rifts

  // --- fixed places; each can be missing ---
  StoryRegionController* GetStoryRegionController(std::string_view storyKey) const;
  using Place = engine::Ref<RiftUnlockController>;
  Place mineRegionController, elementalTemplesController, equipmentDungeonController, lostDungeonController;
  Place heroEventRegionsCtrl, heroVaultRegionsCtrl, potaController, guildWarController, coopController;
  Place corvaneRaidRegionController, arenaController;

 private:
  struct RiftLocation {
    std::int32_t zone;
    engine::Ref<engine::SceneObject> location;
    bool isOccupied = false;
  };
  using Pool = std::vector<RiftLocation>;
  using Region = std::shared_ptr<ExploreRegion>;
  static constexpr std::int32_t EPIC_RIFT_ZONE_ID = -1;

  static void OnTorvelClicked();
  void OpenZones();
  Pool& PoolOf(const ExploreRegion& region);
  void Occupy(const ExploreRegion& region, std::int32_t location, bool isOccupied);
  void SpawnRiftRegions();
  template <class Regions>
  void SpawnRegionsUsingPool(const Regions& regions, Pool& pool);
  bool SpawnRiftAtZone(const Region& region);
  struct Wish {
    Region region;
    std::int32_t location;
  };
  /// Asks the server to store the places of regions.
  void PlaceRegions(std::vector<Wish> wishes);
  void OnPlaced(const Wish& wish, std::int32_t location);
  void SpawnRegion(const Region& region, engine::SceneObject& location);
  void RemoveRegion(const QxGukey& regionID, std::int32_t riftLocation);
  void SortBillboards() const;

  std::vector<engine::Ref<RiftZone>> zones_;
  engine::Ref<engine::SceneObject> epicRiftsZone_, storyRegionsParentContainer_, worldMapRiftViewContainer_;
  engine::Ref<engine::SceneObject> billboards_;
  Pool riftLocations_, epicRiftLocations_;
  std::vector<engine::Ref<SpawnedRegion>> exploreRegions_;
  bool needsRefresh_ = false;
  std::int32_t updatingCount_ = 0;  // number of running requests for places
};

}  // namespace corvane

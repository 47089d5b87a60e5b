#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "account/ConditionsChecker.h"
#include "account/FeatureManager.h"
#include "engine/Driver.h"
#include "foundation/Table.h"
#include "protocol/worldmap.h"

namespace corvane {

class ArenaRegion;
class BaseRiftRegion;
class CoopRegion;
class DailyRegion;
class EpicRegion;
class EventManagerEvent;
class ExploreRegion;
class HeroEventRegion;
class MineRegion;
class QxWorldMap_ServerMineNode;
class StoryRegion;

/// The player's regions: `LocalPlayer().Get<WorldMap>()`. A region stays the same object as long as the server sends
/// it, and can be kept. `regions/events.h` contains the events for changes.
class WorldMap final : public FeatureManager {
 public:
  template <class Region>
  using Regions = std::vector<std::shared_ptr<Region>>;

  explicit WorldMap(ClientAccountData& account);
  ~WorldMap() override;
  void Start(const LoginAccountData& login) override;
  void LocalPlayerDidLogin() override;
  void LocalPlayerDidLogout() override;

  void UpdateWorldMap(const QxWorldMap_WorldMap& record);
  /// Replaces the regions of the story.
  void DebugUpdateStoryRegions(const std::vector<QxWorldMap_ServerStoryRegion>& records);
  /// Updates the map in the background.
  void RefreshWorldmapSilently();

  // --- all regions in a fixed order, without a closed mine or arena ---
  Regions<BaseRiftRegion> ActiveRegions() const;
  /// Returns null if the region does not exist.
  std::shared_ptr<BaseRiftRegion> GetActiveRegionForID(const QxGukey& id) const;
  template <class Region>
  std::shared_ptr<Region> GetActiveRegionForID(const QxGukey& id) const {
    return std::dynamic_pointer_cast<Region>(GetActiveRegionForID(id));
  }
  std::shared_ptr<BaseRiftRegion> GetRegionOccupiedForID(const QxGukey& itemID) const;

  // --- regions by type ---
  const Regions<StoryRegion>& ActiveStoryRegions() const { return storyRegions_; }
  const Regions<ExploreRegion>& GetExploreRegions() const { return exploreRegions_; }
  const Regions<EpicRegion>& GetEpicRegions() const { return epicRegions_; }
  const Regions<DailyRegion>& GetDailyRegions() const { return dailyRegions_; }
  const Regions<DailyRegion>& GetGuildTempleRegions() const { return guildTempleRegions_; }
  const Regions<CoopRegion>& GetCoopRegions() const { return coopRegions_; }
  Regions<HeroEventRegion> GetHeroEventRegions() const;  ///< without vaults
  Regions<HeroEventRegion> GetHeroVaultRegions() const;
  const std::shared_ptr<MineRegion>& GetMineRegion() const { return mineRegion_; }
  const std::shared_ptr<ArenaRegion>& GetArenaRegion() const { return arenaRegion_; }
  std::shared_ptr<StoryRegion> GetStoryRegionForKey(std::string_view key) const;
  std::shared_ptr<CoopRegion> GetCoopRegionForKey(std::string_view key) const;
  /// Also finds dungeons, guild temples and hero events.
  std::shared_ptr<DailyRegion> GetTempleRegionForKey(std::string_view key) const;

  // --- progress ---
  std::int32_t GetTempleProgressCurrentNode(std::string_view templeKey) const;
  QxWorldMap_TempleProgress GetTempleProgress(std::string_view templeKey) const;
  bool HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const;
  /// True if there is no region in the condition. Without a node, the whole difficulty must be completed.
  bool CheckUnlockForUnlockKeyDiff(std::string_view regionKey, std::string_view difficulty, std::int32_t node) const;

  // --- rifts ---
  /// The number of rifts by state of their exploration, including mines and epic rifts.
  struct RiftCounts {
    std::int32_t unexplored = 0, exploring = 0, ready = 0, active = 0;
  };
  RiftCounts CountRifts() const;
  std::int32_t GetCountForRegionKey(std::string_view key) const;
  std::int32_t GetOpenSlots() const;    ///< for additional rifts; can be negative
  DateTime GetNextRefreshTime() const;  ///< when new rifts appear

  // --- busy items ---
  BusyContext OccupiesItemsIn() const override { return BusyContext::RiftExploreMission; }
  bool IsItemOccupied(const QxGukey& id) const override;
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

  /// Conditions in table cells that refer to the story.
  static std::span<const ConditionsChecker::Condition> Conditions();

 private:
  struct Progress;
  void Take(const QxWorldMap_WorldMap& record);
  void TakeStory(const std::vector<QxWorldMap_ServerStoryRegion>& records);
  void TellStory() const;
  /// Calls `suits` for each region until it returns true.
  template <class Suits>
  std::shared_ptr<BaseRiftRegion> Find(Suits suits) const;
  bool RemoveRegion(const QxGukey& id);
  /// Updates the only mine or arena, or removes it if the record is empty. Returns null if there is none afterwards.
  template <class Region>
  std::shared_ptr<Region> Replace(std::shared_ptr<Region>& region, const typename Region::Record& record);
  void StartRaids() const;

  // Handling of server messages, in WorldMapMessages.cpp.
  template <class Message, class Listener>
  void On(Listener listener);
  void ListenForRegions();
  void ListenForProgress();
  void ListenForMine();
  /// Returns null if the region exists, and reports it.
  template <class Region, class Record>
  std::shared_ptr<Region> Add(Regions<Region>& regions, const Record& record, const char* kind);
  void UpdateMine(const QxWorldMap_ServerMineNode& record, std::shared_ptr<const EventManagerEvent> notif);
  /// Stores the notification until the map can show it.
  void Queue(std::shared_ptr<const EventManagerEvent> notif) const;
  /// Fires the event at once. The map shows the notification after all others.
  void FireAndQueue(std::shared_ptr<const EventManagerEvent> notif) const;

  ClientAccountData& account_;
  Regions<ExploreRegion> exploreRegions_;
  Regions<EpicRegion> epicRegions_;
  Regions<HeroEventRegion> heroEventRegions_;  // including vaults
  Regions<DailyRegion> dailyRegions_, guildTempleRegions_;
  Regions<CoopRegion> coopRegions_;
  Regions<StoryRegion> storyRegions_;
  std::shared_ptr<MineRegion> mineRegion_;
  std::shared_ptr<ArenaRegion> arenaRegion_;
  std::map<std::string, QxWorldMap_TempleProgress, std::less<>> templeProgress_;

  std::shared_ptr<Progress> progress_;
  engine::StepHold focus_;
  bool hasLoggedIn_ = false;
  bool silentlyRefreshing_ = false;
};

}  // namespace corvane

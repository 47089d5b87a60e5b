#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "account/HeroRequirements.h"
#include "foundation/Listeners.h"
#include "foundation/QxGukey.h"
#include "foundation/Table.h"
#include "protocol/region.h"

namespace corvane {

class QxRaidTask;

/// Base of all regions. The world map updates the same object as long as the server sends it, so screens can keep it.
/// Updates can replace its nodes and tasks.
class BaseRiftRegion : public std::enable_shared_from_this<BaseRiftRegion> {
 public:
  /// Creates a region from its record, which updates also use.
  template <class Region>
  static std::shared_ptr<Region> Make(const typename Region::Record& record) {
    auto region = std::make_shared<Region>();
    region->UpdateRegion(record);
    return region;
  }
  virtual ~BaseRiftRegion();

  std::string regionKey;  ///< its row in the tables of its type
  QxGukey regionID;
  std::int32_t regionLevel = 0;
  QxWorldMap_ServerRegionState regionState{};
  /// Called after its raid or exploration has changed.
  Listeners<BaseRiftRegion> regionUpdatedDelegate;

  // --- tables ---
  /// Reports unknown keys and returns an empty row.
  virtual Row RegionTypeData() const;
  std::string RegionTitle() const;
  HeroRequirements GetHeroRequirements() const;
  virtual std::int32_t GetNodeCount() const = 0;
  /// Returns the level of its battles.
  virtual std::int32_t NodeLevelForNodeKey(std::string_view /*nodeKey*/) const { return regionLevel; }
  virtual std::int32_t CurrencyCostForNodeKey(std::string_view /*nodeKey*/) const { return 0; }
  virtual bool ShowExtraButtons(std::string_view /*nodeKey*/) const { return true; }

  // --- heroes ---
  /// Suggests heroes for the next battle. Empty for new players, who choose themselves.
  std::vector<QxGukey> lastUsedTeam() const;
  void UpdateLastUsedTeam(std::vector<QxGukey> team) { lastUsedTeam_ = std::move(team); }
  /// Adds the heroes and airships that are busy in this region.
  virtual void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const;
  bool HasOccupiedItems() const;
  bool IsItemOccupied(const QxGukey& id) const;

  // --- raid ---
  const std::shared_ptr<QxRaidTask>& raidTask() const { return raidTask_; }
  /// Continues running tasks after the login.
  virtual void StartTasks() const;
  /// Called when the server has accepted a raid.
  void BeginRaid(const QxWorldMap_RaidTask& raidTask);
  /// Called when a raid was stopped. Its rewards may still be waiting.
  void StopRaid();
  void EndRaid();

 protected:
  BaseRiftRegion() = default;
  void UpdateRegion(const QxWorldMap_BaseServerRegion& record);
  virtual std::shared_ptr<QxRaidTask> MakeRaidTask(const QxWorldMap_RaidTask& record) const;
  /// Reads a cell. Empty rows give the fallback.
  template <class T>
  static T Cell(const Row& row, const Column& column, T fallback) {
    return row ? row.GetOr(column, std::move(fallback)) : fallback;
  }
  static std::string Cell(const Row& row, const Column& column) { return Cell(row, column, std::string()); }

 private:
  void UpdateRaidTask(const QxWorldMap_RaidTask& record);

  std::vector<QxGukey> lastUsedTeam_;
  std::shared_ptr<QxRaidTask> raidTask_;
};

}  // namespace corvane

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

/// A region of the player's map, whatever its kind. The world map updates it in place for as long as the server sends
/// it, so screens may hold it. What is within it, nodes and tasks, is replaced by updates.
class BaseRiftRegion : public std::enable_shared_from_this<BaseRiftRegion> {
 public:
  /// The way to make any kind: of its record, which updates take too.
  template <class Region>
  static std::shared_ptr<Region> Make(const typename Region::Record& record) {
    auto region = std::make_shared<Region>();
    region->UpdateRegion(record);
    return region;
  }
  virtual ~BaseRiftRegion();

  std::string regionKey;  ///< its row in the tables of its kind
  QxGukey regionID;
  std::int32_t regionLevel = 0;
  QxWorldMap_ServerRegionState regionState{};
  /// Its raid or its exploration has changed.
  Listeners<BaseRiftRegion> regionUpdatedDelegate;

  // --- its tables ---
  /// No row, which is reported, for an unknown key.
  virtual Row RegionTypeData() const;
  std::string RegionTitle() const;
  HeroRequirements GetHeroRequirements() const;
  virtual std::int32_t GetNodeCount() const = 0;
  /// At which its battles are fought.
  virtual std::int32_t NodeLevelForNodeKey(std::string_view /*nodeKey*/) const { return regionLevel; }
  virtual std::int32_t CurrencyCostForNodeKey(std::string_view /*nodeKey*/) const { return 0; }
  virtual bool ShowExtraButtons(std::string_view /*nodeKey*/) const { return true; }

  // --- heroes ---
  /// Who is offered for the next battle here. Players who are not that far choose by themselves.
  std::vector<QxGukey> lastUsedTeam() const;
  void UpdateLastUsedTeam(std::vector<QxGukey> team) { lastUsedTeam_ = std::move(team); }
  /// Heroes and airships that are busy here.
  virtual void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const;
  bool HasOccupiedItems() const;
  bool IsItemOccupied(const QxGukey& id) const;

  // --- its raid ---
  const std::shared_ptr<QxRaidTask>& raidTask() const { return raidTask_; }
  /// The player is logged in: what was begun goes on.
  virtual void StartTasks() const;
  /// The server has accepted one.
  void BeginRaid(const QxWorldMap_RaidTask& raidTask);
  /// It was stopped; its rewards may still wait.
  void StopRaid();
  void EndRaid();

 protected:
  BaseRiftRegion() = default;
  void UpdateRegion(const QxWorldMap_BaseServerRegion& record);
  virtual std::shared_ptr<QxRaidTask> MakeRaidTask(const QxWorldMap_RaidTask& record) const;
  /// A cell of a row that there may not be.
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

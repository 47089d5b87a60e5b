#pragma once

#include <optional>

#include "features/worldmap/regions/DailyRegion.h"

namespace corvane {

class QxCoopTask;

/// A dungeon that two members of a guild fight through, floor by floor.
class CoopRegion final : public DailyRegion {
 public:
  using Record = QxWorldMap_CoopRegion;
  void UpdateRegion(const Record& record);

  void RefreshFloorsAttemptedDefeated(std::int32_t attempted, std::int32_t defeated);
  std::int32_t GetFloorsAttempted() const { return floorsAttempted_; }
  std::int32_t GetHighestPlayableNodeIndex() const { return floorsDefeated_; }
  std::int32_t GetHighestDefeatedNodeIndex() const { return floorsDefeated_ - 1; }  ///< -1: none

  std::int32_t CurrencyCostForNodeKey(std::string_view nodeKey) const override;
  bool IsNodePlayable(std::string_view nodeKey) const override { return floorsDefeated_ >= GetIndexForKey(nodeKey); }

  // --- its battle or raid; null while there is none ---
  const std::shared_ptr<QxCoopTask>& coopTask() const { return coopTask_; }
  void UpdateCoopTask(const QxCoop_CoopTask& record);
  /// The server has accepted it.
  void BeginCoopRaid();
  void BeginCoopMission(const QxCoop_CoopTask& record);
  /// Its rewards are collected.
  void EndCoopMission();
  /// It could not be fought: the server gives back what it cost.
  void CancelPrecomputeRaid();
  void StartTasks() const override;
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;

  // --- which dungeon is open: rows of a table, whose ids are keys of regions ---
  struct CoopDungeonData {
    std::string id;
    std::vector<std::string> timespanKeys;
    Row row;
    std::string GetCurrentTimespanKey() const;     ///< empty: it is closed
    std::string GetNextActiveTimespanKey() const;  ///< empty: nobody knows
  };
  static std::optional<CoopDungeonData> TryGetCurrentCoopDungeonData();
  static std::optional<CoopDungeonData> TryGetNextCoopDungeonData();
  static bool IsActive() { return TryGetCurrentCoopDungeonData().has_value(); }
  /// Whether the player is far enough in the story. A dialog can say what is missing.
  static bool CheckForStoryUnlock(bool showDialog);

 private:
  void Enter(QxWorldMap_ServerRegionState state);

  std::shared_ptr<QxCoopTask> coopTask_;
  std::int32_t floorsAttempted_ = 0;
  std::int32_t floorsDefeated_ = 0;
};

}  // namespace corvane

#pragma once

#include <optional>

#include "features/worldmap/regions/DailyRegion.h"

namespace corvane {

class QxCoopTask;

/// A dungeon for two members of a guild.
class CoopRegion final : public DailyRegion {
 public:
  using Record = QxWorldMap_CoopRegion;
  void UpdateRegion(const Record& record);

  void RefreshFloorsAttemptedDefeated(std::int32_t attempted, std::int32_t defeated);
  std::int32_t GetFloorsAttempted() const { return floorsAttempted_; }
  std::int32_t GetHighestPlayableNodeIndex() const { return floorsDefeated_; }
  std::int32_t GetHighestDefeatedNodeIndex() const { return floorsDefeated_ - 1; }  ///< -1 if there is none

  std::int32_t CurrencyCostForNodeKey(std::string_view nodeKey) const override;
  bool IsNodePlayable(std::string_view nodeKey) const override { return floorsDefeated_ >= GetIndexForKey(nodeKey); }

  // --- battles and raids; null if there is none ---
  const std::shared_ptr<QxCoopTask>& coopTask() const { return coopTask_; }
  void UpdateCoopTask(const QxCoop_CoopTask& record);
  /// Called when the server has accepted a raid.
  void BeginCoopRaid();
  void BeginCoopMission(const QxCoop_CoopTask& record);
  /// Called after the rewards were collected.
  void EndCoopMission();
  /// Called if it could not be simulated. The server refunds the cost.
  void CancelPrecomputeRaid();
  void StartTasks() const override;
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;

  // --- current dungeon, from a table whose ids are region keys ---
  struct CoopDungeonData {
    std::string id;
    std::vector<std::string> timespanKeys;
    Row row;
    std::string GetCurrentTimespanKey() const;     ///< empty if it is closed
    std::string GetNextActiveTimespanKey() const;  ///< empty if unknown
  };
  static std::optional<CoopDungeonData> TryGetCurrentCoopDungeonData();
  static std::optional<CoopDungeonData> TryGetNextCoopDungeonData();
  static bool IsActive() { return TryGetCurrentCoopDungeonData().has_value(); }
  /// Checks the player's progress in the story. A dialog can show the condition.
  static bool CheckForStoryUnlock(bool showDialog);

 private:
  void Enter(QxWorldMap_ServerRegionState state);

  std::shared_ptr<QxCoopTask> coopTask_;
  std::int32_t floorsAttempted_ = 0;
  std::int32_t floorsDefeated_ = 0;
};

}  // namespace corvane

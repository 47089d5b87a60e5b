#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Routine.h"
#include "features/raids/QxTask.h"
#include "features/raids/events.h"
#include "protocol/coop.h"

namespace corvane {

class CoopRegion;
struct MissionParams;
struct SimulationOptions;

/// A battle or raid in a co-op dungeon. The server manages its state and sends changes to `UpdateTask`. The client
/// simulates the battles. Screens share ownership, since the region may release the task earlier.
class QxCoopTask final : public QxTask, public std::enable_shared_from_this<QxCoopTask> {
 public:
  explicit QxCoopTask(const QxCoop_CoopTask& record);
  ~QxCoopTask() override;
  void UpdateTask(const QxCoop_CoopTask& record);
  /// Simulates the battles that the current state requires, if that is not already happening. The task must already be
  /// owned by a shared pointer, and the player must be logged in.
  void Start();
  /// Shows progress until all battles are fought, then the result or the raid.
  void ShowLoadingDialog();
  /// Opens the dialog for the current state. Returns false if there is nothing to show.
  bool ShowHowItStands();

  const QxCoop_CoopTask& record() const { return record_; }
  QxCoop_CoopState GetCoopState() const { return record_.coopState; }
  const std::vector<QxCoop_RaidSummary>& GetRaidSegments() const { return record_.raidSegments; }
  /// Returns null if the region no longer exists.
  std::shared_ptr<CoopRegion> Region() const;
  bool IsComplete() const override;
  bool IsRaid() const;            ///< the raid can be viewed
  bool HasResult() const;         ///< a battle has an uncollected result
  float GetRaidProgress() const;  ///< 0 to 1, by time

  // --- results of battles ---
  /// `onCollected` is called when the player has collected its rewards.
  void ShowResultDialog(std::function<void()> onCollected = nullptr);
  void DownloadAndSaveReplayIfNecessary() const;
  void CompleteTask(const QxWorldMap_RaidItemSellInfoRecord& sellInfo);

  // --- raids: in CoopRaidCommands.cpp ---
  using StartAction = ViewRaidsEvent::StartAction;
  void OpenRaidDialog(StartAction startAction = StartAction::None);
  /// Collects the rewards. Does nothing if this is not a raid. `onDone` is not called if there is no answer.
  void CompleteRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos, std::function<void(bool success)> onDone);
  void StopRaid();
  /// Asks the player to confirm the price.
  void SpeedUpRaid(std::function<void(bool spedUp)> onDone = nullptr);
  std::int32_t GetSpeedupCost() const;  ///< in hard currency
  /// Returns the currencies from all runs before the first unfinished one.
  std::vector<QxCurrency_Pair> GetTotalCurrencyAwardedByRaid() const;
  QxGukey GetAllyID() const;
  std::vector<std::shared_ptr<Character>> GetAllyTeam() const;

 private:
  bool IsLeader() const;
  float GetPrecomputeProgress() const;
  void OnLoadingDone();

  // --- battles: in CoopComputing.cpp ---
  struct Computing;
  engine::Routine FightBattle();
  engine::Routine FightRaid();
  engine::RoutineOf<std::vector<QxCoop_RaidSummary>> FightRuns();
  engine::RoutineOf<QxMission_MissionResultInfo> Fight(std::string nodeKey, QxGukey ticket, bool isRecorded);
  void ShutDownBattles();
  bool IsReporting() const;  ///< the battles are fought and the results are being sent

  QxCoop_CoopTask record_;
  std::unique_ptr<Computing> computing_;
};

}  // namespace corvane

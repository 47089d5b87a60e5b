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

/// A battle or a raid in a dungeon for two. The server keeps its state, and every change of it comes by `UpdateTask`;
/// the client fights what there is to fight. Whoever shows the task keeps it, also when its region no longer does.
class QxCoopTask final : public QxTask, public std::enable_shared_from_this<QxCoopTask> {
 public:
  explicit QxCoopTask(const QxCoop_CoopTask& record);
  ~QxCoopTask() override;
  void UpdateTask(const QxCoop_CoopTask& record);
  /// Once somebody holds the task and the player is logged in: fights what its state asks for, unless it is at it.
  void Start();
  /// For who has just begun it: a dialog until everything is fought, and then the result, or the raid.
  void ShowLoadingDialog();
  /// Whatever dialog it has come to. False when it is over.
  bool ShowHowItStands();

  const QxCoop_CoopTask& record() const { return record_; }
  QxCoop_CoopState GetCoopState() const { return record_.coopState; }
  const std::vector<QxCoop_RaidSummary>& GetRaidSegments() const { return record_.raidSegments; }
  /// Null when the map no longer has it.
  std::shared_ptr<CoopRegion> Region() const;
  bool IsComplete() const override;
  bool IsRaid() const;            ///< one that can be looked into
  bool HasResult() const;         ///< of a battle, still to be collected
  float GetRaidProgress() const;  ///< 0 to 1, by the clock

  // --- the result of a battle ---
  /// `onCollected` is called when the player has collected its rewards.
  void ShowResultDialog(std::function<void()> onCollected = nullptr);
  void DownloadAndSaveReplayIfNecessary() const;
  void CompleteTask() override { CompleteTask({}); }
  void CompleteTask(const QxWorldMap_RaidItemSellInfoRecord& sellInfo);

  // --- raids: in CoopRaidCommands.cpp ---
  using StartAction = ViewRaidsEvent::StartAction;
  void OpenRaidDialog(StartAction startAction = StartAction::None);
  /// Nothing happens while it is not under way.
  void CompleteRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos, std::function<void(bool success)> onDone);
  void StopRaid();
  /// Asks first whether the player pays.
  void SpeedUpRaid(std::function<void(bool spedUp)> onDone = nullptr);
  std::int32_t GetSpeedupCost() const;  ///< in hard currency
  /// Of the runs that have ended, up to the first that has not.
  std::vector<QxCurrency_Pair> GetTotalCurrencyAwardedByRaid() const;
  QxGukey GetAllyID() const;
  std::vector<std::shared_ptr<Character>> GetAllyTeam() const;

 private:
  bool IsLeader() const;
  float GetPrecomputeProgress() const;
  void OnLoadingDone();

  // --- the battles: in CoopComputing.cpp ---
  struct Computing;
  engine::Routine FightBattle();
  engine::Routine FightRaid();
  engine::RoutineOf<std::vector<QxCoop_RaidSummary>> FightRuns();
  engine::RoutineOf<QxMission_MissionResultInfo> Fight(std::string nodeKey, QxGukey ticket, bool isRecorded);
  void ShutDownBattles();
  bool IsReporting() const;  ///< the battles are fought, and the server is hearing of them

  QxCoop_CoopTask record_;
  std::unique_ptr<Computing> computing_;
};

}  // namespace corvane

#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "foundation/DateTime.h"
#include "foundation/EventManager.h"
#include "foundation/Listeners.h"
#include "foundation/Tracked.h"
#include "net/TapShieldType.h"
#include "protocol/raid.h"

namespace corvane {

class Character;
class MissionInfo;

/// Work in the background that keeps heroes busy.
class QxTask : public Tracked {
 public:
  explicit QxTask(std::vector<QxGukey> participants) : participantIDs_(std::move(participants)) {}
  virtual ~QxTask() = default;

  virtual bool IsComplete() const = 0;
  virtual void CompleteTask() = 0;

  const std::vector<QxGukey>& GetParticipants() const { return participantIDs_; }
  bool ContainsParticipant(const QxGukey& id) const { return std::ranges::count(participantIDs_, id) > 0; }
  /// Those whom the player still has. False when somebody is gone.
  bool GetParticipantHeroes(std::vector<std::shared_ptr<Character>>& heroes) const;

  /// Asks whether the player pays so much hard currency for an early end. Who has too little is led to the store.
  static void OfferSpeedUp(std::int32_t cost, std::function<void()> onConfirmed, std::function<void()> onCancelled);

 protected:
  void SetParticipants(std::vector<QxGukey> participants) { participantIDs_ = std::move(participants); }
  /// Others were sold since.
  std::vector<QxGukey> ParticipantsWhoAreStillThere() const;

 private:
  std::vector<QxGukey> participantIDs_;
};

/// Runs from one moment to another.
class QxTimedTask final : public QxTask {
 public:
  explicit QxTimedTask(const QxWorldMap_TimedTask& record);
  /// Begins now.
  QxTimedTask(std::int64_t seconds, std::vector<QxGukey> participants = {});
  /// Null for a record that is none.
  static std::shared_ptr<QxTimedTask> Of(const QxWorldMap_TimedTask& record);

  bool IsComplete() const override;
  void CompleteTask() override;
  DateTime StartDate() const { return startTime_; }
  DateTime CompleteDate() const { return endTime_; }
  float SecondsSinceTaskStart() const;
  float SecondsRemainingOnTask() const;  ///< never below 0

 private:
  DateTime startTime_, endTime_;
};

/// One battle.
class QxBattleTask final : public QxTask {
 public:
  using QxTask::QxTask;
  explicit QxBattleTask(const QxWorldMap_BattleTask& record);
  static std::shared_ptr<QxBattleTask> Of(const QxWorldMap_BattleTask& record);

  bool IsComplete() const override { return battleCompleted_; }
  void CompleteTask() override { battleCompleted_ = true; }
  void OnBattleCompleted(bool isVictorious) {
    isVictorious_ = isVictorious;
    CompleteTask();
  }
  bool isVictorious() const { return isVictorious_; }

 private:
  bool battleCompleted_ = false;
  bool isVictorious_ = false;
};

enum class RaidSegmentStatus : std::int32_t { PRECOMPUTING, UNRAIDED, INPROGRESS, RAIDED };

/// The battle of a node, fought again and again in the background. The server cuts it into segments, one a battle,
/// which come due by the clock; it keeps the state, and every change of it comes by `UpdateTask`. The region owns the
/// task: who waits for an answer keeps it meanwhile.
class QxRaidTask : public QxTask, public std::enable_shared_from_this<QxRaidTask> {
 public:
  using Segment = QxWorldMap_RaidTaskSegment;
  static constexpr std::int32_t MAXIMUM_BATTLES_TO_SIM = 5;

  explicit QxRaidTask(QxWorldMap_RaidTask record);
  ~QxRaidTask() override;
  /// Once somebody holds the task and the player is logged in: fights the battles ahead, if that is still to be done.
  void Start();
  void UpdateTask(const QxWorldMap_RaidTask& record);

  const QxGukey& regionID() const { return record_.regionID; }
  QxWorldMap_RaidState raidState() const { return record_.raidState; }
  const std::string& GetNodeKey() const { return record_.nodeKey; }
  const std::vector<Segment>& GetSegments() const { return record_.segments; }
  const std::vector<QxPVP_ArenaOpponent>& GetOpponents() const { return record_.opponents; }
  const std::vector<std::int64_t>& heroStartXPs() const { return record_.heroStartXPs; }
  const std::vector<std::int32_t>& heroStartLevels() const { return record_.heroStartLevels; }
  const QxWorldMap_RaidTask& qxRaidTask() const { return record_; }
  /// Of the dialog that shows it.
  virtual const char* DialogKey() const { return "Raid"; }

  // --- how far it is ---
  bool IsComplete() const override;
  DateTime CompleteDate() const;  ///< without segments: never
  RaidSegmentStatus GetRaidSegmentStatus(const Segment& segment) const;
  std::int32_t GetCurrentSegment() const;  ///< past the last one when all have ended
  bool HasRewards() const;
  float GetRaidProgress() const;        ///< 0 to 1, by the clock
  float GetPrecomputeProgress() const;  ///< 0 to 1
  std::int32_t GetSpeedUpCost() const;  ///< in hard currency

  // --- what it has brought so far ---
  std::int64_t TotalHeroXpAquired(const QxGukey& heroID) const;
  std::vector<QxReward_RewardDefinition> TotalRewardsAquiredThusFar(const QxGukey& heroID) const;
  std::vector<QxCurrency_Pair> GetTotalCurrencyAwardedByRaid() const;

  // --- what the player decides; nothing is asked of the server where it makes no sense ---
  void CompleteTask() override { StopRaid(TapShieldType::None); }
  void StopRaid(TapShieldType shield, std::function<void()> onStopped = nullptr);
  /// Asks first whether the player pays.
  void SpeedUpRaid(std::function<void(bool spedUp)> onDone = nullptr);
  /// Collects the rewards, but for those to be sold at once.
  void EndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos = {});
  /// The server has confirmed the end.
  Listeners<QxRaidTask> endRaidDelegate;

 protected:
  // --- the battles, fought ahead: in RaidPrecompute.cpp ---
  /// One after another, from the first segment on. What it leaves out ends by chance.
  virtual engine::Routine FightBattles();
  engine::Routine Fight(std::size_t segment, std::shared_ptr<MissionInfo> info);

 private:
  DateTime ReferenceTime() const;  ///< until which battles count as fought
  std::span<const Segment> EndedSegments() const;
  /// They were recorded ahead, and have never come to pass.
  void DeleteReplaysOfWhatWasLeft() const;

  struct Precompute;
  engine::Routine FightAhead();
  engine::Routine SendRaidResults();
  void EstimateOthers();
  void ShutDownBattles();

  QxWorldMap_RaidTask record_;
  mutable std::size_t currentSegment_ = 0;
  std::unique_ptr<Precompute> precompute_;
};

/// Further rules of what a battle brings.
struct QxRewardDefinitionExtensions {
  /// How many things it holds; loot tables, bounties and experience are none.
  static std::int32_t RewardCount(const QxReward_RewardDefinition& rewards);
  /// One who is named twice comes twice.
  static std::vector<QxGukey> AllXpUpdatedHeroIDs(const QxReward_RewardDefinition& rewards);
};

}  // namespace corvane

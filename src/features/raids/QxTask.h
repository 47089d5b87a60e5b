#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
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

/// A background task that keeps heroes busy.
class QxTask : public Tracked {
 public:
  explicit QxTask(std::vector<QxGukey> participants) : participantIDs_(std::move(participants)) {}
  virtual ~QxTask() = default;

  virtual bool IsComplete() const = 0;

  const std::vector<QxGukey>& GetParticipants() const { return participantIDs_; }
  bool ContainsParticipant(const QxGukey& id) const { return std::ranges::count(participantIDs_, id) > 0; }
  /// Fills `heroes` with the participants that the player still has. Returns false if one is gone.
  bool GetParticipantHeroes(std::vector<std::shared_ptr<Character>>& heroes) const;

  /// Returns the current price in hard currency, or nothing if the heroes are already back.
  using SpeedUpPrice = std::function<std::optional<std::int32_t>()>;
  /// Offers to finish a task, and asks again if the price has risen before the player agrees. Players with too little
  /// are sent to the store. `onDone` receives false if there is nothing to buy or the player does not want to.
  static void OfferSpeedUp(const SpeedUpPrice& price, std::function<void()> buy,
                           std::function<void(bool spedUp)> onDone = nullptr);

 protected:
  void SetParticipants(std::vector<QxGukey> participants) { participantIDs_ = std::move(participants); }
  /// Skips heroes that were sold in the meantime.
  std::vector<QxGukey> ParticipantsWhoAreStillThere() const;

 private:
  std::vector<QxGukey> participantIDs_;
};

/// A task with a fixed start and end.
class QxTimedTask final : public QxTask {
 public:
  explicit QxTimedTask(const QxWorldMap_TimedTask& record);
  /// Starts now.
  QxTimedTask(std::int64_t seconds, std::vector<QxGukey> participants = {});
  /// Returns null if the record is empty.
  static std::shared_ptr<QxTimedTask> Of(const QxWorldMap_TimedTask& record);

  bool IsComplete() const override;
  DateTime StartDate() const { return startTime_; }
  DateTime CompleteDate() const { return endTime_; }
  float SecondsSinceTaskStart() const;
  float SecondsRemainingOnTask() const;  ///< at least 0

 private:
  DateTime startTime_, endTime_;
};

/// A task that consists of one battle.
class QxBattleTask final : public QxTask {
 public:
  using QxTask::QxTask;
  explicit QxBattleTask(const QxWorldMap_BattleTask& record);
  static std::shared_ptr<QxBattleTask> Of(const QxWorldMap_BattleTask& record);

  bool IsComplete() const override { return battleCompleted_; }
  void OnBattleCompleted(bool isVictorious) {
    isVictorious_ = isVictorious;
    battleCompleted_ = true;
  }
  bool isVictorious() const { return isVictorious_; }

 private:
  bool battleCompleted_ = false;
  bool isVictorious_ = false;
};

enum class RaidSegmentStatus : std::int32_t { PRECOMPUTING, UNRAIDED, INPROGRESS, RAIDED };

/// A raid: repeats the battle of a node in the background. The server divides it into segments with one battle each,
/// which are completed by the clock. It also keeps the state; changes arrive through `UpdateTask`. The region owns the
/// task; callbacks that wait for an answer keep it alive.
class QxRaidTask : public QxTask, public std::enable_shared_from_this<QxRaidTask> {
 public:
  using Segment = QxWorldMap_RaidTaskSegment;
  static constexpr std::int32_t MAXIMUM_BATTLES_TO_SIM = 5;

  explicit QxRaidTask(QxWorldMap_RaidTask record);
  ~QxRaidTask() override;
  /// Simulates the battles if that is still necessary. Needs an owner of the task and a logged-in player.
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
  /// Key of the dialog that shows this raid.
  virtual const char* DialogKey() const { return "Raid"; }

  // --- progress ---
  bool IsComplete() const override;
  DateTime CompleteDate() const;  ///< never, if there are no segments
  RaidSegmentStatus GetRaidSegmentStatus(const Segment& segment) const;
  std::int32_t GetCurrentSegment() const;  ///< the number of segments if all have ended
  bool HasRewards() const;
  float GetRaidProgress() const;        ///< 0 to 1, by the clock
  float GetPrecomputeProgress() const;  ///< 0 to 1
  std::int32_t GetSpeedUpCost() const;  ///< in hard currency

  // --- rewards so far ---
  std::int64_t TotalHeroXpAquired(const QxGukey& heroID) const;
  std::vector<QxReward_RewardDefinition> TotalRewardsAquiredThusFar(const QxGukey& heroID) const;
  std::vector<QxCurrency_Pair> GetTotalCurrencyAwardedByRaid() const;

  // --- actions of the player; requests that make no sense are not sent ---
  void StopRaid(TapShieldType shield, std::function<void()> onStopped = nullptr);
  /// Asks the player to confirm the price first.
  void SpeedUpRaid(std::function<void(bool spedUp)> onDone = nullptr);
  /// Collects the rewards. `sellInfos` lists what to sell immediately.
  void EndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos = {});
  /// Called when the server has confirmed the end.
  Listeners<QxRaidTask> endRaidDelegate;

 protected:
  // --- simulation of the battles, see RaidPrecompute.cpp ---
  /// Simulates the battles in order, from the first segment. Results that are missing at the end are estimated.
  virtual engine::Routine FightBattles();
  engine::Routine Fight(std::size_t segment, std::shared_ptr<MissionInfo> info);

 private:
  DateTime ReferenceTime() const;  ///< battles up to this time count as completed
  std::span<const Segment> EndedSegments() const;
  /// Deletes replays of simulated battles that the stopped raid has not reached.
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

/// Helpers for the rewards of a battle.
struct QxRewardDefinitionExtensions {
  /// Counts items, currencies and entries of heroes who earned experience.
  static std::int32_t RewardCount(const QxReward_RewardDefinition& rewards);
  /// Can contain duplicates.
  static std::vector<QxGukey> AllXpUpdatedHeroIDs(const QxReward_RewardDefinition& rewards);
};

}  // namespace corvane

#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "battle/flow/BattleDetail.h"
#include "protocol/mission.h"

namespace corvane {

class BattleEntity;
class Team;

/// What one unit did, with its counts as numbers.
struct HeroDamageExtended : QxMission_HeroDamage {
  /// Counts that the record lacks are 0, and keys that there are none of are skipped.
  explicit HeroDamageExtended(const QxMission_HeroDamage& record);
  HeroDamageExtended() = default;

  std::array<std::int64_t, std::size(battleDetailNames)> stats{};
  std::int64_t GetLong(BattleDetail::Type type) const { return stats[static_cast<std::size_t>(type)]; }
  void Add(BattleDetail::Type type, std::int64_t amount) { stats[static_cast<std::size_t>(type)] += amount; }
  void Add(const HeroDamageExtended& other);
  void Multiply(float factor);
  /// Writes the counts into the record.
  const QxMission_HeroDamage& PackJSON();
};

/// "1:3": the side and the place in its team.
std::string GetTeamSlotID(const QxMission_HeroDamage& record);

/// The statistics of a battle: what each unit of the stage did, counted while it is fought and packed when it ends.
class BattleDetailTracker {
 public:
  /// Counts from 0 for the units of both sides.
  void StageInit(std::span<const std::shared_ptr<Team>> sides);
  /// What nobody did, or nobody suffered, is not counted.
  void Report(const BattleDetail& detail);
  /// Keeps what was counted as the summary of the stage.
  void StageReport();

  struct UnitDetails {
    BattleEntity* unit;
    HeroDamageExtended details;
  };
  const std::vector<UnitDetails>& units() const { return units_; }
  /// Of the last stage that has ended; empty before.
  const std::vector<QxMission_MissionDamageSummary>& damageSummaries() const { return damageSummaries_; }

  /// Of several battles, by side and place. None when they hold nothing.
  static std::optional<QxMission_MissionDamageSummary> AverageSummaries(
      std::span<const QxMission_MissionDamageSummary> summaries);

 private:
  std::vector<UnitDetails> units_;
  std::vector<QxMission_MissionDamageSummary> damageSummaries_;
};

}  // namespace corvane

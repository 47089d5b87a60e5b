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

/// The statistics of one unit, with its counts as numbers.
struct HeroDamageExtended : QxMission_HeroDamage {
  /// Missing counts are 0. Unknown keys are ignored.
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

/// Returns a text such as "1:3", with the team and the position in it.
std::string GetTeamSlotID(const QxMission_HeroDamage& record);

/// Collects the statistics of all units during a stage and packs them at its end.
class BattleDetailTracker {
 public:
  /// Resets the counts for the units of both teams.
  void StageInit(std::span<const std::shared_ptr<Team>> sides);
  /// Ignores entries without a unit.
  void Report(const BattleDetail& detail);
  /// Stores the counts as the summary of the stage.
  void StageReport();

  struct UnitDetails {
    BattleEntity* unit;
    HeroDamageExtended details;
  };
  const std::vector<UnitDetails>& units() const { return units_; }
  /// The summaries of the last completed stage. Empty before.
  const std::vector<QxMission_MissionDamageSummary>& damageSummaries() const { return damageSummaries_; }

  /// Averages the summaries of several battles by team and position. Returns nothing if they are empty.
  static std::optional<QxMission_MissionDamageSummary> AverageSummaries(
      std::span<const QxMission_MissionDamageSummary> summaries);

 private:
  std::vector<UnitDetails> units_;
  std::vector<QxMission_MissionDamageSummary> damageSummaries_;
};

}  // namespace corvane

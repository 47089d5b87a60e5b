/*
 * Adds up what each unit contributed during a stage and packs it into a summary. StageInit opens
 * an empty account per unit, Report books entries into them, and StageReport writes them out and
 * closes them, so the calls must come in that order. The accounts point to units owned elsewhere,
 * which must live until StageReport. AverageSummaries works apart from this, on finished
 * summaries.
 */
#include "battle/flow/BattleDetailTracker.h"

#include "account/Team.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"

namespace corvane {

// Restores the counts from their JSON text. Unknown names are skipped, and a value that is not a
// number adds 0.
HeroDamageExtended::HeroDamageExtended(const QxMission_HeroDamage& record) : QxMission_HeroDamage(record) {
  if (statsJson.empty()) return;
  for (const auto& [name, count] : JsonObject::Parse(statsJson))
    if (const auto type = FindEnum(name, battleDetailNames)) Add(*type, count.ToOr<std::int64_t>(0));
}

void HeroDamageExtended::Add(const HeroDamageExtended& other) {
  for (std::size_t i = 0; i < stats.size(); ++i) stats[i] += other.stats[i];
}

void HeroDamageExtended::Multiply(float factor) {
  // The fraction is cut off, so 7 times 0.5 gives 3.
  for (std::int64_t& count : stats) count = TruncateToInt64(static_cast<float>(count) * factor);
}

// The text is brought up to date here, not in Add or Multiply, so call this before the record is
// copied out.
const QxMission_HeroDamage& HeroDamageExtended::PackJSON() {
  JsonObject written;
  for (const auto& [type, name] : battleDetailNames) written.Add(std::string(name), GetLong(type));
  statsJson = written.ToJson();
  return *this;
}

std::string GetTeamSlotID(const QxMission_HeroDamage& record) {
  return std::to_string(record.teamID) + ':' + std::to_string(record.slotID);
}

void BattleDetailTracker::StageInit(std::span<const std::shared_ptr<Team>> sides) {
  units_.clear();
  for (std::size_t side = 0; side < sides.size(); ++side) {
    // A missing side still uses up its number, so the team after it keeps its own teamID.
    if (!sides[side]) continue;
    std::int32_t slot = 0;
    for (const auto& unit : sides[side]->getAllEntities()) {
      HeroDamageExtended& details = units_.emplace_back(UnitDetails{unit.get(), {}}).details;
      details.teamID = static_cast<std::int32_t>(side);
      details.slotID = slot++;
      details.heroID = unit->uniqueID;
      // The unit is still tracked, as its team and slot identify it.
      if (unit->uniqueID.IsEmpty())
        Logger::Error("Empty gukey encountered in BattleDetailTracker", Logger::LocalAndRemote,
                      {{"json", unit->BaseXMLName}});
    }
  }
}

void BattleDetailTracker::Report(const BattleDetail& detail) {
  if (!detail.affector || !detail.affectee) return;
  // Entries for units that StageInit did not see are dropped.
  for (UnitDetails& entry : units_)
    if (entry.unit == detail.affector) return entry.details.Add(detail.type, detail.amount);
}

void BattleDetailTracker::StageReport() {
  QxMission_MissionDamageSummary summary;
  summary.heroDamages.reserve(units_.size());
  for (auto& [unit, details] : units_) {
    details.heroJson = JsonObject{
        {"heroName", unit->BaseXMLName},
        {"level", unit->Level()},
        {"stars", unit->Stars},
        {"ascended", unit->IsAscended},
        {"rank",
         unit->Rank}}.ToJson();
    details.status = unit->HP() > 0 ? BattleStatus::ALIVE : BattleStatus::DEAD;
    summary.heroDamages.push_back(details.PackJSON());
  }
  // Replaces earlier summaries, so the list holds just this stage.
  damageSummaries_.assign(1, std::move(summary));
  units_.clear();
}

std::optional<QxMission_MissionDamageSummary> BattleDetailTracker::AverageSummaries(
    std::span<const QxMission_MissionDamageSummary> summaries) {
  std::vector<HeroDamageExtended> sums;
  std::int32_t counted = 0;
  for (const QxMission_MissionDamageSummary& summary : summaries) {
    // Empty summaries do not lower the average. A unit absent from a counted one does: 100 in one
    // of two gives 50.
    if (!summary.heroDamages.empty()) ++counted;
    for (const QxMission_HeroDamage& record : summary.heroDamages) {
      const auto isSamePlace = [&record](const HeroDamageExtended& sum) {
        return sum.teamID == record.teamID && sum.slotID == record.slotID;
      };
      auto sum = std::find_if(sums.begin(), sums.end(), isSamePlace);
      if (sum == sums.end()) {
        sum = sums.emplace(sums.end());
        sum->teamID = record.teamID;
        sum->slotID = record.slotID;
        // Identity and description come from the first summary with this place.
        sum->heroID = record.heroID;
        sum->heroJson = record.heroJson;
      }
      sum->Add(HeroDamageExtended(record));
    }
  }
  // Also prevents the division by zero below.
  if (counted == 0) return std::nullopt;

  QxMission_MissionDamageSummary average;
  for (HeroDamageExtended& sum : sums) {
    sum.Multiply(1.0f / static_cast<float>(counted));
    average.heroDamages.push_back(sum.PackJSON());
  }
  return average;
}

}  // namespace corvane

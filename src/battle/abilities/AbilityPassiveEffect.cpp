/*
 * Decides which units a passive effect applies to. Describe handles the restrictions and target
 * settings, canAttachToCharacter tests a unit against the restrictions, and getTargets collects,
 * filters, sorts and picks units. Describe has to run before getTargets if a filter is set,
 * because it builds targetTest.
 */
#include "battle/abilities/AbilityPassiveEffect.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/UnitList.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

// Passes the stat through f as text and converts it back. A name that is not in statTypeNames
// becomes None.
void DescribeSortStat(Fields& f, StatType& stat) {
  std::string name(stat == StatType::None ? "" : convertToString(stat, statTypeNames));
  f({"target_sort_data", "targetSortData"}, name);
  stat = FindEnum(name, statTypeNames).value_or(StatType::None);
}

}  // namespace

bool PassiveUse::IsSilenced() const { return rule->disenchantSensitive && owner->hasEffectOfType(EffectType::Amnesia); }

void AbilityPassiveEffect::Describe(Fields& f) {
  f("tag", tag);
  f({"element_restrict", "elementRestrict"}, elementRestrict);
  f({"faction_restrict", "factionRestrict"}, factionRestrict);
  f({"xml_restrict", "xmlRestrictString"}, xmlRestrict);
  f({"mission_type_restrict", "missionTypeRestrictString"}, missionTypeRestrict);
  f("duration", duration);
  f("proc", proc);
  f({"upgrade_min", "upgradeMin"}, upgradeMin);
  f({"target", "targetting"}, targetting);
  f({"target_include_alive", "includeAlive"}, includeAlive);
  f({"target_include_dead", "includeDead"}, includeDead);
  f({"target_count", "targetCount"}, targetCount);
  f({"target_repeat", "targetRepeat"}, targetRepeat);
  f({"target_sort", "targetSort"}, targetSort);
  DescribeSortStat(f, targetSortData);
  f({"target_sort_dir", "targetSortDir"}, targetSortDir);
  f({"target_filter", "targetFilter"}, targetFilter);
  f({"target_filter_data", "targetFilterData"}, targetFilterData);
  // Needs both texts, so it follows their description. Changing them later does not affect
  // getTargets until Describe runs again.
  if (!targetFilter.empty()) targetTest = TargetTest(targetFilter, targetFilterData);
  f({"disenchant_sensitive", "disenchantSensitive"}, disenchantSensitive);
}

// All restrictions must allow the unit; None or an empty list allows every value.
bool AbilityPassiveEffect::canAttachToCharacter(const PassiveUse& use, const MissionInstance& mission,
                                                const BattleEntity& unit) const {
  const auto allows = [](const auto& list, const auto& value) {
    return list.empty() || std::ranges::find(list, value) != list.end();
  };
  return use.ability->active && (elementRestrict == ElementType::None || elementRestrict == unit.Element) &&
         (factionRestrict == FactionType::None || factionRestrict == unit.Faction) &&
         allows(missionTypeRestrict, mission.missionInfo->missionType) &&
         (xmlRestrict.empty() || allows(xmlRestrict, unit.XmlName()));
}

void AbilityPassiveEffect::getTargets(const PassiveUse& use, MissionInstance& mission, BattleEntity* attacker,
                                      BattleEntity* target, std::vector<BattleEntity*>& picked) const {
  picked.clear();
  UnitList candidates;
  GetPossibleTargets(candidates, mission, use.owner, attacker, target, targetting, nullptr, includeDead, includeAlive);
  targetTest.Filter(candidates);
  if (targetSort == "stat")
    SortUnits(candidates, [this](const BattleEntity* a, const BattleEntity* b) {
      // The factor flips the order: 1 puts the highest stat first, -1 the lowest.
      const auto sign = static_cast<float>(targetSortDir);
      return sign * a->getStatValue(targetSortData) > sign * b->getStatValue(targetSortData);
    });
  // Without repeats each pick leaves the list, so a targetCount of 5 with 2 candidates picks 2
  // units. With repeats it picks 5. Counts above 99 rule repeats out, so they take each candidate
  // at most once.
  const bool mayRepeat = targetCount <= 99 && targetSort.empty() && targetRepeat;
  for (std::int32_t i = 0; i < targetCount && !candidates.empty(); ++i) {
    // A sorted list is taken from the front, where the erase below moves the next unit.
    const std::size_t pick = targetSort.empty() ? Random::Index(candidates.size()) : 0;
    picked.push_back(candidates[pick]);
    if (!mayRepeat) candidates.erase(candidates.begin() + static_cast<std::ptrdiff_t>(pick));
  }
}

}  // namespace corvane

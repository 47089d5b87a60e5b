#include "battle/abilities/AbilityPassiveEffect.h"

namespace corvane {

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
  f({"target_sort_data", "targetSortData"}, targetSortData);
  f({"target_sort_dir", "targetSortDir"}, targetSortDir);
  f({"target_filter", "targetFilter"}, targetFilter);
  f({"target_filter_data", "targetFilterData"}, targetFilterData);
  f({"disenchant_sensitive", "disenchantSensitive"}, disenchantSensitive);
}

}  // namespace corvane

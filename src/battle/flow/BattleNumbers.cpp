#include "battle/flow/BattleNumbers.h"

#include "gamedata/GameData.h"

namespace corvane {

BattleNumbers::BattleNumbers(const GameData& data) {
  const auto part = [&data](std::string_view key) { return data.effectsData[key] / 100; };
  elementAdvantageDamageMod = part("factorAdvantageDamageMod");
  elementDisadvantageDamageMod = -part("factorDisadvantageDamageMod");
  elementAdvantageAimMod = part("factorAdvantageAimMod");
  elementDisadvantageAimMod = part("factorDisadvantageAimMod");
  elementAdvantageCritMod = part("factorAdvantageCritMod");
  elementDisadvantageCritMod = part("factorDisadvantageCritMod");
  rankAimMod = data.RANK_VERSION > 0 ? 0 : part("rankAimMod");  // in newer data, ranks change the stats themselves
  weakHitDamageMod = -part("weakHitDamageMod");
  weakHitCritMod = -part("weakHitCritMod");
  guardianStackPenalty = part("guardian_stack_penalty");
  guardianStackCap = part("guardian_stack_cap");
  damageReductionFalloff = part("damage_reduction_falloff");
  damageReductionCap = part("damage_reduction_cap");
  armorDilutionFactor = data.gameDefs.GetOr("armorDilutionFactor", 0.0f);
  speedBarMax = data.gameDefs.GetOr("speedBarMax", 0.0f);
  defaultDeathFadeDelay = data.gameDefs.GetOr("default_death_fade_delay", 0.0f);
  eliminatesSameEffectUpdates = data.gameDefs.GetOr("eliminate_same_effect_update_replays", false);
  healOverflowCounts = data.gameDefs.GetOr("battleDetailsHealOverflow", false);
}

}  // namespace corvane

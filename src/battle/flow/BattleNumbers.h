#pragma once

namespace corvane {

class GameData;

/// The tunables that every hit needs, read when a battle is made.
struct BattleNumbers {
  explicit BattleNumbers(const GameData& data);

  float elementAdvantageDamageMod;
  float elementDisadvantageDamageMod;  ///< negative
  float elementAdvantageAimMod;
  float elementDisadvantageAimMod;
  float elementAdvantageCritMod;
  float elementDisadvantageCritMod;
  float rankAimMod;
  float weakHitDamageMod;  ///< negative
  float weakHitCritMod;    ///< negative
  float guardianStackPenalty;
  float guardianStackCap;
  float damageReductionFalloff;
  float damageReductionCap;
  float armorDilutionFactor;
  float speedBarMax;
  float defaultDeathFadeDelay;
  bool healOverflowCounts;           ///< in the statistics
  bool eliminatesSameEffectUpdates;  ///< effects are shown again only when others have come or gone
};

}  // namespace corvane

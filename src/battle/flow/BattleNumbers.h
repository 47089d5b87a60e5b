#pragma once

namespace corvane {

class GameData;

/// Settings needed for every hit, read when a battle is created.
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
  bool healOverflowCounts;           ///< count excess healing in the statistics
  bool eliminatesSameEffectUpdates;  ///< update the display only if effects were added or removed
};

}  // namespace corvane

#pragma once

#include "battle/effects/EffectText.h"
#include "gamedata/ElementType.h"
#include "gamedata/StatType.h"

namespace corvane {

class Ability;
class BattleEntity;

/// One hit, or one effect, on its way: it begins with what the attacker brings, and every rule along the way reads and
/// changes it. Taken from the battle's pool and good until the next turn begins.
class AttackPacket {
 public:
  void init(BattleEntity& creator, BattleEntity* initialTarget, ElementType element, FactionType faction,
            Ability* ability);

  BattleEntity* attacker = nullptr;
  BattleEntity* affector = nullptr;  ///< for whom the statistics count it, when that is not the attacker
  Ability* ability = nullptr;  ///< null for what effects and reflections do
  BattleEntity* initialTarget = nullptr;
  ElementType element = ElementType::None;
  FactionType faction = FactionType::None;
  DamageType damageType = DamageType::Default;
  float initialPower = 0;
  float actualDamageDealt = 0;

  bool aoe = false;
  bool isFreeAttack = false;
  bool isCounterAttack = false;
  bool noReact = false;  ///< it provokes no reflection
  bool isCritical = false;
  bool isSuperCritical = false;
  bool isWeak = false;
  bool killedTarget = false;
  std::int32_t kills = 0;
  std::int32_t crits = 0;

  EffectRequest effect;  ///< applied with the hit unless its type is None
  float actualProcChance = 0;

  float addToStatValue(StatType stat, float value) { return stats_[stat] += value; }
  float getStatValue(StatType stat) const { return stats_[stat]; }

 private:
  StatValues stats_;
};

}  // namespace corvane

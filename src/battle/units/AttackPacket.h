#pragma once

#include "battle/effects/EffectText.h"
#include "gamedata/ElementType.h"
#include "gamedata/StatType.h"

namespace corvane {

class Ability;
class BattleEntity;

/// A hit or effect during its evaluation. It starts with the attacker's values, which rules then read and change. The
/// battle reuses packets: they are valid until they are released, at most until the next turn.
class AttackPacket {
 public:
  void init(BattleEntity& creator, BattleEntity* initialTarget, ElementType element, FactionType faction,
            Ability* ability);

  BattleEntity* attacker = nullptr;
  BattleEntity* affector = nullptr;  ///< unit that the statistics count it for, if not the attacker
  Ability* ability = nullptr;        ///< null for effects and reflected damage
  BattleEntity* initialTarget = nullptr;
  ElementType element = ElementType::None;
  FactionType faction = FactionType::None;
  DamageType damageType = DamageType::Default;
  float initialPower = 0;
  float actualDamageDealt = 0;

  bool aoe = false;
  bool isFreeAttack = false;
  bool isCounterAttack = false;
  bool noReact = false;  ///< prevents reactions such as reflection and counterattacks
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

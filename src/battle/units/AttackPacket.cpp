/*
 * Prepares a packet for a new hit or effect by copying the creator's stats at this moment, so that
 * rules can change them without touching the unit.
 */
#include "battle/units/AttackPacket.h"

#include "battle/units/BattleEntity.h"

namespace corvane {

void AttackPacket::init(BattleEntity& creator, BattleEntity* target, ElementType ofElement, FactionType ofFaction,
                        Ability* byAbility) {
  *this = {};
  // Fields are filled only after the reset, which clears what an earlier use left behind.
  attacker = &creator;
  ability = byAbility;
  initialTarget = target;
  element = ofElement;
  faction = ofFaction;
  for (const StatType stat :
       {StatType::Crit, StatType::CritBonus, StatType::HealingCritBonus, StatType::SuperCritChance,
        StatType::WeakHitChance, StatType::Amp, StatType::Aim, StatType::ArmorPenetration, StatType::Lifesteal})
    stats_[stat] = creator.getStatValue(stat);

  // These flags are a snapshot too: effects that end later don't change them.
  isFreeAttack = creator.hasEffectOfType(EffectType::FreeAttacking);
  isCounterAttack =
      creator.hasEffectOfType(EffectType::CounterAttacking) || creator.hasEffectOfType(EffectType::RevengeAttacking);
}

}  // namespace corvane

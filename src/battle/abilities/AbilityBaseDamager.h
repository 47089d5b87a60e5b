#pragma once

#include "battle/abilities/AbilityHitData.h"
#include "battle/abilities/TargetChar.h"
#include "battle/effects/EffectType.h"
#include "gamedata/StatType.h"

namespace corvane {

class AttackPacket;
class BattleEntity;

/// Power calculated from the attacker's stats: one stat, plus a second one that can be multiplied by a third.
struct PowerOfStats {
  StatType primaryStat = StatType::Power;
  float primaryScalingFactor = 1;
  TargetChar secondaryStatSource = TargetChar::Attacker;
  StatType secondaryStat = StatType::None;
  float secondaryScalingFactor = 0;
  TargetChar secondaryStatRootSource = TargetChar::Attacker;
  StatType secondaryRootStat = StatType::None;
  void Describe(Fields& f);
  float Of(const BattleEntity& attacker, const BattleEntity& target) const;
};

/// Defines the damage of each hit before any modifiers.
struct AbilityBaseDamager : Rule {
  std::int32_t aoe = 0;  ///< 1: each hit affects the whole team of its target
  std::int32_t hits = 1;
  Rules<AbilityHitData> hitFX;
  void Describe(Fields& f) override;
  virtual void apply(const BattleEntity& attacker, const BattleEntity& target, AttackPacket& packet) const = 0;
};
extern const Kinds<AbilityBaseDamager> baseDamagerKinds;

struct AbilityBaseDamager_Standard final : AbilityBaseDamager {
  PowerOfStats power;
  float armorPenetration = 0;
  DamageType damageType = DamageType::Default;
  void Describe(Fields& f) override;
  void apply(const BattleEntity& attacker, const BattleEntity& target, AttackPacket& packet) const override;
};

}  // namespace corvane

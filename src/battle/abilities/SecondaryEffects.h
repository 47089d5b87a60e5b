#pragma once

#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/TargetChar.h"
#include "gamedata/StatType.h"

namespace corvane {

struct AbilityBaseDamagerMod;

/// Applies a status effect.
struct AbilitySecondaryEffect_CombatEffect final : AbilitySecondaryEffect {
  EffectType effectType = EffectType::None;
  bool forceCrit = false;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override;
  bool canTargetDead() const override;
  EffectType requestedType() const override { return effectType; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;
};

/// Raises a stat of a unit for the rest of the battle.
struct AbilitySecondaryEffect_BossTech_BoostStats final : AbilitySecondaryEffect {
  StatType targetStat = StatType::None;
  float perc = 0;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
};

/// An additional hit with its own power.
struct AbilitySecondaryEffect_DirectDamage : AbilitySecondaryEffect {
  TargetChar damageSource = TargetChar::Attacker;
  StatType damageStat = StatType::None;  ///< None uses the damage that the action did to its first target
  float scalingFactor = 0;
  float damageCritMod = 0;
  float armorPenetration = 0;
  bool noReact = false;
  DamageType damageType = DamageType::Default;
  Rules<AbilityBaseDamagerMod> baseDamagerMods;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;

 protected:
  float Amount(const BattleEntity& attacker, const BattleEntity& target, const AttackRecord& record) const;
};

/// Same damage, but delayed as a bomb.
struct AbilitySecondaryEffect_Bomb final : AbilitySecondaryEffect_DirectDamage {
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
};

/// Reduces a stat by a fraction of the damage that it does, or of the action's damage to the target if `damageStat` is
/// None.
struct AbilitySecondaryEffect_StatDamage final : AbilitySecondaryEffect_DirectDamage {
  StatType statDamageStatType = StatType::None;
  float statDamageScale = 1;
  bool useLastHit = false;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  void checkActualResults(BattleEntity&, BattleEntity&, MissionInstance&, Show&, const AttackPacket&,
                          AttackRecord&) const override;

 private:
  void doDamage(float damage, BattleEntity&, BattleEntity&, MissionInstance&, Show&, AttackRecord&) const;
};

struct AbilitySecondaryEffect_Heal final : AbilitySecondaryEffect {
  TargetChar healSource = TargetChar::Attacker;
  StatType healStat = StatType::None;  ///< None uses the damage that the action did to its first target
  float scalingFactor = 0;
  bool canCrit = true;
  bool canHOT = true;
  float overHealMult = 0;
  EffectText overHealType;
  Rules<EffectProcMod> healMods;
  Rules<EffectApplyMod> healApplyMods;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;

 private:
  float estimateHealing(const BattleEntity& attacker, const BattleEntity& target) const;
};

/// Heals by `data1`, a fraction of the damage.
struct AbilitySecondaryEffect_Leech final : AbilitySecondaryEffect {
  bool useTotalDamage = false;
  bool canCrit = false;
  bool canHOT = false;
  TargetChar leechSource = TargetChar::Target;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;
};

struct AbilitySecondaryEffect_Shield final : AbilitySecondaryEffect {
  TargetChar shieldSource = TargetChar::Attacker;
  StatType shieldStat = StatType::None;  ///< None uses the damage
  bool useTotalDamage = false;           ///< of all targets instead of the first one
  float scalingFactor = 0;
  bool durationBumpOnDamage = false;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;
};

}  // namespace corvane

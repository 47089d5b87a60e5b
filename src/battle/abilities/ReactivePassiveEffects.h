#pragma once

#include "battle/abilities/AbilityPassiveEffect_React.h"
#include "battle/effects/EffectText.h"

namespace corvane {

/// Reacts to hits on its owner, or on the whole team without `selfOnly`.
struct AbilityPassiveEffect_ReactToHit final : AbilityPassiveEffect_React {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToHit>(); }
  void reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target, AttackPacket& packet,
                  AttackPhase phase, Show& show, AttackRecord* record) const override;
};

/// Reacts to attacks by its owner, or by the whole team without `selfOnly`.
struct AbilityPassiveEffect_ReactToAttack final : AbilityPassiveEffect_React {
  bool reactToFreeAttacks = true;
  bool reactToCounterAttacks = false;
  bool reactToAttacksOnly = false;  ///< ignore abilities that only support allies
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToAttack>(); }
  void reactToAttack(PassiveUse& use, MissionInstance& mission, BattleEntity& attacker, AttackPacket& packet,
                     AttackPhase phase, Show& show, AttackRecord* record) const override;

 protected:
  BattleEntity* TargetOfFreeAttack(BattleEntity* attacker, BattleEntity& target) const override;
};

/// The side on which a unit must be, relative to the owner: `SelfTeam`, `EnemyTeam` or `Self`. `DEBUG_None` allows all.
/// Other values are reported and also allow all.
struct SideRestriction {
  Targetting side = Targetting::DEBUG_None;
  bool allowsSelf = false;
  bool IsValid() const;
  bool IsMetBy(const BattleEntity& unit, const BattleEntity& owner) const;
};

struct AbilityPassiveEffect_ReactToDamage final : AbilityPassiveEffect_React {
  SideRestriction targetTeamRestrict;
  void Describe(Fields& f) override;
  void Begin(PassiveUse& use) const override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToDamage>(); }
  void takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged, AttackPacket& packet,
                  Show& show) const override;
};

/// Reacts when damage reduces its owner's health to a certain fraction or below.
struct AbilityPassiveEffect_HealthThreshold final : AbilityPassiveEffect_React {
  float healthThreshold = 0;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_HealthThreshold>(); }
  void takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged, AttackPacket& packet,
                  Show& show) const override;
};

struct AbilityPassiveEffect_ReactToHealing final : AbilityPassiveEffect_React {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToHealing>(); }
  void takeHealing(PassiveUse& use, MissionInstance& mission, BattleEntity* healer, float amount,
                   Show& show) const override;
};

struct AbilityPassiveEffect_ReactToDeath : AbilityPassiveEffect_React {
  std::string team;  ///< team of the dead unit: "ally", "enemy", or empty for both
  std::int32_t maxLivingCount = -1;
  std::int32_t minLivingCount = -1;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToDeath>(); }
  void characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer,
                     Show& show, AttackRecord* record) const override;

 protected:
  /// Checks the number of living units in this team.
  bool AllowsLivingCount(const PassiveUse& use, const MissionInstance& mission) const;
};

/// Resurrects dead units of its owner's team with a fraction of their health.
struct AbilityPassiveEffect_Phoenix final : AbilityPassiveEffect_ReactToDeath {
  float healthPerc = 0.01f;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_Phoenix>(); }
  void characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer,
                     Show& show, AttackRecord* record) const override;

 private:
  void Revive(PassiveUse& use, BattleEntity& unit, MissionInstance& mission, Show& show, AttackRecord* record) const;
};

/// Shared conditions of both kinds that react to effects.
struct EffectReaction : AbilityPassiveEffect_React {
  SideRestriction targetTeamRestrict;
  SideRestriction attackerTeamRestrict{.allowsSelf = true};
  bool includePositiveEffects = false;  ///< without either flag, all effects count
  bool includeNegativeEffects = false;
  bool includeVisualEffectsOnly = false;
  EffectText includedEffects;
  EffectText excludedEffects;
  void Describe(Fields& f) override;
  void Begin(PassiveUse& use) const override;

 protected:
  bool IsMeant(const PassiveUse& use, const BattleEntity& target, EffectType type) const;
};

struct AbilityPassiveEffect_ReactToEffect final : EffectReaction {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToEffect>(); }
  void reactToEffect(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                     CombatEffect& effect, Show& show, AttackRecord* record) const override;
};

struct AbilityPassiveEffect_ReactToEffectPurged final : EffectReaction {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToEffectPurged>(); }
  void reactToEffectPurged(PassiveUse& use, MissionInstance& mission, BattleEntity* purger, BattleEntity& target,
                           CombatEffect& effect, Show& show, AttackRecord* record) const override;
};

}  // namespace corvane

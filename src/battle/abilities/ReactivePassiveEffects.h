#pragma once

#include "battle/abilities/AbilityPassiveEffect_React.h"
#include "battle/effects/EffectText.h"

namespace corvane {

/// To hits on its owner's side.
struct AbilityPassiveEffect_ReactToHit final : AbilityPassiveEffect_React {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToHit>(); }
  void reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target, AttackPacket& packet,
                  AttackPhase phase, Show& show, AttackRecord* record) const override;
};

/// To attacks by its owner's side.
struct AbilityPassiveEffect_ReactToAttack final : AbilityPassiveEffect_React {
  bool reactToFreeAttacks = true;
  bool reactToCounterAttacks = false;
  bool reactToAttacksOnly = false;  ///< not to abilities that only help
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToAttack>(); }
  void reactToAttack(PassiveUse& use, MissionInstance& mission, BattleEntity& attacker, AttackPacket& packet,
                     AttackPhase phase, Show& show, AttackRecord* record) const override;

 protected:
  BattleEntity* TargetOfFreeAttack(BattleEntity* attacker, BattleEntity& target) const override;
};

/// Which side a unit must be on, as seen from the owner: `SelfTeam`, `EnemyTeam` or, for who did it, `Self`.
/// `DEBUG_None` means any; other values are reported and mean the same.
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

/// To damage that takes its owner's health from above a part to it or below.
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
  std::string team;  ///< of the deceased: "ally", "enemy", or empty for any
  std::int32_t maxLivingCount = -1;
  std::int32_t minLivingCount = -1;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_ReactToDeath>(); }
  void characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer,
                     Show& show, AttackRecord* record) const override;

 protected:
  /// How many must still live on the side that `team` names.
  bool AllowsLivingCount(const PassiveUse& use, const MissionInstance& mission) const;
};

/// Brings the dead of its owner's side back, with a part of their health.
struct AbilityPassiveEffect_Phoenix final : AbilityPassiveEffect_ReactToDeath {
  float healthPerc = 0.01f;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_Phoenix>(); }
  void characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer,
                     Show& show, AttackRecord* record) const override;

 private:
  void Revive(PassiveUse& use, BattleEntity& unit, MissionInstance& mission, Show& show, AttackRecord* record) const;
};

/// What both kinds that wait for effects ask of them.
struct EffectReaction : AbilityPassiveEffect_React {
  SideRestriction targetTeamRestrict;
  SideRestriction attackerTeamRestrict{.allowsSelf = true};
  bool includePositiveEffects = false;  ///< with neither flag all count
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

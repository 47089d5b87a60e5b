#pragma once

#include "battle/abilities/AbilityPassiveEffect.h"

namespace corvane {

struct AbilitySecondaryEffect;
struct EffectProcMod;

/// A passive that waits for an event and then affects units. Derived classes define the event. Each reaction starts the
/// ability's cooldown.
struct AbilityPassiveEffect_React : AbilityPassiveEffect {
  std::int32_t critCount = 0;
  std::int32_t killCount = 0;
  bool selfOnly = true;  ///< react only to events of the owner; for attacks and healing, only to the owner's actions
  bool excludeSelf = false;
  bool activeWhenDead = false;
  AttackPhase phaseRestrict = AttackPhase::Hit;
  std::string floatyTextStr;
  std::int32_t maxUses = 100000;
  std::int32_t maxUsesPerTurn = 100;
  std::int32_t reactThreshold = 1;  ///< number of events needed
  float missedProcBonus = 0;        ///< added to the chance after each failed roll
  bool resetBonusProcOnTrigger = true;
  Rules<AbilitySecondaryEffect> effects;
  Rules<EffectProcMod> procMods;
  void Describe(Fields& f) override;

  void Begin(PassiveUse& use) const override { use.usesLeft = maxUses; }
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_React>(); }
  Rules<AbilitySecondaryEffect>* effectList() override { return &effects; }
  void turnBegin(PassiveUse& use, MissionInstance&, Show&, AttackRecord*) const override { use.usesThisTurn = 0; }

 protected:
  bool ShouldReact(const PassiveUse& use) const;
  bool IsAbout(const PassiveUse& use, const BattleEntity* unit) const {
    return !(selfOnly && unit != use.owner) && !(excludeSelf && unit == use.owner);
  }
  bool IsPhase(AttackPhase phase) const { return phaseRestrict == AttackPhase::Any || phaseRestrict == phase; }

  /// Counts an event. Returns true if there were enough and the roll succeeds.
  bool IsDue(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
             AttackRecord* record) const;
  /// Resets the counter and starts the cooldown.
  void Spend(PassiveUse& use) const;
  /// Reacts if it is due. Chooses the targets itself.
  void trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
               AttackPacket* packet, Show& show, AttackRecord* record) const;
  /// Uses the record of the current action, or a new one.
  void trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
               AttackPacket* packet, Show& show) const;
  /// Returns the target of a free attack that it grants. Null lets the AI choose.
  virtual BattleEntity* TargetOfFreeAttack(BattleEntity* attacker, BattleEntity& target) const;

 private:
  bool React(PassiveUse& use, const AbilitySecondaryEffect& effect, MissionInstance& mission, BattleEntity* attacker,
             BattleEntity& target, BattleEntity& unit, AttackPacket* packet, Show& show, AttackRecord* record) const;
};

}  // namespace corvane

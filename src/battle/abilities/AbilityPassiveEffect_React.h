#pragma once

#include "battle/abilities/AbilityPassiveEffect.h"

namespace corvane {

struct AbilitySecondaryEffect;
struct EffectProcMod;

/// A passive that waits for something to happen and then does something to units. Its kinds say what they wait for.
/// Each reaction starts the cooldown of its ability.
struct AbilityPassiveEffect_React : AbilityPassiveEffect {
  std::int32_t critCount = 0;
  std::int32_t killCount = 0;
  bool selfOnly = true;  ///< only what happens to its owner; of attacks and healing, what the owner does
  bool excludeSelf = false;
  bool activeWhenDead = false;
  AttackPhase phaseRestrict = AttackPhase::Hit;
  std::string floatyTextStr;
  std::int32_t maxUses = 100000;
  std::int32_t maxUsesPerTurn = 100;
  std::int32_t reactThreshold = 1;  ///< events that it takes
  float missedProcBonus = 0;        ///< to the chance, after each failed roll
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

  /// One more event has come: whether there were enough, and the roll succeeds.
  bool IsDue(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
             AttackRecord* record) const;
  /// What a reaction costs.
  void Spend(PassiveUse& use) const;
  /// Reacts, when it is due, on the units that it picks.
  void trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
               AttackPacket* packet, Show& show, AttackRecord* record) const;
  /// The same with the record of the action under way.
  void trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
               AttackPacket* packet, Show& show) const;
  /// Whom a free attack strikes that it gives; null leaves the choice to the AI.
  virtual BattleEntity* TargetOfFreeAttack(BattleEntity* attacker, BattleEntity& target) const;

 private:
  bool React(PassiveUse& use, const AbilitySecondaryEffect& effect, MissionInstance& mission, BattleEntity* attacker,
             BattleEntity& target, BattleEntity& unit, AttackPacket* packet, Show& show, AttackRecord* record) const;
};

}  // namespace corvane

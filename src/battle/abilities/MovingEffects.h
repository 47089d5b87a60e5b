#pragma once

#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/effects/EffectFilter.h"
#include "gamedata/StatType.h"

namespace corvane {

class Ability;
class CombatEffect;

// Effects that act on units directly instead of through the packet.

/// Moves up to `data1` debuffs to enemies: those of the target if it is an ally, otherwise those of the attacker.
struct AbilitySecondaryEffect_DebuffTransfer final : AbilitySecondaryEffect {
  std::string hitEvent;   ///< event in the attacker's animation at which it is shown
  EffectText buffFilter;  ///< limits the types
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override { return 10; }

 private:
  void FindReceivers(const BattleEntity& attacker, BattleEntity& target, const MissionInstance& mission,
                     std::vector<BattleEntity*>& receivers) const;
};

/// Copies up to `data1` effects of the target to its allies. With target data, to itself ("self") or to its enemies.
struct AbilitySecondaryEffect_DuplicateEffect final : AbilitySecondaryEffect {
  std::string hitEvent;
  std::int32_t duplicateCharCount = 100;
  EffectFilter effects;  ///< can also be "last_stolen"
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override { return 10; }

 private:
  void FindReceivers(BattleEntity& target, const MissionInstance& mission, std::vector<BattleEntity*>& receivers) const;
  bool IsMeant(const CombatEffect& effect) const;
};

/// Removes up to `data1` effects of the target and replaces each with others.
struct AbilitySecondaryEffect_TransmuteEffects final : AbilitySecondaryEffect {
  EffectFilter effects;  ///< a list limits the types; neutral effects need no flag
  Rules<AbilitySecondaryEffect> TransmuteResults;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;

 private:
  bool IsMeant(const CombatEffect& effect) const;
  void GiveResults(BattleEntity&, BattleEntity&, Ability*, MissionInstance&, Show&, AttackRecord&) const;
};

/// Affects all units of its target group without a roll.
struct GroupEffect : AbilitySecondaryEffect {
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;

 protected:
  virtual void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity& attacker, Show& show) const = 0;
};

/// Gives all units the same fraction of health.
struct AbilitySecondaryEffect_NormalizeHP final : GroupEffect {
 protected:
  void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&, Show& show) const override;
};

struct AbilitySecondaryEffect_NormalizeInit final : GroupEffect {
 protected:
  void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity& attacker, Show& show) const override;
};

struct AbilitySecondaryEffect_NormalizeStat final : GroupEffect {
  StatType statToNormalize = StatType::None;
  void Describe(Fields& f) override;

 protected:
  void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&, Show&) const override;
};

/// Prevents units from being resurrected.
struct AbilitySecondaryEffect_SoulCut final : GroupEffect {
 protected:
  void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&, Show&) const override;
};

}  // namespace corvane

#pragma once

#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/effects/EffectFilter.h"
#include "gamedata/StatType.h"

namespace corvane {

class Ability;
class CombatEffect;

// Entries that do their work on the units themselves.

/// Moves up to `data1` debuffs of an ally, or else of the attacker, to enemies.
struct AbilitySecondaryEffect_DebuffTransfer final : AbilitySecondaryEffect {
  std::string hitEvent;   ///< of the attacker's animation, when it is seen
  EffectText buffFilter;  ///< only these types
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override { return 10; }

 private:
  void FindReceivers(const BattleEntity& attacker, BattleEntity& target, const MissionInstance& mission,
                     std::vector<BattleEntity*>& receivers) const;
};

/// Copies up to `data1` effects of the target to units of its side, to itself ("self") or to its enemies, as the
/// target data say.
struct AbilitySecondaryEffect_DuplicateEffect final : AbilitySecondaryEffect {
  std::string hitEvent;
  std::int32_t duplicateCharCount = 100;
  EffectFilter effects;  ///< or "last_stolen"
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override { return 10; }

 private:
  void FindReceivers(BattleEntity& target, const MissionInstance& mission, std::vector<BattleEntity*>& receivers) const;
  bool IsMeant(const CombatEffect& effect) const;
};

/// Removes up to `data1` effects of the target and gives it others for each.
struct AbilitySecondaryEffect_TransmuteEffects final : AbilitySecondaryEffect {
  EffectFilter effects;  ///< with a list only its types; neutral ones always count
  Rules<AbilitySecondaryEffect> TransmuteResults;
  void Describe(Fields& f) override;
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;
  bool useAimBlock() const override { return true; }
  std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const override;

 private:
  bool IsMeant(const CombatEffect& effect) const;
  void GiveResults(BattleEntity&, BattleEntity&, Ability*, MissionInstance&, Show&, AttackRecord&) const;
};

/// Does something to the whole group that its targetting names, without a roll.
struct GroupEffect : AbilitySecondaryEffect {
  bool apply(BattleEntity&, BattleEntity&, AttackPacket&, MissionInstance&, Show&, AttackRecord&) const override;

 protected:
  virtual void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity& attacker, Show& show) const = 0;
};

/// All get the same part of their health.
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

/// Nothing resurrects them any more.
struct AbilitySecondaryEffect_SoulCut final : GroupEffect {
 protected:
  void ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&, Show&) const override;
};

}  // namespace corvane

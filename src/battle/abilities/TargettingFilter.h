#pragma once

#include "battle/abilities/Targetting.h"
#include "battle/effects/EffectFilter.h"
#include "gamedata/StatType.h"

namespace corvane {

class BattleEntity;

/// Reduces a list of units to the valid targets of an action.
struct TargettingFilter : Rule {
  bool ignoreTaunt = false;
  bool ignoreStealth = false;
  bool aiOnly = false;
  void Describe(Fields& f) override;

  void filterTargets(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker, bool isAI,
                     const BattleEntity* target = nullptr) const {
    if (isAI || !aiOnly) Narrow(possibles, attacker, target);
  }

 protected:
  virtual void Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker,
                      const BattleEntity* target) const = 0;
};
extern const Kinds<TargettingFilter> targettingFilterKinds;

/// If an awake enemy taunts, only taunting enemies can be targeted.
struct TargettingFilter_EnemiesTaunting final : TargettingFilter {
 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity& attacker, const BattleEntity*) const override;
};

/// Keeps at least one enemy if all are hidden.
struct TargettingFilter_RemoveStealthedEnemies final : TargettingFilter {
 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity& attacker, const BattleEntity*) const override;
};

struct TargettingFilter_Standard : TargettingFilter {
  enum class DeadFilter : std::int32_t { All, AliveOnly, DeadOnly };

  Targetting filter = Targetting::Enemy;
  DeadFilter deadFilter = DeadFilter::AliveOnly;
  void Describe(Fields& f) override;

 protected:
  void Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker,
              const BattleEntity* target) const override {
    NarrowTo(filter, possibles, attacker, target);
  }
  void NarrowTo(Targetting group, std::vector<BattleEntity*>&, const BattleEntity& attacker,
                const BattleEntity* target) const;
};

/// Abilities have no target yet when they are aimed. Groups named after the target mean all enemies.
struct AbilityTargettingFilter_Standard final : TargettingFilter_Standard {
  bool IsBad() const;

 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity& attacker, const BattleEntity*) const override;
};

/// Effects have no enemy of their own, so here it means the target.
struct CombatEffectTargettingFilter_Standard final : TargettingFilter_Standard {
 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity& attacker, const BattleEntity* target) const override;
};

struct AbilityTargettingFilter_ByAIName final : TargettingFilter_Standard {
  std::string aiName;
  void Describe(Fields& f) override;

 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity&, const BattleEntity*) const override;
};

struct AbilityTargettingFilter_RequireNumberOfEffects final : TargettingFilter_Standard {
  std::int32_t minCount = -1;
  std::int32_t maxCount = -1;
  EffectFilter effects;
  void Describe(Fields& f) override;

 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity&, const BattleEntity*) const override;
};

struct AbilityTargettingFilter_RequireSpecificEffect final : TargettingFilter_Standard {
  EffectType effect = EffectType::None;
  bool allowRevert = false;  ///< if nobody has the effect, use the standard filter
  void Describe(Fields& f) override;

 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity&, const BattleEntity*) const override;
};

/// Keeps only the unit with the highest or lowest value of a stat.
struct AbilityTargettingFilter_SortByStatValue final : TargettingFilter_Standard {
  StatType stat = StatType::Aim;
  Compare compare = Compare::GreaterThan;
  void Describe(Fields& f) override;

 protected:
  void Narrow(std::vector<BattleEntity*>&, const BattleEntity&, const BattleEntity*) const override;
};

}  // namespace corvane

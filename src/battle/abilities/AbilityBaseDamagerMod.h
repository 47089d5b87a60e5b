#pragma once

#include "battle/abilities/AbilityBaseDamager.h"
#include "battle/abilities/StatComparison.h"
#include "battle/abilities/Targetting.h"
#include "battle/effects/EffectFilter.h"

namespace corvane {

class Ability;
class AttackRecord;
class MissionInstance;
class Show;
struct EffectProcMod;

/// Changes the packet of a hit before it is evaluated, for example its power or critical chance. Three kinds change the
/// number of hits, their target or the cooldown instead.
struct AbilityBaseDamagerMod : Rule {
  std::string tag;
  std::int32_t critCount = 0;  ///< 1 or more: only for critical hits
  std::int32_t killCount = 0;
  bool artifactRequired = false;
  float proc = 1;
  float upgradeMin = 0;
  float minHitsForProc = 0;  ///< first hit that can be modified
  float maxHitsForProc = 100;
  Rules<EffectProcMod> mods;
  void Describe(Fields& f) override;

  struct Hit {
    MissionInstance& mission;
    BattleEntity& attacker;
    BattleEntity& target;
    std::int32_t number;  ///< 0 outside of an ability's hits
    AttackPacket& packet;
    AttackRecord& record;
    Show& show;
  };
  virtual void apply(const Hit&) const {}

  /// The hits of one use of an ability.
  struct Course {
    Ability& ability;
    const std::int32_t ownHits;  ///< number of hits of the base damager
    std::int32_t hits;
  };
  /// Called before a hit. Returns its target, or null to keep the current one.
  virtual BattleEntity* chooseTarget(MissionInstance&, BattleEntity& /*target*/) const { return nullptr; }
  virtual void afterHit(const Hit&, Course&) const {}

  bool ActsOnHit(std::int32_t number) const {
    return static_cast<float>(number) >= minHitsForProc && static_cast<float>(number) <= maxHitsForProc;
  }

 protected:
  /// Returns the sum of its modifiers, each without its decimals.
  float WholeMods(const Hit& hit) const;
};
extern const Kinds<AbilityBaseDamagerMod> baseDamagerModKinds;

struct AbilityBaseDamagerMod_AddMoreHits final : AbilityBaseDamagerMod {
  std::int32_t hits = 1;
  float maxExtraHits = 1;
  bool capAtOriginalHits = true;  ///< additional hits do not add further ones
  void Describe(Fields& f) override;
  void afterHit(const Hit& hit, Course& course) const override;
};

/// Hits a random unit of the target's team.
struct AbilityBaseDamagerMod_RandomHitsMod final : AbilityBaseDamagerMod {
  BattleEntity* chooseTarget(MissionInstance& mission, BattleEntity& target) const override;
};

struct AbilityBaseDamagerMod_ShortenCooldown final : AbilityBaseDamagerMod {
  std::int32_t amt = 1;
  void Describe(Fields& f) override;
  void afterHit(const Hit& hit, Course& course) const override;
};

/// Adds its values once or multiplied by a weight, which units or a whole team determine. Most kinds only define this
/// weight.
struct AbilityBaseDamagerMod_Standard : AbilityBaseDamagerMod {
  enum class Team { None, All, Attacker, Target, Other };

  float critMod = 0;
  float damageMod = 0;
  float armorPenetration = 0;
  float lifesteal = 0;
  std::int32_t aoe = 0;
  Team targetTeam = Team::None;  ///< team whose living units are weighed; None uses the target
  bool useMult = false;          ///< multiply by the weight instead of adding once
  void Describe(Fields& f) override;
  void apply(const Hit& hit) const override;

 protected:
  /// Checks chance, critical hit, kill, artifact and number of the hit.
  bool ShouldApplyMod(const Hit& hit) const;
  virtual float Weigh(const Hit&, BattleEntity& /*unit*/) const { return 1; }

 private:
  float Weight(const Hit& hit) const;
};

/// Adds a fraction of the damage that the action has done.
struct AbilityBaseDamagerMod_BasedOnDamage final : AbilityBaseDamagerMod_Standard {
  void apply(const Hit& hit) const override;
};

struct AbilityBaseDamagerMod_Standard_Artifact final : AbilityBaseDamagerMod_Standard {
  TargetChar targetChar = TargetChar::Target;
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

/// Adds power for the counter of one of the attacker's passives, and can reset the counter.
struct AbilityBaseDamagerMod_Standard_BasedOnCounter final : AbilityBaseDamagerMod_Standard {
  std::string counterType;
  bool consumeCounter = true;
  float primaryScalingFactor = 1;
  void Describe(Fields& f) override;
  void apply(const Hit& hit) const override;
};

struct AbilityBaseDamagerMod_Standard_BasedOnEffect final : AbilityBaseDamagerMod_Standard {
  TargetChar targetChar = TargetChar::Target;
  EffectType effect = EffectType::None;
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

/// Counts the effects applied during this action.
struct AbilityBaseDamagerMod_Standard_BasedOnEffect_Landed final : AbilityBaseDamagerMod_Standard {
  TargetChar targetChar = TargetChar::Target;
  EffectType effect = EffectType::None;
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

/// Adds a fraction of the action's healing.
struct AbilityBaseDamagerMod_Standard_BasedOnInstantHealing final : AbilityBaseDamagerMod_Standard {
  float primaryScalingFactor = 1;
  void Describe(Fields& f) override;
  void apply(const Hit& hit) const override;
};

struct AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects final : AbilityBaseDamagerMod_Standard {
  TargetChar targetChar = TargetChar::Target;
  EffectFilter effects;
  float baseCount = 0;
  float countMult = 1;
  float countMin = 0;
  float countMax = 100;
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

struct AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects_Landed final : AbilityBaseDamagerMod_Standard {
  EffectFilter effects;
  EffectType effect = EffectType::None;  ///< count only this effect, if set
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

struct AbilityBaseDamagerMod_Standard_BasedOnStat final : AbilityBaseDamagerMod_Standard, StatComparison {
  void Describe(Fields& f) override;

 protected:
  float Weigh(const Hit& hit, BattleEntity& unit) const override;
};

/// Grows with each use in the battle.
struct AbilityBaseDamagerMod_Standard_BasedOnUses final : AbilityBaseDamagerMod_Standard {
  float primaryScalingFactor = 1;
  float primaryScaleMax = 5;
  void Describe(Fields& f) override;
  void apply(const Hit& hit) const override;
};

struct AbilityBaseDamagerMod_Standard_DamageScaleOnStat final : AbilityBaseDamagerMod_Standard {
  PowerOfStats power;
  void Describe(Fields& f) override;
  void apply(const Hit& hit) const override;
};

}  // namespace corvane

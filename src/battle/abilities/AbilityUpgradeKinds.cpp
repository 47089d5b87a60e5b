/*
 * Defines the upgrades that can be applied to an ability and the table that lists them by name.
 * Each type reads its numbers in Describe, offers a label and a number through caption, and
 * overrides just those Change hooks whose rules it touches: ChangeAbility gets the whole prepared
 * ability, the other hooks get one rule at a time. The hooks are const, so applying an upgrade
 * leaves the upgrade itself unaltered. Apart from the two cooldown kinds, which subtract, upgrades
 * add to what is already there, so several of them stack.
 */
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/PreparedAbility.h"
#include "battle/abilities/ReactivePassiveEffects.h"
#include "battle/abilities/SecondaryEffects.h"
#include "battle/abilities/StatPassiveEffects.h"
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

/// Changes the rule if it is of this kind.
template <class Kind, class Base, class Change>
void If(Base& rule, Change&& change) {
  // The pointer form of dynamic_cast yields null for a rule of another kind, so such a rule passes
  // through unchanged and without a message. A class derived from Kind matches as well.
  if (auto* const it = dynamic_cast<Kind*>(&rule)) change(*it);
}

/// Cuts off after two decimals.
float Short(float value) { return std::trunc(value * 100) / 100; }
// Turns a fraction into whole percent, cutting toward zero: 0.25 gives 25, and 0.125 gives 12
// rather than 13. Short keeps the fraction instead, so 0.125 becomes 0.12.
std::int64_t Percent(float value) { return static_cast<std::int64_t>(value * 100); }

// Extends the effect lists of an ability instead of raising numbers in rules that are already
// there.
struct AddEffects final : AbilityUpgrade {
  Rules<AbilitySecondaryEffect> HitEffects;
  Rules<AbilitySecondaryEffect> PreHitEffects;
  Rules<AbilitySecondaryEffect> PreDamagerEffects;
  Rules<AbilitySecondaryEffect> SecondaryEffects;
  Rules<AbilityPassiveEffect> PassiveEffects;

  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    // These four lists share secondaryEffectKinds, so a kind of effect can be written in each of
    // them. What differs is when AbilityUse applies the list.
    f.List({"hit_effects", "HitEffectBinders"}, HitEffects, secondaryEffectKinds);
    f.List({"prehit_effects", "PreHitEffectBinders"}, PreHitEffects, secondaryEffectKinds);
    f.List({"predamager_effects", "PreDamagerEffectBinders"}, PreDamagerEffects, secondaryEffectKinds);
    f.List({"secondary_effects", "SecondaryEffectBinders"}, SecondaryEffects, secondaryEffectKinds);
    f.List({"passive_effects", "PassiveEffectBinders"}, PassiveEffects, passiveEffectKinds);
  }
  Caption caption() const override { return {"", 0}; }
  void ChangeAbility(PreparedAbility& ability, const std::string&) const override {
    // Added effects go behind the ability's own, and AbilityUse applies a list from front to back.
    // With two hit effects of its own and one added, the ability has three, and the added one acts
    // last.
    const auto append = [](auto& rules, const auto& further) {
      rules.insert(rules.end(), further.begin(), further.end());
    };
    append(ability.PreDamagerEffects, PreDamagerEffects);
    append(ability.PreHitEffects, PreHitEffects);
    append(ability.HitEffects, HitEffects);
    append(ability.SecondaryEffects, SecondaryEffects);
    // An ability may hold no list of passives at all. One is created only when there is something
    // to put in, because code such as HealthThreshold below takes a missing list to mean that
    // there are no passives.
    if (!PassiveEffects.empty())
      append(ability.PassiveEffects ? *ability.PassiveEffects : ability.PassiveEffects.emplace(), PassiveEffects);
  }
};

/// Base of both kinds that shorten cooldowns.
struct ShorterWait : AbilityUpgrade {
  // Turns taken off per application. Both derived kinds read it from the same field and show it as
  // a whole number.
  std::int32_t amt = 1;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f("amt", amt);
  }

 protected:
  // Takes the counter by reference, so each derived kind picks the one to shorten. A counter of 4
  // with an amt of 1 becomes 3. A counter below 1 is left as it is, and the fault is logged with
  // the names of the ability and its owner.
  void Shorten(std::int32_t& turns, const std::string& fault, const PreparedAbility& ability,
               const std::string& owner) const {
    if (turns >= 1)
      turns -= amt;
    else
      Logger::Error(fault + " (like basic attacks)", Logger::LocalAndRemote,
                    {{"ability", ability.Name}, {"character", owner}});
  }
};

struct CooldownReduce final : ShorterWait {
  Caption caption() const override { return {"ability_upgrade_name_cooldown_reduce", std::int64_t{amt}}; }
  void ChangeAbility(PreparedAbility& ability, const std::string& owner) const override {
    Shorten(ability.Cooldown, "AbilityUpgrade_CooldownReduce cannot be applied to abilities that have no cooldown",
            ability, owner);
  }
};

// Works on initialCooldown and leaves Cooldown alone, so this kind and CooldownReduce can both be
// applied to one ability without touching each other's value.
struct InitialCooldownReduce final : ShorterWait {
  Caption caption() const override { return {"ability_upgrade_name_initial_cooldown_reduce", std::int64_t{amt}}; }
  void ChangeAbility(PreparedAbility& ability, const std::string& owner) const override {
    Shorten(ability.initialCooldown,
            "AbilityUpgrade_InitialCooldownReduce cannot be applied to abilities that have no initial cooldown",
            ability, owner);
  }
};

// Raises the power scaling and the armor penetration of a standard base damager. All three numbers
// are added in one change, so a single upgrade can raise several of them.
struct Damager final : AbilityUpgrade {
  float primaryScalingFactor = 0;
  float secondaryScalingFactor = 0;
  float armorPenetration = 0;

  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"primary_scale", "primaryScalingFactor"}, primaryScalingFactor, 0.5f);
    f({"secondary_scale", "secondaryScalingFactor"}, secondaryScalingFactor);
    f({"armor_penetration", "armorPenetration"}, armorPenetration);
  }
  Caption caption() const override {
    // There is room for one number only, and armor penetration goes first. After that the
    // secondary factor is shown just when the primary one is exactly 0: factors of 0 and 0.25 show
    // 0.25, while 0.5 and 0.25 show 0.5.
    if (armorPenetration > 0) return {"ability_upgrade_name_armor_penetration", Short(armorPenetration)};
    const bool isSecondary = primaryScalingFactor == 0 && secondaryScalingFactor > 0;
    return {"ability_upgrade_name_damager", isSecondary ? secondaryScalingFactor : primaryScalingFactor};
  }
  void ChangeAbility(PreparedAbility& ability, const std::string& owner) const override {
    // The return value tells whether there was a standard damager for the lambda to change. With
    // another sort of damager nothing is added, and the warning is the only trace.
    const bool isChanged = ability.ChangeDamager([this](AbilityBaseDamager_Standard& damager) {
      damager.power.primaryScalingFactor += primaryScalingFactor;
      damager.power.secondaryScalingFactor += secondaryScalingFactor;
      damager.armorPenetration += armorPenetration;
    });
    if (!isChanged)
      Logger::Warning(
          "AbilityUpgrade_DamageScale cannot be applied to base damagers that are not AbilityBaseDamager_Standard ",
          Logger::LocalAndRemote, {{"character", owner}});
  }
};

// Adds hits to the damager itself. AbilityUse reads that number as the ability's own hits, so hits
// gained here do not count as extra ones and do not start ExtraHitsAnim.
struct DamagerHits final : AbilityUpgrade {
  std::int32_t hits = 1;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f("hits", hits);
  }
  Caption caption() const override { return {"ability_upgrade_name_damager_hits", std::int64_t{hits}}; }
  void ChangeAbility(PreparedAbility& ability, const std::string& owner) const override {
    if (!ability.ChangeDamager([this](AbilityBaseDamager_Standard& damager) { damager.hits += hits; }))
      Logger::Warning(
          "AbilityUpgrade_DamagerHits cannot be applied to base damagers that are not AbilityBaseDamager_Standard ",
          Logger::LocalAndRemote, {{"character", owner}});
  }
};

// Raises the modifiers that accompany a damager rather than the damager itself, which is why it
// overrides ChangeDamagerMod where Damager overrides ChangeAbility.
struct DamagerModStandard final : AbilityUpgrade {
  float critMod = 0;
  float damageMod = 0;
  float armorPenetration = 0;
  float procMod = 0;

  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"crit_mod", "critMod"}, critMod);
    f({"damage_mod", "damageMod"}, damageMod);
    f({"armor_penetration", "armorPenetration"}, armorPenetration);
    f({"proc", "procMod"}, procMod);
  }
  Caption caption() const override {
    // The first positive value in this order becomes the caption, and the damage bonus is shown if
    // there is none. The choice affects the text only: ChangeDamagerMod considers all four values.
    if (armorPenetration > 0) return {"ability_upgrade_name_armor_penetration", Short(armorPenetration)};
    if (critMod > 0) return {"ability_upgrade_name_crit_chance", Short(critMod)};
    if (procMod > 0) return {"ability_upgrade_name_proc_chance", Short(procMod)};
    return {"ability_upgrade_name_damager", Short(damageMod)};
  }
  void ChangeDamagerMod(AbilityBaseDamagerMod& rule) const override {
    If<AbilityBaseDamagerMod_Standard>(rule, [this](AbilityBaseDamagerMod_Standard& mod) {
      // Damage and crit are raised only on a modifier that already has some, so an upgrade cannot
      // give it a bonus of a new sort. With 0.25 for both, a modifier holding a damageMod of 0.5
      // and a critMod of 0 ends at 0.75 and 0. Armor penetration and proc are added without such a
      // condition.
      if (mod.damageMod > 0) mod.damageMod += damageMod;
      if (mod.critMod > 0) mod.critMod += critMod;
      mod.armorPenetration += armorPenetration;
      mod.proc += procMod;
    });
  }
};

/// Kinds that add a single number.
struct ScaleUpgrade : AbilityUpgrade {
  // The derived kind decides which field this is added to. DamageReductionScale and Phoenix do not
  // share this base, as they read their factor under other field names.
  float scalingFactor = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"scale", "scalingFactor"}, scalingFactor);
  }
};

// Adds to data1 of whatever secondary effect it is given, without testing the kind, so the meaning
// of the number depends on the effect.
struct Data1 final : ScaleUpgrade {
  Caption caption() const override { return {"", Percent(scalingFactor)}; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override { effect.data1 += scalingFactor; }
};

/// Also applies to bombs and stat damage.
struct DirectDamage final : ScaleUpgrade {
  Caption caption() const override { return {"ability_upgrade_name_direct_damage", Short(scalingFactor)}; }
  // Overridden to true here and in EffectDuration and ProcChance. The other kinds in this table
  // keep the answer of the base class.
  bool reachesPassives() const override { return true; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override {
    If<AbilitySecondaryEffect_DirectDamage>(effect, [this](auto& damage) { damage.scalingFactor += scalingFactor; });
  }
};

// Unlike Data1, this keeps to leech effects, although both change the same field.
struct Leech final : ScaleUpgrade {
  Caption caption() const override { return {"ability_upgrade_name_leech", Short(scalingFactor)}; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override {
    If<AbilitySecondaryEffect_Leech>(effect, [this](auto& leech) { leech.data1 += scalingFactor; });
  }
};

struct HealScale final : ScaleUpgrade {
  Caption caption() const override { return {"ability_upgrade_name_heal_scale", Short(scalingFactor)}; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override {
    // One factor serves healing and leeching, but the two keep their strength in different fields.
    // With a factor of 0.25, a heal at 1.0 becomes 1.25 and a leech at 0.25 becomes 0.5.
    If<AbilitySecondaryEffect_Heal>(effect, [this](auto& heal) { heal.scalingFactor += scalingFactor; });
    If<AbilitySecondaryEffect_Leech>(effect, [this](auto& leech) { leech.data1 += scalingFactor; });
  }
};

struct ShieldScale final : ScaleUpgrade {
  Caption caption() const override { return {"ability_upgrade_name_shield_scale", Short(scalingFactor)}; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override {
    If<AbilitySecondaryEffect_Shield>(effect, [this](auto& shield) { shield.scalingFactor += scalingFactor; });
  }
};

struct StatBuff final : ScaleUpgrade {
  Caption caption() const override { return {"", Percent(scalingFactor)}; }
  void ChangePassive(AbilityPassiveEffect& passive) const override {
    // Both kinds of passive keep their share in perc, yet each needs its own cast to reach it.
    // Passives of other kinds stay as they are.
    If<AbilityPassiveEffect_StatBuff>(passive, [this](auto& buff) { buff.perc += scalingFactor; });
    If<AbilityPassiveEffect_StatMod>(passive, [this](auto& mod) { mod.perc += scalingFactor; });
  }
};

struct DamageReductionScale final : AbilityUpgrade {
  float scalingFactor = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"amt", "scalingFactor"}, scalingFactor);
  }
  Caption caption() const override { return {"ability_upgrade_name_damage_reduction_scale", Short(scalingFactor)}; }
  void ChangePassive(AbilityPassiveEffect& passive) const override {
    If<AbilityPassiveEffect_DamageReduction>(passive, [this](auto& reduction) { reduction.amount += scalingFactor; });
  }
};

struct Phoenix final : AbilityUpgrade {
  float scalingFactor = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"heal_scale", "scalingFactor"}, scalingFactor);
  }
  Caption caption() const override { return {"ability_upgrade_name_phoenix", Short(scalingFactor)}; }
  void ChangePassive(AbilityPassiveEffect& passive) const override {
    If<AbilityPassiveEffect_Phoenix>(passive, [this](auto& phoenix) { phoenix.healthPerc += scalingFactor; });
  }
};

// Lengthens secondary effects, applied modifiers and passives by the same whole number, without
// testing their kind. A duration of 2 with a durationMod of 1 becomes 3.
struct EffectDuration final : AbilityUpgrade {
  std::int32_t durationMod = 1;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"amt", "durationMod"}, durationMod);
  }
  Caption caption() const override { return {"ability_upgrade_name_effect_duration", std::int64_t{durationMod}}; }
  bool reachesPassives() const override { return true; }
  // No other kind in this table overrides this answer.
  bool reachesTransmuted() const override { return true; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override { effect.duration += durationMod; }
  void ChangeApplyMod(EffectApplyMod& mod) const override { mod.duration += durationMod; }
  void ChangePassive(AbilityPassiveEffect& passive) const override { passive.duration += durationMod; }
};

// Moves the threshold of rules that have one. They sit in three places, hence the three hooks:
// damager modifiers, the proc modifiers inside a secondary effect, and damage reduction passives.
struct EffectThreshold final : AbilityUpgrade {
  float amt = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"amt", "amtF"}, amt);
  }
  Caption caption() const override { return {"ability_upgrade_name_effect_threshold", Short(amt)}; }
  void ChangeDamagerMod(AbilityBaseDamagerMod& rule) const override {
    If<AbilityBaseDamagerMod_Standard_BasedOnStat>(rule, [this](auto& mod) { mod.thresholdScalingFactor += amt; });
  }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override {
    // The threshold belongs to the nested proc modifiers and not to the effect, so each of them is
    // visited, and those of another kind are passed over.
    ChangeEach(effect.procMods, effectProcModKinds, [this](EffectProcMod& rule) {
      If<EffectProcMod_BasedOnStat>(rule, [this](auto& mod) { mod.thresholdScalingFactor += amt; });
    });
  }
  void ChangePassive(AbilityPassiveEffect& passive) const override {
    If<AbilityPassiveEffect_DamageReduction>(passive, [this](auto& it) { it.thresholdScalingFactor += amt; });
  }
};

/// Ignores tags.
struct HealthThreshold final : AbilityUpgrade {
  float threshold = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f("threshold", threshold);
  }
  Caption caption() const override { return {"ability_upgrade_name_health_threshold", threshold}; }
  void ChangeAbility(PreparedAbility& ability, const std::string&) const override {
    // This kind overrides ChangeAbility and walks the passives itself instead of waiting for
    // ChangePassive. It has to leave early without a list, since the next statement dereferences
    // it.
    if (!ability.PassiveEffects) return;
    ChangeEach(*ability.PassiveEffects, passiveEffectKinds, [this](AbilityPassiveEffect& passive) {
      If<AbilityPassiveEffect_HealthThreshold>(passive, [this](auto& it) { it.healthThreshold += threshold; });
    });
  }
};

// Raises chances in four sorts of rule. Three of them keep the chance in proc, while a proc
// modifier keeps it in mod. A damager modifier raised from 0.75 by 0.25 reaches 1, and from there
// on AbilityUse lets it act without rolling.
struct ProcChance final : AbilityUpgrade {
  float chance = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"amt", "chance"}, chance);
  }
  Caption caption() const override { return {"ability_upgrade_name_proc_chance", Short(chance)}; }
  bool reachesPassives() const override { return true; }
  void ChangeDamagerMod(AbilityBaseDamagerMod& mod) const override { mod.proc += chance; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override { effect.proc += chance; }
  void ChangeApplyMod(EffectApplyMod& mod) const override { mod.proc += chance; }
  void ChangeProcMod(EffectProcMod& mod) const override { mod.mod += chance; }
};

// Raises the number of units that a secondary effect asks for. AbilityUse hands targetCount to
// getTargets, so a count of 2 with a mod of 1 requests 3.
struct TargetCount final : AbilityUpgrade {
  std::int32_t mod = 0;
  void Describe(Fields& f) override {
    AbilityUpgrade::Describe(f);
    f({"scale", "mod"}, mod);
  }
  Caption caption() const override { return {"", std::int64_t{mod}}; }
  void ChangeEffect(AbilitySecondaryEffect& effect) const override { effect.targetCount += mod; }
};

}  // namespace

// The types above live in an unnamed namespace, so other code reaches them through this table, and
// a new kind needs an entry here. The text need not resemble the type: base_damager stands for
// Damager and duration for EffectDuration. The numbers run from 0 to 18 without gaps or repeats.
const Kinds<AbilityUpgrade> upgradeKinds = {Kind<AddEffects>{"addeffects", 0},
                                            Kind<CooldownReduce>{"cooldownreduce", 1},
                                            Kind<DamageReductionScale>{"damagereduction", 2},
                                            Kind<Damager>{"base_damager", 3},
                                            Kind<DamagerHits>{"damagerhits", 4},
                                            Kind<DamagerModStandard>{"base_damager_mod", 5},
                                            Kind<Data1>{"data1", 6},
                                            Kind<DirectDamage>{"directdamage", 7},
                                            Kind<EffectDuration>{"duration", 8},
                                            Kind<EffectThreshold>{"effectthreshold", 9},
                                            Kind<HealScale>{"healscale", 10},
                                            Kind<HealthThreshold>{"health_threshold", 11},
                                            Kind<InitialCooldownReduce>{"initialcooldownreduce", 12},
                                            Kind<Leech>{"leech", 13},
                                            Kind<Phoenix>{"phoenix", 14},
                                            Kind<ProcChance>{"procchance", 15},
                                            Kind<ShieldScale>{"shieldscale", 16},
                                            Kind<StatBuff>{"statbuff", 17},
                                            Kind<TargetCount>{"targetcount", 18}};

}  // namespace corvane

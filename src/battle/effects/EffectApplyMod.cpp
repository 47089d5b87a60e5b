/*
 * Changes the effect request inside an attack packet, adding to its numbers, duration and texts,
 * and can add aim to the packet itself. The shared apply() tests criticals, kills and chance, then
 * asks the virtual Check() for two amounts, or for nothing if the kind's condition fails. Simple
 * kinds return the configured data1 and data2 as they are, while scaled kinds compute both from a
 * damage total, a stat, a number of uses or a number of effects. The table at the end ties each
 * kind to a name and a number.
 */
#include "battle/effects/EffectApplyMod.h"

#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {

void EffectApplyMod::Describe(Fields& f) {
  f("proc", proc);
  f({"crit_count", "critCount"}, critCount);
  f({"kill_count", "killCount"}, killCount);
  f("tag", tag);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f({"force_crit", "forceCrit"}, forceCrit);
  f("data1", data1);
  f("data2", data2);
  f("duration", duration);
  f("aim", aim);
  DescribeText(f, "str1", str1);
  DescribeText(f, "str2", str2);
}

void EffectApplyMod::apply(BattleEntity* attacker, BattleEntity& target, AttackPacket& packet,
                           const AttackRecord* record) const {
  // One critical hit and one kill fulfil any required number.
  if (critCount >= 1 && (!record || record->totalCrits() < 1)) return;
  if (killCount >= 1 && (!record || record->totalKills() < 1)) return;
  // A proc of 1 or more takes no random number. Below that, the roll must be under proc: with
  // 0.25, a roll of 0.25 already fails. The roll comes before Check(), so it is used up even if
  // the condition then fails; moving it would shift all later rolls of a battle.
  if (proc < 1 && proc <= Random::rollPercent()) return;

  // The selected unit may be null, so each kind that reads it must test it first.
  const auto amounts = Check({attacker, getCharacter(targetChar, attacker, &target, record), packet, record});
  if (!amounts) return;
  // A reference, so the changes stay in the packet and the numbers of several modifiers add up.
  EffectRequest& effect = packet.effect;
  effect.data1 += amounts->data1;
  effect.data2 += amounts->data2;
  effect.forceCrit = forceCrit;
  effect.duration += duration;
  // Aim goes to the packet's stats, not into the effect request.
  if (aim != 0) packet.addToStatValue(StatType::Aim, aim);
  // The comma is added even if the first text is empty.
  if (!str1.IsEmpty()) effect.str1 = effect.str1.With(str1);
  // Unlike the first text, this one gets no leading comma: an empty text becomes "b", while "a"
  // becomes "a,b".
  if (!str2.IsEmpty()) effect.str2 = effect.str2.IsEmpty() ? str2 : effect.str2.With(str2);
}

namespace {

struct EffectApplyMod_Artifact final : EffectApplyMod {
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.character || !now.character->IsArtifactEquipped) return {};
    return Amounts{data1, data2};
  }
};

struct EffectApplyMod_BasedOnCharacterLevel final : EffectApplyMod {
  std::int32_t minLevel = 1;
  void Describe(Fields& f) override {
    EffectApplyMod::Describe(f);
    f({"min_level", "minLevel"}, minLevel);
  }
  // Looks at the attacker whatever targetChar selects. A level equal to minLevel is enough.
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.attacker || now.attacker->Level() < minLevel) return {};
    return Amounts{data1, data2};
  }
};

struct EffectApplyMod_BasedOnEffect final : EffectApplyMod {
  EffectType effect = EffectType::None;
  void Describe(Fields& f) override {
    EffectApplyMod::Describe(f);
    f("effect", effect);
  }
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.character || !now.character->hasEffectOfType(effect)) return {};
    return Amounts{data1, data2};
  }
  // Values the added duration at 15 points per unit, so a duration of 2 scores 30. There is no
  // record to consult here, so any selection other than the attacker is treated as the target.
  std::int32_t evaluateTarget(const BattleEntity& attacker, const BattleEntity& target) const override {
    return (targetChar == TargetChar::Attacker ? attacker : target).hasEffectOfType(effect) ? 15 * duration : 0;
  }
};

struct EffectApplyMod_BasedOnEffectLanded final : EffectApplyMod {
  EffectType effect = EffectType::None;
  void Describe(Fields& f) override {
    EffectApplyMod::Describe(f);
    f("effect", effect);
  }
  // Asks the record of the action, not the effects the unit carries now. A unit without an entry
  // in the record fails.
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.character || !now.record) return {};
    const AttackRecord::HeroAttackEntry* entry = now.record->getEntryFor(*now.character);
    if (!entry || entry->landedEffectOfTypeCount(effect) < 1) return {};
    return Amounts{data1, data2};
  }
};

/// Adds numbers that depend on the battle.
struct ScaledApplyMod : EffectApplyMod {
  struct Scale {
    float scale = 0;
    float min = 0;
    float max = 1;
    // Limits apply after scaling. With a scale of 0.5 and limits 0 and 1, a value of 1 gives 0.5
    // and a value of 6 gives 3, cut to 1.
    float Of(float value) const {
      const float scaled = value * scale;
      return scaled < min ? min : scaled > max ? max : scaled;
    }
  };
  Scale scale1;
  Scale scale2;
  void Describe(Fields& f) override {
    EffectApplyMod::Describe(f);
    f({"data1_scale", "data1Scale"}, scale1.scale);
    f({"data1_min", "data1Min"}, scale1.min);
    f({"data2_scale", "data2Scale"}, scale2.scale);
    f({"data2_min", "data2Min"}, scale2.min);
    DescribeLimits(f);
  }
  // Separate from Describe() so that a derived kind can describe the maximums in its own way.
  virtual void DescribeLimits(Fields& f) {
    f({"data1_max", "data1Max"}, scale1.max, 0);
    f({"data2_max", "data2Max"}, scale2.max, 0);
  }
  // Both amounts come from the same value, each with its own scale and limits; the configured
  // data1 and data2 are not used.
  Amounts Scaled(float value) const { return {scale1.Of(value), scale2.Of(value)}; }
};

struct EffectApplyMod_BasedOnDamage final : ScaledApplyMod {
  // A missing record counts as no damage and does not cancel the modifier: the amounts become 0
  // within their limits, and apply() still adds the duration, texts and aim.
  std::optional<Amounts> Check(const Situation& now) const override {
    return Scaled(now.record ? static_cast<float>(now.record->totalDamage()) : 0);
  }
};

struct EffectApplyMod_BasedOnStat final : ScaledApplyMod {
  StatType targetStat = StatType::None;
  void Describe(Fields& f) override {
    ScaledApplyMod::Describe(f);
    f({"target_stat", "targetStat"}, targetStat);
  }
  std::optional<Amounts> Check(const Situation& now) const override {
    // Without a unit the fixed amounts apply unscaled, whereas the other kinds that need a unit
    // cancel the modifier.
    if (!now.character) return Amounts{data1, data2};
    return Scaled(now.character->getStatValue(targetStat));
  }
};

struct EffectApplyMod_BasedOnUses final : ScaledApplyMod {
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.packet.ability) return {};
    return Scaled(static_cast<float>(now.packet.ability->uses));
  }
};

struct CountingApplyMod : ScaledApplyMod {
  EffectFilter counted;
  float baseCount = 0;
  // Added once for each matching effect: a base of 1 and a multiplier of 2 give 7 for three
  // effects, before scaling.
  float countMult = 1;
  void Describe(Fields& f) override {
    ScaledApplyMod::Describe(f);
    counted.Describe(f);
    f({"base_count", "baseCount"}, baseCount);
    f({"count_mult", "countMult"}, countMult);
  }
};

struct EffectApplyMod_BasedOnNumberOfEffects final : CountingApplyMod {
  // Counts what the unit carries at this moment. Persistent effects are left out even if the
  // filter accepts their type.
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.character) return {};
    float total = baseCount;
    for (const CombatEffect* effect : now.character->Effects())
      if (!effect->persistent && counted.Has(effect->type)) total += countMult;
    return Scaled(total);
  }
};

struct EffectApplyMod_BasedOnEffectLandedCount final : CountingApplyMod {
  /// JSON records of this kind do not have these fields.
  void DescribeLimits(Fields& f) override {
    f({"data1_max", ""}, scale1.max);
    f({"data2_max", ""}, scale2.max);
  }
  std::optional<Amounts> Check(const Situation& now) const override {
    if (!now.character || !now.record) return {};
    const AttackRecord::HeroAttackEntry* entry = now.record->getEntryFor(*now.character);
    // No entry cancels the modifier, but an entry without matching effects still yields baseCount,
    // scaled.
    if (!entry) return {};
    float total = baseCount;
    for (const AttackRecord::EffectEntry& effect : entry->effectEntries)
      if (effect.HasLanded() && counted.Has(effect.effectType)) total += countMult;
    return Scaled(total);
  }
};

}  // namespace

// Each name and number occurs once. The kinds ending in "_landed" read the action's record, while
// their namesakes read the effects a unit carries.
const Kinds<EffectApplyMod> effectApplyModKinds = {
    Kind<EffectApplyMod>{"standard", 0},
    Kind<EffectApplyMod_Artifact>{"artifact", 1},
    Kind<EffectApplyMod_BasedOnCharacterLevel>{"basedonlevel", 2},
    Kind<EffectApplyMod_BasedOnDamage>{"basedondamage", 3},
    Kind<EffectApplyMod_BasedOnEffect>{"basedoneffect", 4},
    Kind<EffectApplyMod_BasedOnEffectLanded>{"basedoneffect_landed", 5},
    Kind<EffectApplyMod_BasedOnEffectLandedCount>{"basedoneffectcount_landed", 6},
    Kind<EffectApplyMod_BasedOnNumberOfEffects>{"basedoneffectcount", 7},
    Kind<EffectApplyMod_BasedOnStat>{"basedonstat", 8},
    Kind<EffectApplyMod_BasedOnUses>{"basedonuses", 9}};

}  // namespace corvane

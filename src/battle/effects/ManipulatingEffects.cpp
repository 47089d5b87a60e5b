/*
 * Implements effects that change, remove, steal or hand out other effects. Most derive from
 * ManipulatingEffect, whose start runs the base start, calls Manipulate, and shows a visual and
 * refreshes the carrier if that reports a change. Stealing and random effects have their own
 * start, since the first involves two units and the second creates effects instead of altering
 * them. The removing effects collect candidates with a filter and then take them one at a time.
 * The scoring functions use similar filters, so units with nothing to change score 0.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

bool IsBuff(const CombatEffect& effect) {
  return CombatEffect::getEffectPolarity(effect.type) == EffectPolarity::Positive;
}
bool IsDebuff(const CombatEffect& effect) {
  return CombatEffect::getEffectPolarity(effect.type) == EffectPolarity::Negative;
}

/// Changes the carrier's effects that its first text lists, or all of them.
class ManipulatingEffect : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Final, so that subclasses put their work into Manipulate and cannot skip the refresh.
  // Manipulate may just set durations to 0 and leave the rest to EffectsDirty.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) final {
    CombatEffect::start(mission, show, record);
    if (!Manipulate(mission, show, record)) return;
    ShowVisual(show, *target, EffectVisual::GenericBuff);
    target->EffectsDirty(mission, show);
  }

 protected:
  /// Returns false if nothing changed.
  virtual bool Manipulate(MissionInstance& mission, Show& show, AttackRecord* record) = 0;
  bool Lists(const CombatEffect& effect) const { return made.str1.IsEmpty() || made.str1.TypeSet().Has(effect.type); }
  // Drops the fraction toward zero: 2.9 counts as 2 and -1.5 as -1.
  std::int32_t Count() const { return TruncateToInt32(value_); }
};

class CombatEffect_AlterBuffDuration final : public ManipulatingEffect {
 public:
  using ManipulatingEffect::ManipulatingEffect;

 private:
  // Serves lengthening and shortening alike; the sign of Count() decides. The result is not
  // clamped, so 2 turns with a count of -3 become -1.
  bool Manipulate(MissionInstance&, Show&, AttackRecord*) override {
    for (CombatEffect* effect : target->Effects())
      if (IsBuff(*effect) && Lists(*effect)) effect->duration += Count();
    return true;
  }
};

/// The second number limits how many effects are visited, including buffs; 0 means all.
class CombatEffect_AlterDebuffDuration final : public ManipulatingEffect {
 public:
  using ManipulatingEffect::ManipulatingEffect;

 private:
  bool Manipulate(MissionInstance&, Show&, AttackRecord*) override {
    // Shortening takes its turns from the requested duration, not from value_: a made.duration of
    // 2 gives a change of -2.
    const std::int32_t change = type == EffectType::ShortenDebuffDuration ? -made.duration : Count();
    const EffectPolarity polarity = getEffectPolarity(type);
    // Keeps the deadly countdowns listed below out of two cases: a negative effect that adds
    // turns, and a positive one that removes them. A bomb is thus neither put off by a harmful
    // effect nor brought closer by a helpful one.
    const bool sparesFatal =
        polarity == EffectPolarity::Negative ? change >= 1 : polarity == EffectPolarity::Positive && change < 0;
    const std::int32_t limit = TruncateToInt32(made.data2);
    std::int32_t seen = 0;
    for (CombatEffect* effect : target->Effects()) {
      // With a limit of 2 and the order buff, spared bomb, debuff, debuff, the buff counts as 1,
      // the bomb does not count, the first debuff is changed as number 2, and the last one stays
      // as it was.
      if (limit != 0 && seen >= limit) break;
      if (IsDebuff(*effect)) {
        static const EffectTypes fatal = {EffectType::Bomb, EffectType::DeathSentence,
                                          EffectType::DeathSentenceEmpowered, EffectType::DeathSentenceSoulCut,
                                          EffectType::DeathSentenceSoulCutEmpowered};
        // The continue also skips the counter, so spared and unlisted debuffs do not use up the
        // limit.
        if ((sparesFatal && fatal.Has(effect->type)) || !Lists(*effect)) continue;
        effect->duration += change;
      }
      ++seen;
    }
    return true;
  }
};

/// The unit that applied it steals buffs from its carrier.
class CombatEffect_BuffSteal final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    BattleEntity* thief = attacker;
    // Without an attacker there is nobody to receive the buffs, so the carrier keeps them.
    if (!thief) return;
    EffectPicks candidates(*target, [](const CombatEffect& it) { return it.isTransferable() && IsBuff(it); });
    // Stops early if the candidates run out: with a value_ of 3 and one stealable buff, one is
    // taken.
    for (std::int32_t left = TruncateToInt32(value_); left >= 1; --left) {
      CombatEffect* stolen = candidates.Take();
      if (!stolen) break;
      // The copy is made before the purge, while the original is still in force.
      CombatEffect* copy = stolen->clone(mission, *thief);
      stolen->purgeEffect(mission, thief, record, show, EffectType::BuffSteal);
      // If no copy could be made, the carrier has still lost the buff and it counts toward the
      // number stolen.
      if (!copy) continue;
      // A copy starts only if the thief's own effects accept it. The record keeps just the last
      // accepted copy, as each one overwrites the field.
      if (thief->addEffect(mission, thief, *copy, show, record)) {
        copy->start(mission, show, record);
        if (record) record->lastEffectPurgedTransferredOrStolen = copy;
      }
      copy->fresh = true;
    }
    // Both units changed, so both are refreshed, once and after the loop.
    thief->EffectsDirty(mission, show);
    target->EffectsDirty(mission, show);
  }
};

class CombatEffect_BuffStrip final : public ManipulatingEffect {
 public:
  using ManipulatingEffect::ManipulatingEffect;

 private:
  // Returns false if no buff was taken, which makes start skip the visual and the refresh.
  bool Manipulate(MissionInstance& mission, Show& show, AttackRecord* record) override {
    EffectPicks candidates(*target,
                           [this](const CombatEffect& it) { return it.isPurgeable() && IsBuff(it) && Lists(it); });
    bool isAny = false;
    for (std::int32_t left = Count(); left >= 1; --left) {
      CombatEffect* stripped = candidates.Take();
      if (!stripped) break;
      // Goes through purgeEffect and names the cause, in contrast to NeutralStrip, which just sets
      // the duration to 0.
      stripped->purgeEffect(mission, attacker, record, show, EffectType::PurgedBuff);
      isAny = true;
    }
    return isAny;
  }
};

/// Removes any effects without notifying other rules.
class CombatEffect_NeutralStrip final : public ManipulatingEffect {
 public:
  using ManipulatingEffect::ManipulatingEffect;

 private:
  bool Manipulate(MissionInstance&, Show&, AttackRecord*) override {
    // Filters by the list alone: polarity and isPurgeable are not checked, so this also reaches
    // effects that BuffStrip and Purify leave in place.
    EffectPicks candidates(*target, [this](const CombatEffect& it) { return Lists(it); });
    for (std::int32_t left = Count(); left >= 1; --left)
      if (CombatEffect* stripped = candidates.Take()) stripped->duration = 0;
    return true;
  }
};

class CombatEffect_Purify final : public ManipulatingEffect {
 public:
  using ManipulatingEffect::ManipulatingEffect;

 private:
  bool Manipulate(MissionInstance& mission, Show& show, AttackRecord* record) override {
    // The counterpart of BuffStrip for debuffs. It reports a change even if none was found, so the
    // visual appears in any case.
    EffectPicks candidates(*target,
                           [this](const CombatEffect& it) { return it.isPurgeable() && IsDebuff(it) && Lists(it); });
    for (std::int32_t left = Count(); left >= 1; --left)
      if (CombatEffect* purged = candidates.Take())
        purged->purgeEffect(mission, attacker, record, show, EffectType::PurgedDebuff);
    return true;
  }
};

/// Applies random effects from a list. Its number is their count.
class CombatEffect_RandomEffect final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    std::vector<EffectType> types = made.str1.Types();
    // Types without a kind are removed before drawing, so they cannot use up a draw. The remaining
    // ones are still applied after the error is logged.
    if (std::erase_if(types, [](EffectType listed) { return !EffectKind::Of(listed); }) > 0)
      Logger::Error("'" + made.str1.Text() + "' contains an unknown effect", Logger::LocalAndRemote);
    // The chosen effects inherit this effect's duration and its caresAboutDisenchant flag; just
    // the type differs from one draw to the next.
    EffectRequest request = {.duration = duration, .caresAboutDisenchant = caresAboutDisenchant};
    // The check for an empty list protects Random::Index and also ends the loop when the count
    // exceeds the list: 3 draws from 2 types apply 2.
    for (std::int32_t left = TruncateToInt32(value_); left >= 1 && !types.empty(); --left) {
      const auto pick = types.begin() + static_cast<std::ptrdiff_t>(Random::Index(types.size()));
      request.type = *pick;
      // Drawn types leave the list, so a type comes up twice only if it is listed twice. A refused
      // effect still uses up its draw.
      types.erase(pick);
      GiveEffect(mission, attacker, *target, request, show, record);
    }
    // The effect has done its work once the others are given, so it ends itself.
    End(mission, show);
  }
};

// The test is a template argument, so each use yields a plain function that fits into the
// constexpr table.
template <auto test>
std::int32_t ScoreOfAny(const EffectScoring& it) {
  return std::ranges::any_of(it.target.Effects(), [](const CombatEffect* effect) { return test(*effect); }) ? 10 : 0;
}
// Repeats the filter of BuffSteal; the two should change together, or units would be rated for
// buffs that cannot be stolen.
bool IsStealable(const CombatEffect& effect) { return effect.isTransferable() && IsBuff(effect); }
// Matches the filter of BuffStrip apart from its list of types, which is not considered here.
bool IsStrippable(const CombatEffect& effect) { return effect.isPurgeable() && IsBuff(effect); }
// Each debuff raises the score by 1 above a base of 10, so 3 debuffs give 13. Debuffs that cannot
// be purged count as well.
std::int32_t ScorePurify(const EffectScoring& it) {
  if (IsCursed(it.target)) return 0;
  const auto count =
      std::ranges::count_if(it.target.Effects(), [](const CombatEffect* effect) { return IsDebuff(*effect); });
  return count == 0 ? 0 : static_cast<std::int32_t>(count) + 10;
}

using enum EffectType;
// Several types share a class: the sign or the type decides between extending and shortening, and
// the text alone decides what RandomBuff and RandomDebuff hand out.
constexpr EffectKind manipulatingKinds[] = {
    Effect<CombatEffect_AlterBuffDuration>(ExtendBuffDuration, ScoreOfAny<IsBuff>, Copy::None, {.duration = instant}),
    Effect<CombatEffect_AlterBuffDuration>(ShortenBuffDuration, ScoreOfAny<IsBuff>, Copy::None,
                                           {.traits = Lowers, .duration = instant}),
    Effect<CombatEffect_AlterDebuffDuration>(ExtendDebuffDuration, ScoreOfAny<IsDebuff>, Copy::None,
                                             {.duration = instant}),
    Effect<CombatEffect_AlterDebuffDuration>(ShortenDebuffDuration, ScoreOfAny<IsDebuff>, Copy::None,
                                             {.duration = instant}),
    Effect<CombatEffect_BuffSteal>(BuffSteal, ScoreOfAny<IsStealable>, Copy::None, {.duration = 0}),
    Effect<CombatEffect_BuffStrip>(BuffStrip, ScoreOfAny<IsStrippable>, Copy::None, {.duration = 0}),
    Effect<CombatEffect_NeutralStrip>(NeutralStrip, nullptr, Copy::None,
                                      {.traits = NeverCritical, .duration = 0, .carried = BuffStrip}),
    Effect<CombatEffect_Purify>(Purify, ScorePurify, Copy::None, {.duration = instant}),
    Effect<CombatEffect_RandomEffect>(RandomBuff, ScoreDebuff, Copy::None),
    Effect<CombatEffect_RandomEffect>(RandomDebuff, ScoreDebuff, Copy::None)};

}  // namespace

// constinit makes the compiler reject any initializer that would run at startup, so the table is
// ready before other static objects are built.
constinit const EffectKinds manipulatingEffects = manipulatingKinds;

}  // namespace corvane

/*
 * Kills units, prevents their resurrection and marks them as targets. A death sentence does its
 * work in finish when it runs out, while the soul cut, the check for marks and the debug effects
 * act in start. A death mark uses both start, to clear the other marks of the team, and tick, to
 * move to a defender. The mark check is what places a new mark if the team has none.
 */
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/BattleDetail.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

/// Its carrier dies when the effect expires.
class CombatEffect_DeathSentence : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  /// A further one is only accepted if it expires earlier.
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // Unlike the base class, this does not expire the present sentence when it accepts another, so
    // both remain. With 3 turns left, a sentence of 2 turns is accepted and one of 3 is refused.
    return effect.type == type ? effect.duration < duration : CombatEffect::allowEffect(mission, effect, show);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    // A purged sentence spares its carrier.
    if (purged) return;
    show.FloatyText(*target, FloatyTextType::Status, "combat_death_sentence");
    // The report takes the carrier's current HP as the damage done, so it must be made before the
    // kill.
    if (BattleDetail detail; ReportBattleDetail_Effect(detail)) mission.ReportBattleDetail(detail);
    // Soul cut forbids resurrection here, so the ban is already in place when the unit is killed.
    BeforeDeath();
    mission.killCharacter(*target, nullptr, show, record);
  }
  bool ReportBattleDetail_Effect(BattleDetail& detail) const override {
    // As long as turns remain, no damage has been done and there is nothing to count.
    if (duration >= 1) return false;
    detail = {BattleDetail::Type::DamageDone, TruncateToInt64(target->HP()), attacker, target, "Death Sentence"};
    return true;
  }

 private:
  virtual void BeforeDeath() {}
};

/// Its carrier cannot be resurrected.
class CombatEffect_DeathSentenceSoulCut final : public CombatEffect_DeathSentence {
 public:
  using CombatEffect_DeathSentence::CombatEffect_DeathSentence;

 private:
  void BeforeDeath() override { target->allowResurrect = false; }
};

/// Prevents a dead unit from being resurrected.
class CombatEffect_SoulCut final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Living units are not affected, because this does not wait for a later death.
    if (isDisenchanted() || !target->Dead) return;
    target->allowResurrect = false;
    show.UpdateHP(*target);
  }
};

/// Marks a target for the AI. Only one unit per team can have it. It moves to a unit that protects the carrier.
class CombatEffect_DeathMark final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    for (BattleEntity* unit : mission.getEntitiesFromTeam(target->teamType, false, true)) {
      // The carrier is searched too, so an older mark on the same unit also goes. Excluding this
      // effect itself keeps the new mark alive.
      const EffectPicks others(*unit, [this](const CombatEffect& it) { return it.type == type && &it != this; });
      for (CombatEffect* other : others) other->duration = 0;
      if (others.begin() != others.end()) unit->EffectsDirty(mission, show);
    }
  }
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    BattleEntity* defender = DefenderOf(*target);
    if (!defender) return;
    // The copy must be made before End clears the duration, because clone passes on the remaining
    // turns. The result is used without a null check, which relies on the table giving DeathMark a
    // copy rule other than Copy::None.
    defender->AppendEffect(*clone(mission, *defender));
    defender->EffectsDirty(mission, show);
    End(mission, show);
  }
};

/// Marks a unit if nobody in the team is marked: the last one that taunts, otherwise its target.
class CombatEffect_DeathMarkCheck final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Set before the loop, because the loop can return early and the check must expire in that
    // case too.
    duration = 0;
    BattleEntity* marked = target;
    for (BattleEntity* unit : mission.getEntitiesFromTeam(target->teamType, false, true)) {
      if (unit->hasEffectOfType(EffectType::DeathMark)) return;
      // A later taunting unit replaces an earlier one, and the search goes on because a unit after
      // it may already carry a mark.
      if (unit->hasEffectOfType(EffectType::Taunt)) marked = unit;
    }
    // A duration above 49 shows no number on the icon, so this mark appears without a countdown at
    // first.
    CombatEffect& mark = factory(mission, attacker, *marked, {.type = EffectType::DeathMark, .duration = 100});
    marked->addEffect(mission, attacker, mark, show, record);
    mark.start(mission, show, record);
  }
};

class CombatEffect_DEBUG_InstantKill final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Skips the base class, so no visual is shown and no stat change is reported. The attacker is
  // passed on to the kill, whereas a death sentence passes null.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    mission.killCharacter(*target, attacker, show, record);
  }
};

class CombatEffect_DEBUG_EndBattle final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show&, AttackRecord*) override { mission.instantWinBattle(true); }
};

using enum EffectType;
// Without Stacks the sentences count as exclusive, but for two of the same type their own
// allowEffect decides.
constexpr EffectKind::Details sentence = {.traits = TicksFirst};
// DeathMark needs Stacks, because the base class would otherwise refuse a new mark shorter than
// the one on the same unit. Its start removes the old one instead.
constexpr EffectKind deathKinds[] = {
    Effect<CombatEffect_DeathSentence>(DeathSentence, Always<1>, Copy::Values, sentence),
    Effect<CombatEffect_DeathSentence>(DeathSentenceEmpowered, Always<1>, Copy::Values, sentence),
    Effect<CombatEffect_DeathSentenceSoulCut>(DeathSentenceSoulCut, Always<1>, Copy::Values, sentence),
    Effect<CombatEffect_DeathSentenceSoulCut>(DeathSentenceSoulCutEmpowered, Always<1>, Copy::Values, sentence),
    Effect<CombatEffect_SoulCut>(SoulCut, nullptr, Copy::None, {.duration = instant}),
    Effect<CombatEffect_DeathMark>(DeathMark, nullptr, Copy::Values, {.traits = Stacks}),
    Effect<CombatEffect_DeathMarkCheck>(DeathMarkCheck, nullptr, Copy::None, {.traits = Stacks}),
    Effect<CombatEffect_DEBUG_InstantKill>(DEBUG_InstantKill, Always<1000>, Copy::None, {.duration = instant}),
    Effect<CombatEffect_DEBUG_EndBattle>(DEBUG_EndBattle, Always<1000>, Copy::None, {.duration = instant})};

}  // namespace

constinit const EffectKinds deathEffects = deathKinds;

}  // namespace corvane

/*
 * Restricts or redirects what units can do: lose turns, be forced to attack someone, draw attacks
 * or hide. Some kinds act through overridden hooks, while Confuse, Silence and Amnesia use the
 * plain base class and merely mark their carrier for rules elsewhere. Effects that end early set
 * their duration to 0 and call EffectsDirty on the carrier, directly or through End. The score
 * functions tell the AI how much an effect is worth on a target, and the table at the end joins
 * types, classes, scores and copy rules.
 */
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

class CombatEffect_Stun : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    show.PlayAnimation(*target, "stunned");
    show.SetStunned(*target, true);
    CombatEffect::start(mission, show, record);
  }
  bool turnAllowed(MissionInstance&, Show&) override { return false; }
};

// Takes the animation, the stunned display and the lost turns from the stun, and adds waking up.
class CombatEffect_Sleep final : public CombatEffect_Stun {
 public:
  using CombatEffect_Stun::CombatEffect_Stun;
  /// Every hit wakes its carrier, regardless of the remaining duration.
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    // These damage types are exceptions and leave the carrier asleep. Without them, a damage over
    // time effect on the same unit would end the sleep at its first tick.
    if (IsTick(packet.damageType) || packet.damageType == DamageType::Sleep ||
        packet.damageType == DamageType::SleepPercHp)
      return;
    show.PlayAnimation(*target, "idle");
    End(mission, show);
  }
};

/// Its carrier must attack the unit that applied it.
class CombatEffect_Provoke final : public CombatEffect {
 public:
  // The provoker is kept apart from the attacker because it can change later, while the attacker
  // stays the unit that applied this effect.
  explicit CombatEffect_Provoke(const EffectMaking& making) : CombatEffect(making), provoker(attacker) {}
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show& show) override {
    if (&deceased == provoker) End(mission, show);
  }
  // Suppose A's provocation has 3 turns left and B provokes for 1 turn. The base class refuses the
  // new effect because it is shorter, but the carrier now has to attack B for the remaining 3
  // turns. The cast relies on the table, which creates both provoke types with this class.
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // The last provoker is attacked, even if this effect remains because it lasts longer.
    if (effect.type == type) provoker = static_cast<CombatEffect_Provoke&>(effect).provoker;
    return CombatEffect::allowEffect(mission, effect, show);
  }
  BattleEntity* provoker;

 private:
  // Copy::Values passes no applier, so without this a copied provocation would have nobody to be
  // attacked.
  void CopyValues(EffectRequest&, BattleEntity*& applier) const override { applier = provoker; }
};

class CombatEffect_Taunt final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    // Stealth is expired before the taunt starts, so that a unit does not draw attacks and hide at
    // the same time.
    if (CombatEffect* stealth = target->getEffectOfType(EffectType::Stealth)) {
      stealth->duration = 0;
      target->EffectsDirty(mission, show);
    }
    CombatEffect::start(mission, show, record);
  }
};

class CombatEffect_Berserk final : public CombatEffect {
 public:
  // The base class already applied the crit factor to value_ because of the Scales trait, but
  // knows nothing of the other two shares, so they get it here. With a crit bonus of 0.2, a power
  // share of 0.5 becomes 0.6 and a crit share of 0.1 becomes 0.12.
  explicit CombatEffect_Berserk(const EffectMaking& making)
      : CombatEffect(making),
        damageReduction(EffectShare(making.mission, "berserkBuff_damageReductionPerc") * CritFactor()),
        crit(EffectShare(making.mission, "berserkBuff_critPerc") * CritFactor()) {}
  void AddStats(StatSums& sums) const override {
    // Power is raised by a factor, while the other two stats get a flat amount.
    sums[StatType::Power].mult += value_;
    sums[StatType::DamageReduction].add += damageReduction;
    sums[StatType::Crit].add += crit;
  }

 private:
  float damageReduction;
  float crit;
};

MaterialVFXDataBlock Material(std::string name, bool revertOnComplete) {
  MaterialVFXDataBlock block;
  block.name = std::move(name);
  block.revertOnComplete = revertOnComplete;
  return block;
}

/// Hides its carrier while any other unit of its team is visible.
class CombatEffect_Stealth final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void AddStats(StatSums& sums) const override { sums[StatType::CritResist].add += value_; }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // The check can end the effect at once, if the carrier has no visible teammate. The duration
    // is therefore tested again below, or the unit would look hidden after being revealed.
    checkForBreak(mission, show);
    static const MaterialVFXDataBlock hidden = Material("character_stealth_mat", false);
    if (duration >= 1) show.Play(*target, *target, hidden);
  }
  void stageBegin(MissionInstance& mission, int, Show& show, StageBeginPhase phase) override {
    // Starting again repeats the check for visible teammates and plays the hidden material again.
    if (phase == StageBeginPhase::Buffs) start(mission, show, nullptr);
  }
  void characterDied(MissionInstance& mission, BattleEntity&, BattleEntity*, Show& show) override {
    // Any death can matter, because the deceased may have been the last visible teammate.
    checkForBreak(mission, show);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    static const MaterialVFXDataBlock seen = Material("", true);
    show.Play(*target, *target, seen);
  }

 private:
  // Looks for a living unit of the same team without stealth and ends the effect if there is none.
  // If A is hidden and B is visible, B's death leaves A alone and reveals it. The duration is set
  // to 0 before anything else happens, so that a further call returns at the first line.
  void checkForBreak(MissionInstance& mission, Show& show) {
    if (duration < 1) return;
    for (const BattleEntity* unit : mission.allCharacters)
      if (BattleEntity::IsSameTeam(unit->teamType, target->teamType) && unit->HP() > 0 &&
          !unit->hasEffectOfType(EffectType::Stealth))
        return;
    duration = 0;
    if (!target->Dead) show.FloatyText(*target, FloatyTextType::Status, "revealed_floaty_text");
    finish(mission, show, nullptr, false);
    target->EffectsDirty(mission, show);
  }
};

// Scores like a usual debuff, unless the target already has the plain or the empowered form. Then
// the fixed score applies, and a negative one steers the AI away from wasting the effect.
template <EffectType plain, EffectType empowered, std::int32_t scoreAgain>
std::int32_t ScoreOnce(const EffectScoring& it) {
  const bool has = it.target.hasEffectOfType(plain) || it.target.hasEffectOfType(empowered);
  return has ? scoreAgain : ScoreDebuff(it);
}
std::int32_t ScoreConfuse(const EffectScoring& it) {
  // A debuff score of 0 takes precedence, so the penalty of -20 is not given to a target on which
  // the effect is worth nothing anyway.
  return ScoreDebuff(it) == 0 ? 0 : ScoreOnce<EffectType::Confuse, EffectType::ConfuseEmpowered, -20>(it);
}
// Amnesia is rated as worthless against units that have no passive abilities.
std::int32_t ScoreAmnesia(const EffectScoring& it) { return it.target.PassiveAbilities.empty() ? 0 : ScoreDebuff(it); }
std::int32_t ScoreTaunt(const EffectScoring& it) {
  if (IsCursed(it.target) || it.target.hasEffectOfType(EffectType::Taunt)) return 0;
  return it.target.EntityType == HeroType::defense ? 30 : 0;
}

using enum EffectType;
constexpr auto ScoreStun = ScoreOnce<Stun, StunEmpowered, -5>;
constexpr auto ScoreSleep = ScoreOnce<Sleep, SleepEmpowered, -5>;
// Stealth has a percentage but no Scales trait, so a critical one gives no more crit resistance
// than a normal one. Amnesia is copied with its carrier as the applier, unlike the other kinds
// here.
constexpr EffectKind controlKinds[] = {
    Effect<CombatEffect_Stun>(Stun, ScoreStun, Copy::Values, {.visual = EffectVisual::Stun}),
    Effect<CombatEffect_Stun>(StunBomb, ScoreStun, Copy::Values, {.visual = EffectVisual::Stun}),
    Effect<CombatEffect_Stun>(StunEmpowered, ScoreStun, Copy::Values, {.visual = EffectVisual::Stun}),
    Effect<CombatEffect_Sleep>(Sleep, ScoreSleep, Copy::Values, {.visual = EffectVisual::Sleep}),
    Effect<CombatEffect_Sleep>(SleepEmpowered, ScoreSleep, Copy::Values, {.visual = EffectVisual::Sleep}),
    Effect<CombatEffect>(Confuse, ScoreConfuse, Copy::Values, {.visual = EffectVisual::Confuse}),
    Effect<CombatEffect>(ConfuseEmpowered, ScoreConfuse, Copy::Values, {.visual = EffectVisual::Confuse}),
    Effect<CombatEffect_Provoke>(Provoke, ScoreDebuff, Copy::Values, {.visual = EffectVisual::Provoke}),
    Effect<CombatEffect_Provoke>(ProvokeEmpowered, ScoreDebuff, Copy::Values, {.visual = EffectVisual::Provoke}),
    Effect<CombatEffect_Taunt>(Taunt, ScoreTaunt, Copy::Values, {.visual = EffectVisual::Taunt}),
    Effect<CombatEffect_Taunt>(TauntEmpowered, ScoreTaunt, Copy::Values, {.visual = EffectVisual::Taunt}),
    Effect<CombatEffect>(Silence, ScoreDebuff, Copy::Values),
    Effect<CombatEffect>(SilenceEmpowered, ScoreDebuff, Copy::Values),
    Effect<CombatEffect_Berserk>(
        Berserk, ScoreBuff, Copy::Values,
        {.percent = "berserkBuff_powerPerc", .traits = Scales, .visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect>(Amnesia, ScoreAmnesia, Copy::OfHolder),
    Effect<CombatEffect_Stealth>(Stealth, ScoreBuff, Copy::Values, {.percent = "stealth_critResistPerc"})};

}  // namespace

constinit const EffectKinds controlEffects = controlKinds;

BattleEntity* ProvokerOf(const CombatEffect& provocation) {
  // The cast is unchecked, so callers must pass an effect of type Provoke or ProvokeEmpowered.
  return static_cast<const CombatEffect_Provoke&>(provocation).provoker;
}

}  // namespace corvane

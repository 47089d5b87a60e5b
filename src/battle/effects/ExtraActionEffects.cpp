/*
 * Gives units actions outside their normal turns: counterattacks, revenge, free attacks, free
 * turns and attacks by allies. Most of the effects react in start or checkDamage and put a
 * SpecialAction in the mission's queue instead of attacking on the spot; Rally queues just a
 * placeholder and uses the ability directly. The counter display and the markers start no action.
 * The score functions rate the effects for the AI, and the table at the end ties each type to its
 * class, score, copy rule and details.
 */
#include "battle/abilities/Ability.h"
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

// Covers actions that need just a type and two units. Effects that also set texts or flags fill in
// a SpecialAction themselves.
void Queue(MissionInstance& mission, SpecialActionType type, BattleEntity& activator, BattleEntity* target) {
  SpecialAction action;
  action.actionType = type;
  action.activator = &activator;
  action.target = target;
  mission.queueSpecialAction(action);
}

class CombatEffect_Counterattack final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // The carrier is the target of the effect, so here it becomes the activator and the unit that
  // hit it the victim. Hits that are counterattacks themselves are ignored, which keeps two
  // carriers from answering each other in turn.
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show&) override {
    if (packet.noReact || packet.isCounterAttack || !packet.attacker || IsIndirect(packet.damageType) ||
        packet.attacker->hasEffectOfType(EffectType::Immutable))
      return;
    Queue(mission, SpecialActionType::Counterattack, *target, packet.attacker);
  }
};

class CombatEffect_CounterAttackInstant final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Roles are the reverse of the class above: the unit that applied the effect strikes the one
  // that received it. Without an applier nothing is queued.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    if (attacker) Queue(mission, SpecialActionType::Counterattack, *attacker, target);
  }
};

/// Shows a counter. A passive sets the number as its duration.
class CombatEffect_CounterDisplay final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Refuses a second effect of its own type, so the counter on display isn't doubled.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override { return effect.type != type; }
  // Leaves out the base tick, as the duration holds the number to show and not the turns left.
  void tick(MissionInstance&, Show&) override {}
};

/// The unit that applied it strikes back at attackers of its carrier.
class CombatEffect_Revenge final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Applier and carrier are different roles here: the applier strikes, the carrier is the one
  // being hit. Hits by either of them are ignored, so neither the applier nor the carrier itself
  // becomes a victim of the revenge.
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show&) override {
    if (packet.noReact || !attacker || !packet.attacker || IsIndirect(packet.damageType) || packet.attacker == target ||
        packet.attacker == attacker)
      return;
    // A zero duration also fails the next test, so a dead applier or carrier ends the effect and
    // queues nothing.
    if (attacker->Dead || target->Dead) duration = 0;
    if (duration > 0) Queue(mission, SpecialActionType::Revenge, *attacker, packet.attacker);
  }
  void tick(MissionInstance& mission, Show& show) override {
    // Set before the base tick, which then already sees an effect that has run out.
    if (!attacker || attacker->Dead || target->Dead) duration = 0;
    CombatEffect::tick(mission, show);
  }
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show& show) override {
    if (&deceased == attacker) End(mission, show);
  }
  // Allows one Revenge per applier; those of other units may exist beside it. A new one from the
  // same applier must last longer: with 2 turns left, one of 2 turns is refused, while one of 3 is
  // accepted and this one is set to run out.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override {
    if (effect.type != type || effect.attacker != attacker) return true;
    if (effect.duration <= duration) return false;
    duration = 0;
    return true;
  }
};

/// Its texts define the attack: another ability, and "sameTarget".
class CombatEffect_FreeAttack final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    SpecialAction action;
    action.actionType = SpecialActionType::FreeAttack;
    action.activator = target;
    // The record may be null, for instance if no attack caused the effect. The action then keeps
    // its default target, as it does without "sameTarget".
    if (record && made.str2.Contains("sameTarget")) action.target = record->originalTarget;
    action.str1 = made.str1;
    action.str2 = made.str2;
    mission.queueSpecialAction(action);
    duration = 0;
  }
};

class CombatEffect_FreeTurn final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    SpecialAction action;
    action.actionType = SpecialActionType::FreeAction;
    action.activator = target;
    // The value "true" in any case switches the text on, and any other value switches it off. An
    // unknown key is logged, but the turn is still granted.
    ForEachSetting(made.str1, [&](std::string_view key, std::string_view value) {
      if (key == "floatyTextEnabled")
        action.floatyTextEnabled = EqualsIgnoringCase(value, "true");
      else
        Logger::Error("invalid free turn key", Logger::LocalAndRemote,
                      {{"key", std::string(key)}, {"value", std::string(value)}});
    });
    mission.queueSpecialAction(action);
    End(mission, show);
  }
};

/// Makes an ally attack immediately. If the target is an ally, it attacks a random enemy. Otherwise another ally
/// attacks the target, or a random unit of its team if the number is 1, or a different one if it is 2.
class CombatEffect_Rally final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // First settles who attacks and who is hit, starting with the effect's target in both roles and
  // replacing one or both. Each choice can fail, in which case the rally does nothing.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    BattleEntity& caster = Applier();
    BattleEntity* ally = target;
    BattleEntity* victim = target;
    if (target->teamType == caster.teamType) {
      if (!IsFree(mission, *target)) return;
      victim = OneOf(mission, MissionInstance::opposingTeam(caster.teamType), [](auto&) { return true; });
    } else {
      // The caster is excluded, so without another free unit on its team there is no attacker.
      ally = OneOf(mission, caster.teamType,
                   [&](const BattleEntity& unit) { return &unit != &caster && IsFree(mission, unit); });
      // With 0 the original target stays the victim. With 1 the draw includes it, and with 2 it
      // doesn't, so the victim is null if no other unit is found.
      const std::int32_t choice = TruncateToInt32(value_);
      if (choice != 0)
        victim =
            OneOf(mission, target->teamType, [&](const BattleEntity& unit) { return choice != 2 || &unit != target; });
    }
    // Also guards the use of the first ability below, as front() needs a list that isn't empty.
    if (!ally || !victim || ally->Abilities.empty()) return;
    Queue(mission, SpecialActionType::Noop, *ally, ally);  // prevents other extra actions in between
    mission.useAbilityOnTarget(*ally->Abilities.front(), *ally, *victim);
    show.FloatyText(*ally, FloatyTextType::Status, "rally_floaty_text");
  }

 private:
  // A unit that already has a special action isn't free, which keeps a rally from giving it
  // another attack on top.
  static bool IsFree(const MissionInstance& mission, const BattleEntity& unit) {
    static const EffectTypes confusions = {EffectType::Confuse, EffectType::ConfuseEmpowered};
    return !unit.IsStunnedOrAsleep() && !unit.HasEffectOfAnyType(confusions) &&
           mission.specialActionForCharacter(unit) == SpecialActionType::None;
  }
  // Picks evenly among the units that pass the test, or returns null if none does; start relies on
  // that null.
  template <class Test>
  static BattleEntity* OneOf(const MissionInstance& mission, TeamType team, Test&& test) {
    std::vector<BattleEntity*> units = mission.getEntitiesFromTeam(team, false, true);
    std::erase_if(units, [&](const BattleEntity* unit) { return !test(*unit); });
    return units.empty() ? nullptr : units[Random::Index(units.size())];
  }
};

/// Marks a unit during an extra attack.
class CombatEffect_Marker final : public CombatEffect {
 public:
  explicit CombatEffect_Marker(const EffectMaking& making) : CombatEffect(making) { fresh = false; }
};

// A unit with Taunt scores 20 instead of 10, and one that already has CounterAttack scores 0.
std::int32_t ScoreCounterattack(const EffectScoring& it) {
  if (it.attacker.hasEffectOfType(EffectType::Cursed) || it.target.hasEffectOfType(EffectType::CursedEmpowered) ||
      it.target.hasEffectOfType(EffectType::CounterAttack))
    return 0;
  return it.target.hasEffectOfType(EffectType::Taunt) ? 20 : 10;
}
std::int32_t ScoreCounterDisplay(const EffectScoring& it) { return IsCursed(it.target) ? 0 : 1000; }
// The order of the tests decides: a boss scores 10000 whatever effects it has, and a Revenge found
// from the same applier gives -1000 before Taunt can add value.
std::int32_t ScoreRevenge(const EffectScoring& it) {
  const BattleEntity& unit = it.target;
  if (unit.IsBoss) return 10000;
  const CombatEffect* revenge = unit.getEffectOfType(EffectType::Revenge);
  if (revenge && revenge->attacker == &it.attacker) return -1000;
  if (IsCursed(unit) || unit.hasEffectOfType(EffectType::Stealth)) return -5;
  if (unit.hasEffectOfType(EffectType::Taunt)) return 30;
  return unit.EntityType == HeroType::defense ? 1 : 0;
}
// Drops the fraction after scaling: a data1 of 0.259 scores 25.
std::int32_t ScoreFreeAttack(const EffectScoring& it) { return TruncateToInt32(it.request.data1 * 100); }

using enum EffectType;
constexpr EffectKind::Details marker = {.traits = NeverCritical};
// The three marker rows share one class and differ just in type. They have no score function.
constexpr EffectKind extraActionKinds[] = {
    Effect<CombatEffect_Counterattack>(CounterAttack, ScoreCounterattack, Copy::Values,
                                       {.visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect_CounterAttackInstant>(CounterAttackInstant, Always<1>, Copy::None, {.duration = instant}),
    Effect<CombatEffect_CounterDisplay>(CounterDisplay, ScoreCounterDisplay, Copy::Values, {.traits = NeverCritical}),
    Effect<CombatEffect_Revenge>(Revenge, ScoreRevenge, Copy::None, {.traits = Stacks, .visual = EffectVisual::Shield}),
    Effect<CombatEffect_FreeAttack>(FreeAttack, ScoreFreeAttack, Copy::None),
    Effect<CombatEffect_FreeTurn>(FreeTurn, ScoreBuff, Copy::None, {.duration = instant}),
    Effect<CombatEffect_Rally>(Rally, ScoreBuff, Copy::None, {.duration = instant}),
    Effect<CombatEffect_Marker>(CounterAttacking, nullptr, Copy::None, marker),
    Effect<CombatEffect_Marker>(FreeAttacking, nullptr, Copy::None, marker),
    Effect<CombatEffect_Marker>(RevengeAttacking, nullptr, Copy::None, marker)};

}  // namespace

// Initialized at compile time, so static objects elsewhere can use it whatever the order of their
// construction.
constinit const EffectKinds extraActionEffects = extraActionKinds;

}  // namespace corvane

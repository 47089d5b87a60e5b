/*
 * Applies effects that act at once on a unit's turn bar or on the cooldowns of its abilities. The
 * initiative effects settle their strength in the constructor and apply it in start, writing
 * through SetInitiative so that the displayed attack order follows the new value. The cooldown
 * effect works on the target's abilities directly. The table near the end ties effect types to
 * these classes, their scoring functions and their traits, and turnBarEffects makes it available
 * outside this namespace.
 */
#include "battle/abilities/Ability.h"
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

constexpr float go = MissionInstance::TURN_GO_THRESHOLD;

// Initiative is held at zero or above here: a unit at 200 that loses 500 ends at 0. The order is
// updated after the write because the show is handed the unit, not the new number.
void SetInitiative(BattleEntity& unit, float initiative, Show& show) {
  unit.SetStatBaseValue(StatType::Initiative, std::max(initiative, 0.0f));
  show.UpdateAttackOrder(unit);
}

/// Changes its target's initiative by a fraction of the whole bar. Very large values mean its end or start.
class CombatEffect_InstantInitiativeMod final : public CombatEffect {
 public:
  explicit CombatEffect_InstantInitiativeMod(const EffectMaking& making) : CombatEffect(making) {
    // The raw value is tested before the critical factor is applied, so a critical hit does not
    // select a forced turn here: 60 with a factor of 2 goes to CheckMod as 120.
    if (value_ > 100)
      value_ = FORCED_TURN_INITIATIVE;
    else if (value_ < -100)
      value_ = FORCED_TURN_LOST_INITIATIVE;
    else
      value_ = target->CheckMod(value_ * CritFactor(), -100, 100);
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Comparing with half of the forced values spares an exact float comparison. Forced values
    // replace the initiative, while others add a share of the full bar: with a threshold of 1000,
    // a unit at 300 and a value of 0.25 end at 550.
    const float initiative = value_ >= FORCED_TURN_INITIATIVE / 2 ? FORCED_TURN_INITIATIVE
                             : value_ <= FORCED_TURN_LOST_INITIATIVE / 2
                                 ? 0
                                 : target->getStatValue(StatType::Initiative) + go * value_;
    SetInitiative(*target, initiative, show);
  }
};

/// Changes its target's initiative by a fraction of its current value.
class CombatEffect_InstantInitiativeModPerc final : public CombatEffect {
 public:
  explicit CombatEffect_InstantInitiativeModPerc(const EffectMaking& making) : CombatEffect(making) {
    // The fraction is limited before CheckMod sees it: -1 empties the bar and 2 triples it. No
    // critical factor is used here.
    value_ = target->CheckMod(std::clamp(value_, -1.0f, 2.0f), -1, 2);
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    const float initiative = target->getStatValue(StatType::Initiative);
    // Scales what the unit already has, so 400 with 0.5 becomes 600, and a unit at 0 stays there.
    SetInitiative(*target, initiative + initiative * value_, show);
  }
};

/// Changes the cooldown of all abilities, or of the one in its first text.
class CombatEffect_CooldownChange final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    const std::int32_t change = TruncateToInt32(value_);
    const bool resets = type == EffectType::CooldownReset;
    bool isAny = false;
    for (const auto& ability : target->Abilities) {
      // An empty text selects all abilities.
      if (!made.str1.IsEmpty() && made.str1 != ability->aiName()) continue;
      // Skipped abilities leave isAny false, so a target without a changeable cooldown gets no
      // floating text.
      if (!ability->allowsCooldownMod || ability->cooldown() <= 0) continue;
      // A reset restores the full waiting time instead of clearing it. Otherwise the sign of the
      // value gives the direction, not the effect type: 2 turns left and a change of -3 give 0.
      ability->cooldownRemaining =
          resets ? ability->cooldown() : std::max(SaturatingAdd(ability->cooldownRemaining, change), 0);
      isAny = true;
    }
    // Resetting a single named ability stays silent even when it succeeded.
    if (!isAny || (resets && !made.str1.IsEmpty())) return;
    show.FloatyText(*target, FloatyTextType::Status,
                    resets                                 ? "combat_cooldown_reset"
                    : type == EffectType::CooldownDecrease ? "combat_cooldown_decreased"
                                                           : "combat_cooldown_increased");
  }
};

// Rates a target by how far it is from its turn. With a threshold of 1000, an initiative of 499
// scores 1000, 500 scores 10 and 1000 scores 0. A cursed target scores 0 whatever its initiative.
std::int32_t ScoreInitiative(const EffectScoring& it) {
  const float initiative = it.target.getStatValue(StatType::Initiative);
  return IsCursed(it.target) ? 0 : initiative < go * 0.5f ? 1000 : initiative < go ? 10 : 0;
}

using enum EffectType;
template <class T>
constexpr EffectKind Moves(EffectType type, EffectTraits traits) {
  return Effect<T>(type, ScoreInitiative, Copy::None,
                   {.traits = static_cast<EffectTraits>(traits | FineVisual),
                    .visual = EffectVisual::VertLines,
                    .duration = instant});
}
// Lowers follows the direction of the number, not the benefit: CooldownDecrease is scored as a
// buff and still carries it.
constexpr EffectKind turnBarKinds[] = {
    Moves<CombatEffect_InstantInitiativeMod>(InitiativeBuff, 0),
    Moves<CombatEffect_InstantInitiativeMod>(InitiativeDebuff, Lowers),
    Moves<CombatEffect_InstantInitiativeModPerc>(InitiativeBuffPerc, 0),
    Moves<CombatEffect_InstantInitiativeModPerc>(InitiativeDebuffPerc, Lowers),
    Effect<CombatEffect_CooldownChange>(CooldownDecrease, ScoreBuff, Copy::None,
                                        {.traits = Lowers, .duration = instant}),
    Effect<CombatEffect_CooldownChange>(CooldownIncrease, ScoreDebuff, Copy::None, {.duration = instant}),
    Effect<CombatEffect_CooldownChange>(CooldownIncreaseNeutral, ScoreDebuff, Copy::None, {.duration = instant}),
    Effect<CombatEffect_CooldownChange>(CooldownReset, ScoreDebuff, Copy::None, {.duration = instant})};

}  // namespace

// With constinit the table is ready before any dynamic initialization runs, so other static
// initializers can read it.
constinit const EffectKinds turnBarEffects = turnBarKinds;

}  // namespace corvane

/*
 * Implements effects that keep other effects or damage away from their carrier. Blocking works
 * through two hooks: allowEffect returns false to refuse a new effect, and checkDamage lowers the
 * damage in the packet before it is dealt. Effects that do not match a blocker's rule go on to the
 * base class, except with Immutable, which refuses everything. IsImmuneTo answers the type-based
 * question without trying to apply an effect.
 */
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectQueries.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

/// Blocks buffs.
class CombatEffect_Cursed final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // An expired curse no longer blocks, and effects that are not curseable pass even if they are
    // positive.
    if (duration < 1 || getEffectPolarity(effect.type) != EffectPolarity::Positive || !effect.isCurseable())
      return CombatEffect::allowEffect(mission, effect, show);
    show.FloatyText(*target, FloatyTextType::Status, "cursed_floaty_text");
    return false;
  }
};

/// Blocks debuffs.
class CombatEffect_Immunity final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // Refuses silently, whereas the curse and the type-based immunity show a floating text.
    if (getEffectPolarity(effect.type) == EffectPolarity::Negative && effect.isCurseable()) return false;
    return CombatEffect::allowEffect(mission, effect, show);
  }
};

class CombatEffect_ImmunityToEffectTypes final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // The blocked types come from the effect's text. Disenchanting suspends the protection without
    // removing the effect.
    if (isDisenchanted() || !made.str1.TypeSet().Has(effect.type))
      return CombatEffect::allowEffect(mission, effect, show);
    show.FloatyText(*target, FloatyTextType::Status, "combat_status_immune");
    return false;
  }
};

/// Blocks all effects and damage.
class CombatEffect_Immutable final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  bool allowEffect(MissionInstance&, CombatEffect&, Show&) override { return false; }
  void checkDamage(MissionInstance&, AttackPacket& packet, Show&) override {
    // Clamps damage to at most 0: 250 becomes 0, while -40 stays as it is.
    packet.actualDamageDealt = std::min(packet.actualDamageDealt, 0.0f);
  }
};

class CombatEffect_Invincibility final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show&) override {
    // The report needs the amount, so it comes before the reset. Amounts of 0 or less are not
    // reported but are still set to 0, unlike in Immutable.
    if (packet.actualDamageDealt > 0) ReportPrevented(mission, packet.actualDamageDealt, "Invincibility");
    packet.actualDamageDealt = 0;
  }
};

// A second invincibility adds nothing and scores 0. A taunting unit gets 30 instead of 10.
std::int32_t ScoreInvincibility(const EffectScoring& it) {
  if (it.target.hasEffectOfType(EffectType::Invincibility)) return 0;
  return it.target.hasEffectOfType(EffectType::Taunt) ? 30 : 10;
}

using enum EffectType;
// Both curse types share one class and therefore block in the same way. The type-based immunity
// copies its texts, because its list of types is stored there.
constexpr EffectKind immunityKinds[] = {
    Effect<CombatEffect_Cursed>(Cursed, ScoreDebuff, Copy::Values),
    Effect<CombatEffect_Cursed>(CursedEmpowered, ScoreDebuff, Copy::Values),
    Effect<CombatEffect_Immunity>(Immunity, ScoreBuff, Copy::Values, {.visual = EffectVisual::BubbleShield}),
    Effect<CombatEffect_ImmunityToEffectTypes>(PassiveImmunityToSpecificEffects, Always<1>, Copy::Texts,
                                               {.traits = Stacks | Persists | NeverCritical}),
    Effect<CombatEffect_Immutable>(Immutable, nullptr, Copy::Values, {.traits = NeverCritical}),
    Effect<CombatEffect_Invincibility>(Invincibility, ScoreInvincibility, Copy::Values,
                                       {.visual = EffectVisual::BubbleShield})};

}  // namespace

constinit const EffectKinds immunityEffects = immunityKinds;

// Looks at the same type list that allowEffect uses. A unit without effects is not immune.
bool IsImmuneTo(const BattleEntity& unit, EffectType type) {
  return std::ranges::any_of(unit.Effects(), [type](const CombatEffect* effect) {
    return effect->type == PassiveImmunityToSpecificEffects && effect->made.str1.TypeSet().Has(type);
  });
}

}  // namespace corvane

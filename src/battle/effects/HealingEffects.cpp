/*
 * Implements healing over time, instant healing, hits that heal, and effects that use up the
 * remaining turns of others at once. Both direct healing effects first run the base start and then
 * ApplyHealSetBonus, which may add a further heal over time to the healed unit. Instant healing
 * can also turn its excess into a shield or initiative. The scoring functions rate targets mainly
 * by their health share or by the effects they carry, and the table at the end joins each effect
 * type to its class and score.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

// Marks a heal over time that came from the set bonus. Its own start calls ApplyHealSetBonus
// again, and without this mark one bonus could trigger the next.
constexpr std::string_view noHOT = "nohot";

/// A healing set can add healing over time when its wearer heals others.
void ApplyHealSetBonus(CombatEffect& healing, MissionInstance& mission, Show& show, AttackRecord* record) {
  BattleEntity* healer = healing.attacker;
  BattleEntity& healed = *healing.target;
  // Healing oneself does not count. The roll is the last condition, so a random number is drawn
  // just for heals that qualify otherwise.
  if (!healer || healer == &healed || healing.made.str1.Contains(noHOT) ||
      healer->EnhancementBonusOfTypeCount(QxEquipment_SetType::heal) < 1 ||
      mission.data->HEAL_HOTS_CHANCE <= Random::rollPercent())
    return;
  const EffectRequest request = {.type = EffectType::HealOverTime,
                                 .str1 = EffectText(noHOT),
                                 .caresAboutDisenchant = healing.caresAboutDisenchant,
                                 .forceCrit = true};
  // The text appears only if the effect was accepted.
  if (GiveEffect(mission, healer, healed, request, show, record))
    show.FloatyText(healed, FloatyTextType::Status, "equipment_set_displayname_heal");
}

class CombatEffect_HealOverTime final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    ApplyHealSetBonus(*this, mission, show, record);
  }
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    // Heals a share of the HP stat: 5,000 with a value_ of 0.1 requests 500 per tick. This follows
    // the base tick, so the tick that uses up the last turn still heals.
    Regenerate(mission, target->getStatValue(StatType::HP) * value_, "Heal Over Time", show);
  }
};

/// Its second number and text define what happens to healing above full health.
class CombatEffect_InstantHeal final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Runs before the amount is known, so the set bonus can be granted even if CheckHealing leaves
    // nothing to heal.
    ApplyHealSetBonus(*this, mission, show, record);
    const BattleEntity& healer = Applier();
    // The healer's boost applies first and the critical factor after it: a value_ of 1,000 with a
    // boost of 1.2 gives 1,200, and an Amp of 1.5 raises that to 1,800.
    float amount = value_ * healer.getStatValue(StatType::HealingOutputBoost);
    const bool isCrit =
        !made.str1.Contains("nocrit") &&
        Random::rollPercent() < healer.getStatValue(StatType::Crit) + healer.getStatValue(StatType::HealingCritBonus);
    if (isCrit) amount *= healer.getStatValue(StatType::Amp);
    // CheckHealing has the last word on the amount. If it leaves 0 or less, nothing is recorded
    // and there is no excess.
    const float heal = target->CheckHealing(mission, amount, show);
    if (heal <= 0) return;
    const std::int64_t healed =
        target->HealDamageWithBattleReport(mission, heal, attacker, "InstantHeal", show, true, isCrit);
    // Fractions are dropped before comparing with the whole number healed, so 1,800.7 does not
    // leave an excess of 0.7. The record receives the full 1,800 even if part of it was above full
    // health.
    const std::int64_t whole = TruncateToInt64(heal);
    if (record) record->addToTotalInstantHealed(*target, whole);
    if (healed < whole && made.data2 > 0) Overheal(mission, static_cast<float>(whole - healed), show, record);
  }

 private:
  // Text other than "shield" or "init" discards the excess. With an excess of 300 and a data2 of
  // 0.5, "shield" gives a shield of 150 for 2 turns; "init" on a unit with an HP stat of 6,000
  // gives 300 / 6,000 * 0.5 = 0.025 initiative.
  void Overheal(MissionInstance& mission, float excess, Show& show, AttackRecord* record) {
    if (made.str2 == "shield") {
      CombatEffect& shield =
          factory(mission, attacker, *target,
                  {.type = EffectType::Shield, .duration = 2, .data1 = std::trunc(excess * made.data2)});
      target->addEffect(mission, attacker, shield, show, record);
    } else if (made.str2 == "init") {
      const float share = excess / target->getStatValue(StatType::HP) * made.data2;
      GiveEffect(mission, attacker, *target, {.type = EffectType::InitiativeBuff, .data1 = share}, show, record);
    }
  }
};

/// Hits heal its carrier instead of damaging it.
class CombatEffect_Damnation final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    // The heal has to come before the damage is cleared, because it is computed from it: a hit of
    // 400 with a value_ of 0.25 requests 100.
    Regenerate(mission, packet.actualDamageDealt * value_, "Damnation HoT", show);
    packet.actualDamageDealt = 0;
  }
};

/// Applies the remaining turns of all effects of a type immediately.
template <EffectType resolved>
class Resolve final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // The effects are collected before any tick runs, so the loop works on a fixed selection
    // rather than on the unit's live list.
    const EffectPicks effects(*target, [](const CombatEffect& effect) { return effect.type == resolved; });
    // Goes from the last effect to the first. Each one ticks until its duration reaches 0, so the
    // loop relies on tick lowering the duration once fresh is cleared. The refresh after the loop
    // then handles the expired effects together.
    for (auto effect = effects.end(); effect != effects.begin();) {
      --effect;
      while ((*effect)->duration > 0) {
        (*effect)->fresh = false;
        (*effect)->tick(mission, show);
      }
    }
    target->EffectsDirty(mission, show);
  }
};

// Rates by health share: below 20% gives 1000, below 50% gives 100, up to 90% gives 10, and above
// that 0. A unit that cannot be healed is worth nothing.
std::int32_t ScoreInstantHeal(const EffectScoring& it) {
  if (it.target.hasEffectOfType(EffectType::HealBlock)) return 0;
  const float health = it.target.getStatValue(StatType::HPPercent);
  return health < 0.2f ? 1000 : health < 0.5f ? 100 : health > 0.9f ? 0 : 10;
}
// Drops off faster than ScoreInstantHeal: a unit at 40% gets 10 instead of 100, and from 50%
// upward 0.
std::int32_t ScoreDamnation(const EffectScoring& it) {
  const float health = it.target.getStatValue(StatType::HPPercent);
  return IsCursed(it.target) ? 0 : health < 0.2f ? 1000 : health < 0.5f ? 10 : 0;
}
// Resolving is pointless on a unit without the matching effect, which therefore scores 0.
template <EffectType type>
std::int32_t ScoreOfHaving(const EffectScoring& it) {
  return it.target.hasEffectOfType(type) ? 10 : 0;
}

using enum EffectType;
constexpr EffectKind healingKinds[] = {
    Effect<CombatEffect_HealOverTime>(HealOverTime, ScoreRegeneration, Copy::Values,
                                      {.percent = "healOverTime_healPerc",
                                       .traits = Scales | Stacks | TicksFirst,
                                       .visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect_InstantHeal>(InstantHeal, ScoreInstantHeal, Copy::None, {.duration = instant}),
    Effect<CombatEffect_Damnation>(Damnation, ScoreDamnation, Copy::Values,
                                   {.percent = "damnation_healPerc", .traits = Scales, .visual = EffectVisual::Shield}),
    Effect<Resolve<HealOverTime>>(ResolveHOTs, ScoreOfHaving<HealOverTime>, Copy::None, {.duration = instant}),
    Effect<Resolve<DamageOverTime>>(ResolveDOTs, ScoreOfHaving<DamageOverTime>, Copy::None, {.duration = instant})};

}  // namespace

constinit const EffectKinds healingEffects = healingKinds;

}  // namespace corvane

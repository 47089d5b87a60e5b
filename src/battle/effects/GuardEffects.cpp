/*
 * Implements guarding as two linked effects, one on each unit. The protected unit carries Guarded,
 * which on start puts a Guarding effect on its defender and later moves incoming damage to that
 * defender. In each effect the attacker field points to the other unit of the pair, so the roles
 * are mirrored. When one side finishes, it sets the other side's duration to 0 and has that unit's
 * effects refreshed. The file also rates how much a unit is worth guarding and finds a unit's
 * defender.
 */
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

/// Marks a unit that guards another one. Can add a fraction of the guarded unit's stat.
class CombatEffect_Guarding final : public CombatEffect {
 public:
  // A text that names no stat gives StatType::None, for which getStatMod returns 0, so a plain
  // guard adds nothing.
  explicit CombatEffect_Guarding(const EffectMaking& making)
      : CombatEffect(making), stat_(NamedIn(statTypeNames, made.str1).value_or(StatType::None)) {}
  float getStatMod(StatType stat) const override {
    if (stat != stat_ || stat_ == StatType::None || !Guarded() || Guarded()->Dead) return 0;
    // The bonus follows the guarded unit's current stat: with a stat of 800 and a value_ of 0.25
    // the guard gains 200.
    return Guarded()->getStatValue(stat) * value_;
  }
  void tick(MissionInstance& mission, Show& show) override {
    // The duration is cleared before the base tick, so the base already sees a broken link as
    // ended.
    if (!Guarded() || Guarded()->Dead || target->Dead || !Guarded()->hasEffectOfType(EffectType::Guarded)) duration = 0;
    CombatEffect::tick(mission, show);
  }
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show& show) override {
    if (&deceased == Guarded()) End(mission, show);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    // Cleared before the partner is touched. Both finish methods skip a partner whose duration is
    // below 1, which keeps the two from ending each other in a loop.
    duration = 0;
    if (!Guarded() || Guarded()->Dead) return;
    CombatEffect* guard = Guarded()->getEffectOfType(EffectType::Guarded);
    if (!guard || guard->duration < 1) return;
    guard->duration = 0;
    Guarded()->EffectsDirty(mission, show);
  }
  // applyGuardingBuff creates this effect with the guarded unit as its attacker, so that field
  // leads back to the unit being protected.
  BattleEntity* Guarded() const { return attacker; }

 private:
  StatType stat_;
};

/// Redirects hits on its carrier to the unit that applied it. A synergy guard also increases one of that unit's stats.
class CombatEffect_Guarded final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  BattleEntity* Defender() const { return attacker; }

  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // A unit cannot guard itself; the effect expires before any link is made.
    if (Defender() == target) {
      duration = 0;
      return;
    }
    if (CombatEffect* mark = target->getEffectOfType(EffectType::DeathMark)) mark->tick(mission, show);
    if (target->hasEffectOfType(EffectType::Guarding))
      End(mission, show);  // a unit that guards others cannot be guarded
    else
      applyGuardingBuff(mission, show);
  }
  void tick(MissionInstance& mission, Show& show) override {
    if (!Defender() || Defender()->Dead || target->Dead) duration = 0;
    CombatEffect::tick(mission, show);
  }
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show& show) override {
    if (&deceased == Defender()) End(mission, show);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    duration = 0;
    if (Defender() && !Defender()->Dead) removeGuardingBuff(mission, show);
  }
  /// A new effect from the same guard replaces the old one, whose end must not affect it.
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    // An effect of another type, from another unit or already expired is left to the base rule.
    // For a renewal by the same guard, the old link is taken down first, and the new effect builds
    // its own in start.
    if (effect.type != type || effect.attacker != attacker || effect.duration < 1)
      return CombatEffect::allowEffect(mission, effect, show);
    removeGuardingBuff(mission, show);
    End(mission, show);
    return true;
  }
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    BattleEntity* defender = Defender();
    // noReact marks hits that were already redirected, so a hit passes from one unit to another at
    // most once through this method. A stunned or sleeping defender protects nobody, and the
    // defender's own hits on the carrier are not sent back to it.
    if (packet.noReact || !defender || defender->IsStunnedOrAsleep() || packet.attacker == defender) return;
    if (defender->Dead || target->Dead) duration = 0;
    if (duration < 1) return;
    // The carrier's damage is taken out of the packet before the check below, so a hit of 0.6 is
    // reported as prevented and reaches neither unit.
    const float damage = std::exchange(packet.actualDamageDealt, 0.0f);
    ReportPrevented(mission, damage, "Guarded");
    if (damage < 1) return;
    // A hit without an attacker uses the guarded unit as its source, because the packet needs a
    // reference.
    AttackPacket& moved = mission.GetOrCreatePacket(packet.attacker ? *packet.attacker : *target, defender,
                                                    ElementType::None, FactionType::None, nullptr);
    moved.actualDamageDealt = damage;
    moved.noReact = true;
    defender->CheckDamage(mission, moved, show);
    // The armor factor applies to what CheckDamage leaves: 200 damage with a factor of 0.5 costs
    // the defender 100.
    moved.actualDamageDealt *= defender->GetArmorDamageMod(moved.getStatValue(StatType::ArmorPenetration));
    defender->TakeDamage(mission, moved, show, "Guarded (eff)");
    // The packet goes back to the pool here, so moved must not be used afterwards.
    mission.ReleasePacketToPool(moved);
  }

 private:
  void applyGuardingBuff(MissionInstance& mission, Show& show) {
    if (duration < 1 || !Defender()) return;
    ShowVisual(show, *target, EffectVisual::Shield);
    // Old links end before the new one is appended; in the other order this call would end the new
    // link as well.
    EndLinks();
    EffectRequest request = {.type = EffectType::Guarding, .duration = duration};
    if (made.type == EffectType::GuardedSynergy) {
      request.data1 = made.data1;
      request.str1 = made.str1;
    }
    // The roles swap here: the guarded unit becomes the attacker and the defender becomes the
    // carrier.
    Defender()->AppendEffect(factory(mission, target, *Defender(), request));
    Defender()->EffectsDirty(mission, show);
  }
  void removeGuardingBuff(MissionInstance& mission, Show& show) {
    if (Defender() && EndLinks()) Defender()->EffectsDirty(mission, show);
  }
  // Matches on the guarded unit, so the defender's links to other units stay intact. Callers must
  // check that Defender() is not null first.
  bool EndLinks() {
    bool isAny = false;
    for (CombatEffect* effect : Defender()->Effects()) {
      if (effect->type != EffectType::Guarding || effect->attacker != target || effect->duration < 1) continue;
      effect->duration = 0;
      isAny = true;
    }
    return isAny;
  }
};

// The first matching rule wins. Units that guard others get -1000, since start would end the guard
// at once. Bosses come next, then units below 30% health, then the rest by low health: 20,000 HP
// gives 10,000,000 - 2,000 = 9,998,000, and a defense hero gets a tenth of that. The lower bound
// of 0 keeps very large health values from going negative.
std::int32_t ScoreGuard(const EffectScoring& it) {
  const BattleEntity& unit = it.target;
  if (unit.hasEffectOfType(EffectType::Guarding)) return -1000;
  if (IsCursed(unit) || unit.hasEffectOfType(EffectType::Invincibility)) return 0;
  for (const EffectType type : {EffectType::DeathShield, EffectType::Guarded})
    if (const CombatEffect* effect = unit.getEffectOfType(type); effect && effect->duration > 1) return 0;
  if (unit.IsBoss) return 100'000'000;
  if (unit.getStatValue(StatType::HPPercent) < 0.3f) return 50'000'000;
  const std::int32_t score = std::max(10'000'000 - RoundToInt32(unit.HP() / 10), 0);
  return unit.EntityType == HeroType::defense ? score / 10 : score;
}

using enum EffectType;
// GuardedSynergy is carried as Guarded, so lookups by Guarded cover both variants, and
// applyGuardingBuff has to check made.type to tell them apart.
constexpr EffectKind guardKinds[] = {
    Effect<CombatEffect_Guarded>(Guarded, ScoreGuard, Copy::None),
    Effect<CombatEffect_Guarded>(GuardedSynergy, ScoreGuard, Copy::None, {.carried = Guarded}),
    Effect<CombatEffect_Guarding>(Guarding, nullptr, Copy::None, {.traits = NeverCritical})};

}  // namespace

constinit const EffectKinds guardEffects = guardKinds;

// Returns null for a unit without a guard.
BattleEntity* DefenderOf(const BattleEntity& unit) {
  const CombatEffect* guard = unit.getEffectOfType(Guarded);
  return guard ? guard->attacker : nullptr;
}

}  // namespace corvane

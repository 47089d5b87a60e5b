/*
 * Makes units explode, either when their effect runs out or when another effect sets it off early.
 * The damage is dealt in finish, after the base class has marked the effect as finished, and a
 * purged effect deals none. Each hit takes a packet from the mission, fills it, applies it and
 * releases it to the pool before the next one is requested. The table at the end ties the classes
 * to their types, AI scores and copy rules.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

class CombatEffect_Bomb final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    if (purged) return;
    AttackPacket& packet = mission.GetOrCreatePacket(Applier(), target, ElementType::None, FactionType::None, nullptr);
    packet.damageType = DamageType::Bomb;
    // The table does not give Bomb the Scales trait, so value_ has no crit factor yet and gets it
    // here. With a value_ of 500, AllDamage 1.2, DamageReduction 0.25, no crit and an armor factor
    // of 1, the bomb deals 500 * 1.2 * 0.75 = 450. The lower bound of 0 keeps a reduction above 1
    // from making the damage negative.
    packet.actualDamageDealt = value_ * Applier().getStatValue(StatType::AllDamage) *
                               std::max(1 - target->getStatValue(StatType::DamageReduction), 0.0f) * CritFactor() *
                               target->GetArmorDamageMod(packet.getStatValue(StatType::ArmorPenetration));
    target->CheckDamage(mission, packet, show);
    target->TakeDamage(mission, packet, show, "Bomb");
    mission.ReleasePacketToPool(packet);

    // A bomb that expires at the start of its carrier's turn costs this turn. A bomb that is detonated
    // early costs the next turn.
    CombatEffect& stun = factory(mission, attacker, *target, {.type = EffectType::StunBomb});
    // CombatEffect_BombDet calls this while duration still holds the remaining turns, such as 2,
    // which leads to the second branch.
    if (duration == 0)
      target->QueueAddEffect(stun);
    else
      target->addEffect(mission, nullptr, stun, show, record);
    ShowVisual(show, *target, EffectVisual::SmallExplosion);
  }
};

/// Detonates the bombs on its target.
class CombatEffect_BombDet final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    const EffectPicks bombs(*target, [](const CombatEffect& effect) { return effect.type == EffectType::Bomb; });
    bool isAny = false;
    for (CombatEffect* bomb : bombs) {
      // The bomb must explode before its duration is cleared, because finish reads the duration to
      // choose how the stun is added. A bomb that is already finished does not explode again.
      if (!bomb->finished) bomb->finish(mission, show, record, false);
      bomb->duration = 0;
      isAny = true;
    }
    if (isAny) target->EffectsDirty(mission, show);
  }
};

/// When it ends, its carrier damages all its enemies, and the unit that applied it takes deadly damage.
class CombatEffect_Detonation final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    if (purged || target->Dead || target->HP() <= 0) return;
    for (BattleEntity* enemy :
         mission.getEntitiesFromTeam(MissionInstance::opposingTeam(target->teamType), false, true)) {
      AttackPacket& packet = mission.GetOrCreatePacket(*target, enemy, target->Element, target->Faction, nullptr);
      packet.damageType = DamageType::Bomb;
      // Detonation has the Scales trait, so value_ already contains the crit factor and must not
      // be multiplied by it again.
      packet.actualDamageDealt = target->getStatValue(StatType::Power) * value_;
      enemy->CheckDamage(mission, packet, show);
      enemy->TakeDamage(mission, packet, show, "Detonation Bomb");
      ShowVisual(show, *enemy, EffectVisual::SmallExplosion);
      mission.ReleasePacketToPool(packet);
    }
    // If no attacker is set, this is the carrier, which then takes the deadly hit itself.
    BattleEntity& applier = Applier();
    AttackPacket& packet = mission.GetOrCreatePacket(applier, target, applier.Element, applier.Faction, nullptr);
    packet.damageType = DamageType::Bomb;
    packet.actualDamageDealt = applier.getStatValue(StatType::HP) * 10;
    applier.TakeDamage(mission, packet, show, "Detonation Kill");
    mission.ReleasePacketToPool(packet);
  }
};

std::int32_t ScoreBombDet(const EffectScoring& it) { return it.target.hasEffectOfType(EffectType::Bomb) ? 1000 : 0; }

using enum EffectType;
constexpr EffectKind bombKinds[] = {
    Effect<CombatEffect_Bomb>(Bomb, ScoreDebuff, Copy::OfHolder,
                              {.traits = Stacks | TicksFirst, .visual = EffectVisual::Bomb}),
    Effect<CombatEffect_BombDet>(BombDet, ScoreBombDet, Copy::None, {.duration = instant}),
    Effect<CombatEffect_Detonation>(
        Detonation, ScoreDebuff, Copy::OfHolder,
        {.percent = "detonate_powerPerc", .traits = Scales | Stacks | TicksFirst, .visual = EffectVisual::Bomb})};

}  // namespace

constinit const EffectKinds bombEffects = bombKinds;

}  // namespace corvane

/*
 * Creates combat effects from requests and scores them for the AI, using one table of kinds
 * indexed by effect type. CombatEffect::factory() looks up the kind, settles whether the effect is
 * critical and calls the kind's maker; GiveEffect() then adds the result to a unit and starts it.
 * CheckTables() logs missing rows and values with the wrong sign. The remaining functions are
 * helpers for the effects, such as shared scores, random picks and damage without a hit.
 */
#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

using KindsByType = std::array<const EffectKind*, effectTypeSlots>;

// Types without a row keep a null slot. If two rows had the same type, the later one would win.
// The result points into the tables of the groups, so the rows are visited by reference; a pointer
// to a loop copy would dangle.
KindsByType GatherKinds() {
  KindsByType result{};
  for (const EffectKinds& kinds :
       {statEffects, modifyingEffects, damagingEffects, bombEffects, deathEffects, healingEffects, controlEffects,
        immunityEffects, stackingEffects, auraEffects, protectiveEffects, guardEffects, extraActionEffects,
        resurrectionEffects, manipulatingEffects, turnBarEffects})
    for (const EffectKind& kind : kinds) result[SlotOf(kind.type)] = &kind;
  return result;
}

/// Settings used by effects in addition to their own value.
constexpr const char* furtherShares[] = {
    "berserkBuff_critPerc",    "berserkBuff_damageReductionPerc", "decay_debuff_perc_aim",   "decay_debuff_perc_amp",
    "decay_debuff_perc_armor", "decay_debuff_perc_crit",          "decay_debuff_perc_dodge", "decay_debuff_perc_init",
    "decay_debuff_perc_power", "dread_damagePerc_cleanse",        "plague_spreadPerc",       "reflectBuff_reflectPerc"};

/// Luck and equipment sets can make an effect critical. Keep the order of the rolls, so that a battle with the same
/// seed stays the same.
bool IsMadeCritical(const BattleEntity& attacker, EffectType type, bool isForced) {
  // Types without a critical form take no rolls at all.
  if (!CombatEffect::AttributeOf(type).hasCritEffect) return isForced;
  const bool heals =
      type == EffectType::HealOverTime || type == EffectType::HealthWard || type == EffectType::PhoenixBuff;
  // Healing types depend on the set bonus alone and take no roll. For the others, a set bonus
  // decides at once and the roll is skipped.
  const auto passes = [&] {
    if (heals) return attacker.EnhancementBonusOfTypeCount(QxEquipment_SetType::heal) > 0;
    return attacker.EnhancementBonusOfTypeCount(QxEquipment_SetType::criteffect) > 0 ||
           attacker.getStatValue(StatType::CritEffectChance) > Random::rollPercent();
  };
  // passes() stands first so that its roll is taken even for a forced critical. Swapping the
  // operands would skip it and shift every later roll.
  bool isCritical = passes() || isForced;
  // The roll against Crit is taken in any case. If it succeeds, passes() gets a second try, again
  // placed first to keep its roll.
  if (attacker.getStatValue(StatType::Crit) > Random::rollPercent()) isCritical = passes() || isCritical;
  return isCritical;
}

}  // namespace

const EffectKind* EffectKind::Of(EffectType type) {
  // Built on the first call, so it does not depend on the order in which the globals of different
  // source files are initialized.
  static const KindsByType kinds = GatherKinds();
  return kinds[SlotOf(type)];
}

// A kind with a table key ignores the request; otherwise data1 is the value. Lowers flips the sign
// in both cases: a table entry of 25 becomes -0.25.
float EffectKind::Value(const GameData& data, const EffectRequest& request) const {
  if (!its.percent) return Is(Lowers) ? -request.data1 : request.data1;
  const float share = EffectShare(data, its.percent);
  return Is(Lowers) ? -share : share;
}

CombatEffect& CombatEffect::factory(MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                                    const EffectRequest& request) {
  const EffectKind* kind = EffectKind::Of(request.type);
  if (!kind)
    throw ArgumentError("CombatEffect.factory() called with an unhandled type: " +
                        std::string(convertToString(request.type, effectTypeMembers)));
  // Without an attacker there are no stats or sets to roll with, so only the request can make the
  // effect critical.
  const bool critical = attacker ? IsMadeCritical(*attacker, request.type, request.forceCrit) : request.forceCrit;
  // The maker builds the effect in the mission's battle memory, so the caller gets a reference and
  // must not delete it.
  return kind->make({*kind, mission, attacker, target, request, critical});
}

std::int32_t CombatEffect::evaluateTarget(const EffectRequest& request, const BattleEntity& attacker,
                                          const BattleEntity& target, const MissionInstance& mission) {
  // Unlike factory(), a type without a row is no error here and scores 0.
  const EffectKind* kind = EffectKind::Of(request.type);
  return kind && kind->score ? kind->score({*kind, request, attacker, target, mission}) : 0;
}

void CombatEffect::CheckTables() {
  for (const std::string& fault : FromGameData<EffectTypeAttributes>()->Faults())
    Logger::Error(fault, Logger::LocalAndRemote);
  const GameData& data = GameData::Current();
  const auto isThere = [&](const char* key) {
    if (data.effectsData.Has(key)) return true;
    Logger::Error("effects: missing row '" + std::string(key) + "'.", Logger::LocalAndRemote);
    return false;
  };
  for (const char* key : furtherShares) isThere(key);
  for (const auto& [type, name] : effectTypeMembers) {
    const EffectKind* kind = EffectKind::Of(type);
    // Kinds without a key take their value from a request, so there is nothing to check. A missing
    // row has just been logged by isThere().
    if (!kind || !kind->its.percent || !isThere(kind->its.percent)) continue;
    // An empty request will do, because Value() does not read it for kinds with a key.
    const float value = kind->Value(data, {});
    const EffectPolarity polarity = getEffectPolarity(type);
    // Tests the sign after Lowers has been applied: a debuff with a table entry of 20 passes as
    // -0.2 but is logged as 0.2. Zero passes for buffs and debuffs.
    if (!kind->Is(RightSigned) || (polarity == EffectPolarity::Negative ? value <= 0 : value >= 0) ||
        polarity == EffectPolarity::Neutral)
      continue;
    Logger::Error(value > 0 ? "data value is positive for debuff" : "data value is negative for buff",
                  Logger::LocalAndRemote, {{"effect", std::string(name)}, {"value", std::to_string(value)}});
  }
}

BattleMemory& MemoryOf(MissionInstance& mission) { return mission.memory(); }

// An entry of 25 gives 0.25, and a missing key gives 0.
float EffectShare(const GameData& data, std::string_view key) {
  const float* percent = data.effectsData.Find(key);
  return percent ? *percent / 100 : 0;
}
float EffectShare(const MissionInstance& mission, std::string_view key) { return EffectShare(*mission.data, key); }

bool IsCursed(const BattleEntity& unit) {
  return unit.hasEffectOfType(EffectType::Cursed) || unit.hasEffectOfType(EffectType::CursedEmpowered);
}
std::int32_t ScoreBuff(const EffectScoring& it) { return IsCursed(it.target) ? 0 : 10; }
std::int32_t ScoreDebuff(const EffectScoring& it) { return it.target.hasEffectOfType(EffectType::Immunity) ? 0 : 10; }
std::int32_t ScoreHarm(const EffectScoring& it) {
  return it.target.hasEffectOfType(EffectType::Invincibility) ? 0 : ScoreDebuff(it);
}
std::int32_t ScoreRegeneration(const EffectScoring& it) {
  if (IsCursed(it.target) || it.target.hasEffectOfType(EffectType::HealBlock)) return 0;
  const float health = it.target.getStatValue(StatType::HPPercent);
  // The 1000 lifts units below half health far above the usual score of 10, and lower health
  // scores higher: 0.25 gives 75 + 1000 = 1075.
  if (health < 0.5f) return static_cast<std::int32_t>((1 - health) * 100) + 1000;
  return health < 0.8f ? 10 : 0;
}

std::span<CombatEffect* const> EffectPicks::EffectsOf(const BattleEntity& unit) { return unit.Effects(); }

// An empty list returns before drawing a random number. Erasing keeps the order of the rest, so
// the same rolls give the same picks.
CombatEffect* EffectPicks::Take() {
  if (picks_.empty()) return nullptr;
  const auto pick = picks_.begin() + static_cast<std::ptrdiff_t>(Random::Index(picks_.size()));
  CombatEffect* effect = *pick;
  picks_.erase(pick);
  return effect;
}

CombatEffect* GiveEffect(MissionInstance& mission, BattleEntity* attacker, BattleEntity& unit,
                         const EffectRequest& request, Show& show, AttackRecord* record) {
  CombatEffect& effect = CombatEffect::factory(mission, attacker, unit, request);
  // start() must only run for an effect the unit has accepted.
  if (!unit.addEffect(mission, attacker, effect, show, record)) return nullptr;
  effect.start(mission, show, record);
  return &effect;
}

void DealDamage(MissionInstance& mission, BattleEntity& creator, BattleEntity& victim, DamageType type, float amount,
                std::string_view note, Show& show, BattleEntity* affector) {
  AttackPacket& packet = mission.GetOrCreatePacket(creator, &victim, ElementType::None, FactionType::None, nullptr);
  packet.damageType = type;
  packet.actualDamageDealt = amount;
  packet.affector = affector;
  packet.noReact = type == DamageType::Reflect;
  // CheckDamage() has to come first, as it can still change the amount that TakeDamage() then
  // applies.
  victim.CheckDamage(mission, packet, show);
  victim.TakeDamage(mission, packet, show, note);
  // The packet returns to the pool, so nothing may use it after this.
  mission.ReleasePacketToPool(packet);
}

bool IsTick(DamageType type) {
  return type == DamageType::DamageOverTime || type == DamageType::Plague || type == DamageType::Dread;
}
bool IsIndirect(DamageType type) { return IsTick(type) || type == DamageType::Bomb || type == DamageType::Reflect; }

}  // namespace corvane

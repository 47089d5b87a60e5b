// Evaluation of hits: rolls, damage, effects and deaths, and the notification of passives.
#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/FXDataBlocks.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/Passives.h"
#include "foundation/Numbers.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"

namespace corvane {

/// Logs the strength of a hit after each step.
static void TraceDamage(const AttackPacket& packet, const char* step) {
  if (BattleTrace::attacks) BattleTrace::Say({"  damage ", packet.actualDamageDealt, " after ", step});
}

// Bundles what the steps of one evaluateAttack call share. It holds references and must not
// outlive that call; the record may be null.
struct MissionInstance::Hit {
  BattleEntity& attacker;
  BattleEntity& target;
  AttackPacket& packet;
  Show& show;
  AttackRecord* record;
};

// Damage comes first, then the effect, then the deaths. A packet without power skips the damage
// but still delivers its effect, and an effect can still land on a unit whose health has just run
// out. Deaths are settled last so that one pass covers the target, guardians and an attacker hit
// by its own reflected damage.
AttackPacket& MissionInstance::evaluateAttack(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                              Show& show, AttackRecord* record) {
  Hit hit{attacker, target, packet, show, record};
  if (packet.initialPower > 0 && RollHit(hit)) DealDamage(hit);
  if (packet.effect.type != EffectType::None) applyEffect(hit);
  BuryTheFallen(hit);
  return packet;
}

/// Rolls whether the hit is weak or critical and calculates its strength without protection. Returns false if no
/// strength is left.
bool MissionInstance::RollHit(Hit& hit) {
  AttackPacket& packet = hit.packet;
  const BattleEntity& attacker = hit.attacker;
  const BattleEntity& target = hit.target;
  // Later steps multiply this running value, so initialPower stays as it was.
  packet.actualDamageDealt = packet.initialPower;
  const ElementCompare elements = compareElement(packet.element, target.Element);

  if (elements == ElementCompare::Disadvantage) packet.addToStatValue(StatType::Aim, numbers.elementDisadvantageAimMod);
  if (elements == ElementCompare::Advantage) packet.addToStatValue(StatType::Aim, numbers.elementAdvantageAimMod);
  // addToStatValue returns the new total, which already includes the element change above. With a
  // modifier of 5, an attacker two ranks higher gains 10 aim and one two ranks lower loses 10.
  const float aim =
      packet.addToStatValue(StatType::Aim, numbers.rankAimMod * static_cast<float>(attacker.Rank - target.Rank));
  // Dodge 30 plus weak hit chance 5 minus aim 15 makes rolls below 20 weak. At zero or less no
  // random number is drawn.
  const float weakChance = target.getStatValue(StatType::Dodge) + packet.getStatValue(StatType::WeakHitChance) - aim;
  if (weakChance > 0 && Random::rollPercent() < weakChance) {
    packet.isWeak = true;
    // The modifier is added to 1, so -0.3 leaves 70 percent of the damage. A weak hit can still
    // become critical, with its chance shifted by the next line.
    packet.actualDamageDealt *= 1 + numbers.weakHitDamageMod;
    packet.addToStatValue(StatType::Crit, numbers.weakHitCritMod);
  }
  // Resistance to critical hits counts just between different sides.
  if (target.teamType != attacker.teamType)
    packet.addToStatValue(StatType::Crit, -target.getStatValue(StatType::CritResist));
  // Leaving here skips DealDamage as a whole, so nothing is shared, reflected or stolen as health.
  if (packet.actualDamageDealt <= 0) return false;
  TraceDamage(packet, "the roll for a weak hit");

  // The two stats offset each other around a factor of 1: 0.25 against 0.1 gives 1.15.
  packet.actualDamageDealt *= attacker.getStatValue(StatType::RankAdvantageDamage) -
                              target.getStatValue(StatType::RankAdvantageDamageReduction) + 1;
  if (elements == ElementCompare::Advantage) {
    // The attacker's advantage stat is set against the target's disadvantage stat, and the other
    // branch mirrors this. For example, 0.2 - 0.1 + 0.5 + 1 multiplies the damage by 1.6.
    packet.actualDamageDealt *= attacker.getStatValue(StatType::ElementalAdvantageDamage) -
                                target.getStatValue(StatType::ElementalDisadvantageDamage) +
                                numbers.elementAdvantageDamageMod + 1;
    packet.addToStatValue(StatType::Crit, numbers.elementAdvantageCritMod);
  } else if (elements == ElementCompare::Disadvantage) {
    packet.actualDamageDealt *= attacker.getStatValue(StatType::ElementalDisadvantageDamage) -
                                target.getStatValue(StatType::ElementalAdvantageDamage) +
                                numbers.elementDisadvantageDamageMod + 1;
    packet.addToStatValue(StatType::Crit, numbers.elementDisadvantageCritMod);
  }

  TraceDamage(packet, "rank and element");
  // Critical chance has been gathered over all steps above, so this roll has to follow them. A
  // roll equal to the total is not critical, and the hit goes on at its current strength.
  if (Random::rollPercent() >= packet.getStatValue(StatType::Crit) + packet.getStatValue(StatType::CritBonus))
    return true;
  packet.isCritical = true;
  ++packet.crits;
  // Amp is the whole multiplier, not an addition to 1.
  float factor = packet.getStatValue(StatType::Amp);
  // Having the set bonus adds its chance once, however many times the attacker has it.
  const float superChance =
      packet.getStatValue(StatType::SuperCritChance) +
      (attacker.EnhancementBonusOfTypeCount(QxEquipment_SetType::supercrit) > 0 ? data->SUPERCRIT_CHANCE : 0);
  if (superChance > 0 && Random::rollPercent() < superChance) {
    packet.isSuperCritical = true;
    // Added to the factor, not multiplied with it: an Amp of 1.5 and a bonus of 0.5 give 2.
    factor += data->SUPERCRIT_MULT;
  }
  packet.actualDamageDealt *= factor;
  TraceDamage(packet, "a critical hit");
  return true;
}

// The order decides who pays what. Changes from effects and passives come before the guardians, so
// these share the changed damage. The target's armour comes after them, so it lowers just the part
// that stays with the target. Lifesteal, the record and reflection then use the final number.
void MissionInstance::DealDamage(Hit& hit) {
  AttackPacket& packet = hit.packet;
  BattleEntity& target = hit.target;
  target.CheckDamage(*this, packet, hit.show);
  TraceDamage(packet, "effects and passives");
  if (packet.actualDamageDealt > 0) ShareWithGuardians(hit);
  TraceDamage(packet, "guardians");
  packet.actualDamageDealt *= target.GetArmorDamageMod(packet.getStatValue(StatType::ArmorPenetration));
  TraceDamage(packet, "armour");
  target.CheckFinalDamage(*this, packet, hit.show);
  TraceDamage(packet, "the last changes");

  // The stat is tested on its own as well because two negative numbers would multiply to a
  // positive heal: -100 damage with -0.2 would give 20. The heal is based on the full damage, even
  // beyond the target's remaining health.
  if (float heal = packet.actualDamageDealt * packet.getStatValue(StatType::Lifesteal);
      heal > 0 && packet.getStatValue(StatType::Lifesteal) > 0) {
    heal = hit.attacker.CheckHealing(*this, heal, hit.show);
    if (heal > 0)
      hit.attacker.HealDamageWithBattleReport(*this, heal, &hit.attacker, "Lifesteal", hit.show, true, false);
  }

  if (packet.isCritical || packet.isSuperCritical) {
    // Built on the first critical hit and reused afterwards.
    static const ShakeVFXDataBlock shake = [] {
      ShakeVFXDataBlock block;
      block.size = "critical";
      return block;
    }();
    hit.show.Play(hit.attacker, target, shake);
    if (hit.record) hit.record->addCritToHero(target, 1);
  }
  // Recorded before the damage is taken, so the number is not reduced to the health the target had
  // left. The fraction is cut off.
  if (hit.record) hit.record->addDamageToHero(target, TruncateToInt64(packet.actualDamageDealt));
  target.TakeDamage(*this, packet, hit.show, "Damage");
  ReflectHit(hit);
}

/// Allies take a share of the damage. The strongest share counts fully, further ones less.
void MissionInstance::ShareWithGuardians(Hit& hit) {
  // Both lists are members, so their memory is reused between hits. One keeps each guardian with
  // its weight in team order; the other holds bare weights for sorting.
  guardians_.clear();
  guardianWeights_.clear();
  float sum = 0;
  for (const auto& unit : getTeam(hit.target.teamType)->getAllEntities())
    if (const float weight = unit->getStatValue(StatType::Guardian);
        weight > 0 && unit.get() != &hit.target && unit->HP() > 0) {
      guardians_.push_back({weight, unit.get()});
      guardianWeights_.push_back(weight);
      sum += weight;
    }
  if (guardians_.empty()) return;

  // The strongest weight must come first because each further one counts half as much as the one
  // before it. Weights 0.4, 0.3 and 0.2 with a penalty of 0.5 give 0.4 + 0.15 + 0.05 = 0.6.
  std::sort(guardianWeights_.begin(), guardianWeights_.end(), std::greater<>());
  float share = guardianWeights_[0];
  float penalty = numbers.guardianStackPenalty;
  for (std::size_t i = 1; i < guardianWeights_.size(); ++i, penalty *= 0.5f) share += penalty * guardianWeights_[i];
  // Caps the total, so 0.6 with a cap of 0.5 redirects half of the damage.
  share = std::min(std::max(share, 0.0f), numbers.guardianStackCap);

  const float redirected = hit.packet.actualDamageDealt * share;
  hit.packet.actualDamageDealt -= redirected;
  for (std::size_t i = 0; i < guardians_.size(); ++i) {
    const auto [weight, guardian] = guardians_[i];
    // The redirected damage is split by the plain weights, not the reduced ones, so the parts add
    // up to the whole: 400 over weights 0.3 and 0.1 gives 300 and 100.
    const float part = redirected * weight / sum;
    if (part <= 0) continue;
    AttackPacket& packet = GetOrCreatePacket(hit.attacker, guardian, ElementType::None, FactionType::None, nullptr);
    packet.damageType = DamageType::DamageOverTime;
    // Uses the guardian's own armour against the penetration of the original hit. Unlike for the
    // main target, armour comes before CheckDamage here. The part is not shared again, as it does
    // not pass through DealDamage.
    packet.actualDamageDealt = part * guardian->GetArmorDamageMod(hit.packet.getStatValue(StatType::ArmorPenetration));
    guardian->CheckDamage(*this, packet, hit.show);
    guardian->TakeDamage(*this, packet, hit.show, "Guarded");
    ReleasePacketToPool(packet);
  }
}

// Two independent sources can strike back for the same hit: equipment sets, which need a weak hit,
// and the reflection stat. Both are based on the damage after armour and guardians.
void MissionInstance::ReflectHit(Hit& hit) {
  const BattleEntity& target = hit.target;
  if (hit.packet.isWeak) {
    // Each set bonus counts by its number: a count of 2 with an amount of 0.1 returns 200 of 1000
    // damage.
    const float part = static_cast<float>(target.EnhancementBonusOfTypeCount(QxEquipment_SetType::dodge)) *
                           data->DODGE_REFLECT_AMOUNT +
                       static_cast<float>(target.EnhancementBonusOfTypeCount(QxEquipment_SetType::ancientblock)) *
                           data->ANCIENTBLOCK_REFLECT_AMOUNT;
    if (const float reflected = part * hit.packet.actualDamageDealt; reflected > 0) {
      hit.show.FloatyText(target, FloatyTextType::Status, "criticalblock_floaty_text");
      StrikeBack(hit, reflected, "Equipment Reflect");
    }
  }
  // noReact holds back just this stat, not the equipment part above.
  if (const float part = hit.packet.noReact ? 0 : target.getStatValue(StatType::Reflection); part > 0)
    StrikeBack(hit, hit.packet.actualDamageDealt * part, "Stat Reflect");
}

// The roles are swapped: the target creates the packet and the attacker receives it. It goes
// straight to CheckDamage and TakeDamage, so armour, guardians and ReflectHit are not involved and
// two reflecting units do not start an endless exchange here. An attacker left without health is
// handled by BuryTheFallen.
void MissionInstance::StrikeBack(Hit& hit, float damage, std::string_view note) {
  BattleEntity& attacker = *hit.packet.attacker;
  AttackPacket& packet = GetOrCreatePacket(hit.target, &attacker, ElementType::None, FactionType::None, nullptr);
  packet.damageType = DamageType::Reflect;
  packet.noReact = true;
  packet.actualDamageDealt = damage;
  attacker.CheckDamage(*this, packet, hit.show);
  attacker.TakeDamage(*this, packet, hit.show, note);
  ReleasePacketToPool(packet);
}

void MissionInstance::applyEffect(Hit& hit) {
  static const EffectText reverse("reverse");
  const EffectRequest& request = hit.packet.effect;
  // With this text the effect lands on the unit that attacked, and the unit that was hit counts as
  // its giver.
  const bool isReversed = request.str1 == reverse;
  BattleEntity& attacker = isReversed ? hit.target : hit.attacker;
  BattleEntity& target = isReversed ? hit.attacker : hit.target;
  CombatEffect& effect = CombatEffect::factory(*this, &attacker, target, request);
  effect.dispellable = request.dispellable;
  // The effect has to be accepted before it starts. A refused one is neither started nor recorded.
  if (!target.addEffect(*this, &attacker, effect, hit.show, hit.record)) {
    if (BattleTrace::attacks) BattleTrace::Say({"  effect was cancelled by an effect on the target"});
    return;
  }
  if (BattleTrace::attacks) BattleTrace::Say({"  effect applied!"});
  effect.start(*this, hit.show, hit.record);
  if (hit.record && effect.addToAttackRecord)
    hit.record->addEffectToHero(target, effect.type, hit.packet.actualProcChance);
}

/// Kills units without health, whether due to the hit, reflected damage or a guardian's share.
void MissionInstance::BuryTheFallen(Hit& hit) {
  // Killing a unit runs passives, so the list is read by index and its size is checked anew in
  // each round.
  for (std::size_t i = 0; i < allCharacters.size(); ++i) {
    BattleEntity& unit = *allCharacters[i];
    // The Dead flag keeps a unit from being killed a second time by a later hit.
    if (unit.Dead || unit.HP() > 0) continue;
    // A shield with at least one turn left lets a unit stand at zero health. It is examined again
    // after the next hit.
    if (const CombatEffect* shield = unit.getEffectOfType(EffectType::DeathShield); shield && shield->duration >= 1)
      continue;
    if (BattleTrace::attacks) BattleTrace::Say({"killed ", unit.XmlName()});
    // Set for whichever unit falls, not just the one aimed at. A hit that fells its target and a
    // guardian adds 2 kills.
    hit.packet.killedTarget = true;
    ++hit.packet.kills;
    if (hit.record) hit.record->addKilledToHero(unit);
    killCharacter(unit, &hit.attacker, hit.show, hit.record);
  }
}

// The unit is already marked Dead when passives hear of it, its own first and then those of the
// others. Any of them may clear the flag, and then the unit keeps its initiative and pending
// actions.
void MissionInstance::killCharacter(BattleEntity& target, BattleEntity* attacker, Show& show, AttackRecord* record) {
  target.SetCurrentHP(0);
  target.Dead = true;
  target.CheckCharacterDied(*this, target, attacker, show, record);
  for (std::size_t i = 0; i < allCharacters.size(); ++i)
    if (allCharacters[i] != &target) allCharacters[i]->CheckCharacterDied(*this, target, attacker, show, record);
  if (!target.Dead) return;  // another rule has resurrected it

  show.Kill(target, numbers.defaultDeathFadeDelay);
  // Below the floor of zero that SetInitiative keeps for initiative changes.
  target.SetStatBaseValue(StatType::Initiative, -1);
  // Drops what the unit still had pending, except the action that may bring it back.
  std::erase_if(specialActions_, [&target](const SpecialAction& action) {
    return action.activator == &target && action.actionType != SpecialActionType::DelayedResurrection;
  });
}

// --- packets ---

AttackPacket& MissionInstance::GetOrCreatePacket(BattleEntity& creator, BattleEntity* initialTarget,
                                                 ElementType element, FactionType faction, Ability* ability) {
  // The first packetsInUse_ entries are taken and the rest are free. The packets are held by
  // pointer, so references to them stay valid when the list grows.
  if (packetsInUse_ == packets_.size()) packets_.push_back(std::make_unique<AttackPacket>());
  AttackPacket& packet = *packets_[packetsInUse_++];
  packet.init(creator, initialTarget, element, faction, ability);
  return packet;
}

// Searches from the end, where the latest packets are. The released one trades places with the
// last packet in use: with 3 in use, freeing index 0 swaps it with index 2 and leaves 2. A packet
// that is not in use changes nothing.
void MissionInstance::ReleasePacketToPool(AttackPacket& packet) {
  for (std::size_t i = packetsInUse_; i-- > 0;)
    if (packets_[i].get() == &packet) return std::swap(packets_[i], packets_[--packetsInUse_]);
}

// Packets stay allocated but will be handed out again, so no reference to one may be used after
// this.
void MissionInstance::ReleaseAllPacketsToPool() { packetsInUse_ = 0; }

// --- notification of passives ---

template <class Units, class Visit>
static void ForEachPassiveOf(const Units& units, Hook hook, Visit&& visit) {
  // Needs just a size and something to dereference, so it accepts both plain and shared pointers.
  // Indexing tolerates passives that add units during the loop.
  for (std::size_t i = 0; i < units.size(); ++i) ForEachPassive(*units[i], hook, visit);
}

void MissionInstance::reportTurnBegin(Show& show, AttackRecord* record) {
  ForEachPassiveOf(allCharacters, Hook::TurnBegin, [&](PassiveUse& use) { use->turnBegin(use, *this, show, record); });
}

void MissionInstance::reportEffect(BattleEntity* attacker, BattleEntity& target, CombatEffect& effect, Show& show,
                                   AttackRecord* record) {
  // The effect decides by its return value whether there is anything to count.
  if (BattleDetail detail; effect.ReportBattleDetail_Effect(detail)) ReportBattleDetail(detail);
  ForEachPassiveOf(allCharacters, Hook::ReactToEffect,
                   [&](PassiveUse& use) { use->reactToEffect(use, *this, attacker, target, effect, show, record); });
}

void MissionInstance::reportEffectPurged(BattleEntity* purger, BattleEntity& target, CombatEffect& effect, Show& show,
                                         AttackRecord* record) {
  ForEachPassiveOf(allCharacters, Hook::ReactToEffectPurged, [&](PassiveUse& use) {
    use->reactToEffectPurged(use, *this, purger, target, effect, show, record);
  });
}

void MissionInstance::reportAttack(AttackPacket& packet, Show& show, AttackPhase phase, AttackRecord* record) {
  // The attacker's whole team may react, not just the attacker.
  ForEachPassiveOf(getTeam(packet.attacker->teamType)->getAllEntities(), Hook::ReactToAttack, [&](PassiveUse& use) {
    use->reactToAttack(use, *this, *packet.attacker, packet, phase, show, record);
  });
  // Packets for guardians and reflected damage have no ability, so they would stop here.
  if (!packet.initialTarget || !packet.ability || !packet.ability->canHitEnemies()) return;
  ForEachPassiveOf(getTeam(packet.initialTarget->teamType)->getAllEntities(), Hook::ReactToHit, [&](PassiveUse& use) {
    use->reactToHit(use, *this, *packet.initialTarget, packet, phase, show, record);
  });
}

// Passives run first and receive the packet by reference, so the amounts reported below include
// any change they make to it.
void MissionInstance::ReportDamageTaken(BattleEntity& target, AttackPacket& packet, Show& show, std::string_view note) {
  ForEachPassiveOf(allCharacters, Hook::TakeDamage,
                   [&](PassiveUse& use) { use->takeDamage(use, *this, target, packet, show); });
  ReportBattleDetail({.type = BattleDetail::Type::DamageDone,
                      .amount = TruncateToInt64(packet.actualDamageDealt),
                      .affector = packet.affector ? packet.affector : packet.attacker,
                      .affectee = &target,
                      .note = note});
  ReportBattleDetail({.type = BattleDetail::Type::DamageTaken,
                      .amount = TruncateToInt64(packet.actualDamageDealt),
                      .affector = &target,
                      .affectee = &target,
                      .note = note});
}

void MissionInstance::ReportBattleDetail(const BattleDetail& detail) { tracker_->Report(detail); }

}  // namespace corvane

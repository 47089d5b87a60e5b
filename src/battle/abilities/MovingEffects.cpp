/*
 * Moves, copies or replaces effects that units already carry, and levels values across a group of
 * units. The three effect rules share one path: they fill the packet, apply their mods, check for
 * a proc, collect matching effects in a SomeEffects list and draw from it at random until a count
 * or the list runs out. The group rules skip the proc check: GroupEffect::apply gathers the units
 * and hands them to ApplyTo. As the changes are made directly on the units, each apply here
 * returns false, which GiveResults reads as no effect left to build from the packet.
 */
#include "battle/abilities/MovingEffects.h"

#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

/// Effects of a unit to choose from at random.
class SomeEffects : public MomentaryList<CombatEffect> {
 public:
  // Stores pointers to the matching effects as they are now. Effects that the unit gains later are
  // not in the list, so a loop that adds effects cannot draw its own additions.
  template <class IsMeant>
  SomeEffects(const BattleEntity& unit, IsMeant&& isMeant) {
    for (CombatEffect* effect : unit.Effects())
      if (isMeant(*effect)) push_back(effect);
  }
  // Removes the drawn entry so that no entry is drawn twice. The list must not be empty, which the
  // callers check before each draw. The returned reference outlives the erase because it refers to
  // the effect and not to its place in the list.
  CombatEffect& TakeAny() {
    const auto pick = begin() + static_cast<std::ptrdiff_t>(Random::Index(size()));
    CombatEffect& effect = **pick;
    erase(pick);
    return effect;
  }
};

/// Returns the moment in the attacker's animation at which a moved effect is shown.
Show& MomentOf(const std::string& hitEvent, const BattleEntity& attacker, MissionInstance& mission, Show& show) {
  // Without an event name the effect is shown through the caller's own Show, so the result may be
  // the same object as the argument.
  return hitEvent.empty() ? show : mission.group().When(hitEvent, attacker, 0);
}

/// Reports effects that cannot be copied.
CombatEffect* Copy(const CombatEffect& effect, MissionInstance& mission, BattleEntity& receiver) {
  // The result can be null, and callers have to check it before they add the copy to the receiver.
  CombatEffect* copy = effect.clone(mission, receiver);
  if (!copy)
    Logger::Error("Can not clone combat effect", Logger::LocalAndRemote,
                  {{"effect", std::string(convertToString(effect.type, effectTypeNames))}});
  return copy;
}

// The group must not be empty, as the sum would then be divided by zero. Values of 0.5 and 1 give
// 0.75.
template <class Value>
float Mean(std::span<BattleEntity* const> group, Value&& value) {
  float sum = 0;
  for (const BattleEntity* unit : group) sum += value(*unit);
  return sum / static_cast<float>(group.size());
}

}  // namespace

void AbilitySecondaryEffect_DebuffTransfer::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"hit_event", "hitEvent"}, hitEvent);
  DescribeText(f, {"buff_filter", "buffFilter"}, buffFilter);
}

void AbilitySecondaryEffect_DebuffTransfer::FindReceivers(const BattleEntity& attacker, BattleEntity& target,
                                                          const MissionInstance& mission,
                                                          std::vector<BattleEntity*>& receivers) const {
  // An enemy target is the only receiver, because the debuffs then come from the attacker. For an
  // ally the receivers are the units of the team that opposes the attacker.
  if (target.teamType != attacker.teamType) return receivers.assign({&target});
  mission.getEntitiesFromTeam(BaseMissionData::opposingTeam(attacker.teamType), false, true, receivers);
  // Without "random" one enemy is drawn here and takes all the debuffs. With it the whole list is
  // kept, and apply draws a receiver again for each debuff, so 2 debuffs may land on 2 different
  // enemies.
  if (str1 != "random" && !receivers.empty()) receivers.assign({receivers[Random::Index(receivers.size())]});
}

bool AbilitySecondaryEffect_DebuffTransfer::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                                  MissionInstance& mission, Show& show, AttackRecord& record) const {
  if (target.Dead) return false;
  initPacket(packet);
  // The mods come before the proc check because the check is given the packet that they may have
  // changed.
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;

  BattleEntity& giver = target.teamType == attacker.teamType ? target : attacker;
  // A debuff has to be transferable and negative. The filter narrows this further, and an empty
  // filter accepts all types.
  SomeEffects debuffs(giver, [this](const CombatEffect& effect) {
    return effect.isTransferable() && CombatEffect::getEffectPolarity(effect.type) == EffectPolarity::Negative &&
           (buffFilter.IsEmpty() || buffFilter.TypeSet().Has(effect.type));
  });
  UnitList receivers;
  FindReceivers(attacker, target, mission, receivers);
  if (receivers.empty()) return false;

  Show& moment = MomentOf(hitEvent, attacker, mission, show);
  UnitList reached;
  // The count comes from the rule itself and not from the packet. With data1 at 3 and two matching
  // debuffs the loop ends after two rounds, because the list is then empty.
  for (auto left = static_cast<std::int32_t>(data1); left > 0 && !debuffs.empty(); --left) {
    CombatEffect& debuff = debuffs.TakeAny();
    BattleEntity& receiver = *receivers[Random::Index(receivers.size())];
    // A receiver can be drawn several times, but its hit is played and its zero damage recorded
    // only the first time. The list also tells the end of the method which units have to be
    // refreshed.
    if (std::ranges::find(reached, &receiver) == reached.end()) {
      reached.push_back(&receiver);
      show.PlayHits(specialFX, attacker, receiver, false);
      record.addDamageToHero(receiver, 0);
    }
    // The copy has to be made before the original's duration is set to 0, or it would be cloned
    // from an effect that has already ended. The giver loses the debuff even if the receiver does
    // not take the copy.
    CombatEffect* const moved = Copy(debuff, mission, receiver);
    debuff.duration = 0;
    if (!moved || !receiver.addEffect(mission, &attacker, *moved, moment, &record)) continue;
    // Only an effect that the receiver has accepted is started and recorded.
    moved->start(mission, moment, &record);
    record.addEffectToHero(receiver, moved->type, 1);
    // A DuplicateEffect rule set to "last_stolen" that gets the same record copies this effect. It
    // has to be the receiver's copy, since the original has just been ended.
    record.lastEffectPurgedTransferredOrStolen = moved;
  }
  // The refresh waits until all debuffs have moved, so a unit that was drawn several times is
  // refreshed once.
  giver.EffectsDirty(mission, moment);
  for (BattleEntity* receiver : reached) receiver->EffectsDirty(mission, moment);
  return false;
}

void AbilitySecondaryEffect_DuplicateEffect::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"hit_event", "hitEvent"}, hitEvent);
  f({"duplicate_char_count", "duplicateCharCount"}, duplicateCharCount);
  effects.Describe(f);
}

// Without target data the receivers are the target's team, with "self" the target alone, and with
// other text the team that opposes the target. Sides are counted from the target and not from the
// attacker.
void AbilitySecondaryEffect_DuplicateEffect::FindReceivers(BattleEntity& target, const MissionInstance& mission,
                                                           std::vector<BattleEntity*>& receivers) const {
  const bool isForOwnSide = targetData.text.empty();
  if (targetData.text == "self")
    receivers.assign({&target});
  else
    mission.getEntitiesFromTeam(isForOwnSide ? target.teamType : BaseMissionData::opposingTeam(target.teamType), false,
                                true, receivers);
  // The target already carries the originals, so it gets copies only if "self" asks for them.
  if (isForOwnSide) std::erase(receivers, &target);
  // Units are dropped at random until the limit is met: with 5 receivers and a limit of 2, three
  // are dropped. A negative limit has to become 0 before the cast, because as an unsigned number
  // it would be huge and remove the limit.
  while (receivers.size() > static_cast<std::size_t>(std::max(duplicateCharCount, 0)))
    receivers.erase(receivers.begin() + static_cast<std::ptrdiff_t>(Random::Index(receivers.size())));
}

bool AbilitySecondaryEffect_DuplicateEffect::IsMeant(const CombatEffect& effect) const {
  // A list of types decides alone: effects named there are copied even if they are not spreadable
  // or the rest of the filter would refuse them.
  if (!effects.specificEffects.IsEmpty()) return effects.specificEffects.TypeSet().Has(effect.type);
  return effect.isSpreadable() && effects.Has(effect.type);
}

bool AbilitySecondaryEffect_DuplicateEffect::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                                   MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;

  const bool isLastStolen = effects.specificEffects == "last_stolen";
  // For "last_stolen" the list starts empty, and IsMeant is not called, so that text is not looked
  // up as a list of types.
  SomeEffects originals(target, [&](const CombatEffect& effect) { return !isLastStolen && IsMeant(effect); });
  // If the record holds no such effect, the list stays empty and nothing is copied.
  if (isLastStolen && record.lastEffectPurgedTransferredOrStolen)
    originals.push_back(record.lastEffectPurgedTransferredOrStolen);
  UnitList receivers;
  FindReceivers(target, mission, receivers);
  // The count limits the originals and not the copies: 2 originals and 3 receivers give up to 6
  // copies.
  for (auto left = static_cast<std::int32_t>(data1); left > 0 && !originals.empty(); --left) {
    const CombatEffect& original = originals.TakeAny();
    for (BattleEntity* receiver : receivers) {
      show.PlayHits(specialFX, attacker, *receiver, false);
      Show& moment = MomentOf(hitEvent, attacker, mission, show);
      CombatEffect* const copy = Copy(original, mission, *receiver);
      // A failed copy skips this receiver only, and the others still get theirs.
      if (!copy) continue;
      if (receiver->addEffect(mission, &attacker, *copy, moment, &record)) copy->start(mission, moment, &record);
      receiver->EffectsDirty(mission, moment);
    }
  }
  return false;
}

void AbilitySecondaryEffect_TransmuteEffects::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  effects.DescribePolarities(f);
  DescribeText(f, {"specific_effects", "filter"}, effects.specificEffects);
  f.List({"effects", "TransmuteResultBinders"}, TransmuteResults, secondaryEffectKinds);
}

// All conditions have to hold together, so a type on the list is still refused if the flag for its
// polarity is off. An empty list accepts all types.
bool AbilitySecondaryEffect_TransmuteEffects::IsMeant(const CombatEffect& effect) const {
  if (effect.persistent || !effect.isPurgeable()) return false;
  if (effects.includeVisualEffectsOnly && !CombatEffect::isVisualEffect(effect.type)) return false;
  const EffectPolarity polarity = CombatEffect::getEffectPolarity(effect.type);
  if (polarity == EffectPolarity::Positive && !effects.includePositive) return false;
  if (polarity == EffectPolarity::Negative && !effects.includeNegative) return false;
  return effects.specificEffects.IsEmpty() || effects.specificEffects.TypeSet().Has(effect.type);
}

bool AbilitySecondaryEffect_TransmuteEffects::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                                    MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  // The count goes through the packet so that the mods can change it, and it is read back from
  // there after the proc check.
  packet.effect.data1 = data1;
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;

  SomeEffects candidates(target, [this](const CombatEffect& effect) { return IsMeant(effect); });
  // The search runs from the back, so of several evasion effects the one that comes last in the
  // unit's list is found.
  const auto evasion = std::find_if(candidates.rbegin(), candidates.rend(), [](const CombatEffect* effect) {
    return effect->type == EffectType::Evasion || effect->type == EffectType::EvasionEmpowered;
  });
  auto left = static_cast<std::int32_t>(packet.effect.data1);
  if (left > 0 && evasion != candidates.rend()) {
    (*evasion)->duration = 0;  // otherwise the unit would evade the purge
    // The base of a reverse iterator lies one element behind the one it points to, hence the step:
    // for the element at index 2 the base is index 3, and after std::next it is index 2. The
    // iterator is not used again after the erase.
    candidates.erase(std::next(evasion).base());
    GiveResults(attacker, target, packet.ability, mission, show, record);
    // The evasion effect uses up one of the count, so a count of 3 leaves at most 2 random draws.
    --left;
  }
  for (; left > 0 && !candidates.empty(); --left) {
    candidates.TakeAny().purgeEffect(mission, &attacker, &record, show, EffectType::None);
    // The results are given once for each removed effect. They are not among the candidates, so
    // they cannot be transmuted again in this call.
    GiveResults(attacker, target, packet.ability, mission, show, record);
  }
  target.EffectsDirty(mission, show);
  return false;
}

void AbilitySecondaryEffect_TransmuteEffects::GiveResults(BattleEntity& attacker, BattleEntity& target,
                                                          Ability* ability, MissionInstance& mission, Show& show,
                                                          AttackRecord& record) const {
  // Each result gets a packet of its own, so values written by one result do not reach the next
  // through a shared packet.
  for (const auto& result : TransmuteResults) {
    AttackPacket& packet = mission.GetOrCreatePacket(attacker, &target, attacker.Element, attacker.Faction, ability);
    // A result that returns true with an effect type set has only described an effect in the
    // packet, which is built and added here. Other results need nothing more.
    if (result->apply(attacker, target, packet, mission, show, record) && packet.effect.type != EffectType::None) {
      // This has to be cleared before the factory is given the packet's effect.
      packet.effect.forceCrit = false;
      CombatEffect& effect = CombatEffect::factory(mission, &attacker, target, packet.effect);
      if (target.addEffect(mission, &attacker, effect, show, &record)) effect.start(mission, show, &record);
    }
    // The packet goes back to the pool whether or not an effect was built, and only after the last
    // use of its data.
    mission.ReleasePacketToPool(packet);
  }
}

std::int32_t AbilitySecondaryEffect_TransmuteEffects::evaluateTarget(BattleEntity& attacker, BattleEntity& target,
                                                                     MissionInstance&) const {
  // The score starts as the number of effects that are not persistent and whose polarity is
  // switched on. Neutral effects do not add to it.
  auto score = static_cast<std::int32_t>(std::ranges::count_if(target.Effects(), [this](const CombatEffect* effect) {
    const EffectPolarity polarity = CombatEffect::getEffectPolarity(effect->type);
    return !effect->persistent && ((effects.includePositive && polarity == EffectPolarity::Positive) ||
                                   (effects.includeNegative && polarity == EffectPolarity::Negative));
  }));
  // Returns before the mods are asked, so they cannot give a score to a target that has nothing to
  // count. With 3 effects and a mod worth 2 the score is 5.
  if (score == 0) return 0;
  for (const auto& mod : applyMods) score += mod->evaluateTarget(attacker, target);
  for (const auto& mod : procMods) score += mod->evaluateTarget(attacker, target);
  return score;
}

bool GroupEffect::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, MissionInstance& mission,
                        Show& show, AttackRecord& record) const {
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  UnitList group;
  GetPossibleTargets(group, mission, &attacker, &attacker, &target, targetting, &record, false, true);
  // ApplyTo may rely on a group with at least one unit, which Mean needs for its division.
  if (!group.empty()) ApplyTo(group, attacker, show);
  return false;
}

void AbilitySecondaryEffect_NormalizeHP::ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&,
                                                 Show& show) const {
  // The mean is one of fractions and not of points, and it is fixed before any unit changes.
  // Fractions of 1 and 0.5 give 0.75, so units with an HP stat of 100 and 200 end at 75 and 150.
  const float part = Mean(group, [](const BattleEntity& unit) { return unit.getStatValue(StatType::HPPercent); });
  for (BattleEntity* unit : group) {
    unit->SetCurrentHP(part * unit->getStatValue(StatType::HP));
    show.UpdateHP(*unit);
  }
}

void AbilitySecondaryEffect_NormalizeInit::ApplyTo(std::span<BattleEntity* const> group, const BattleEntity& attacker,
                                                   Show& show) const {
  static constexpr float toGo = MissionInstance::TURN_GO_THRESHOLD;
  // Each value is limited to the range from 0 to the threshold first, so one unit far ahead or
  // below zero cannot distort the mean. Values of -10%, 50% and 130% of the threshold count as 0%,
  // 50% and 100%, which gives 50%.
  const float initiative = Mean(
      group, [](const BattleEntity& unit) { return std::clamp(unit.getStatValue(StatType::Initiative), 0.0f, toGo); });
  for (BattleEntity* unit : group) {
    // The attacker ends exactly one threshold above the others and so never falls below the
    // threshold itself: in the same example it gets 150% and the others 50%.
    unit->SetStatBaseValue(StatType::Initiative, unit == &attacker ? initiative + toGo : initiative);
    show.UpdateAttackOrder(*unit);
  }
}

void AbilitySecondaryEffect_NormalizeStat::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"stat", "statToNormalize"}, statToNormalize);
}

void AbilitySecondaryEffect_NormalizeStat::ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&,
                                                   Show&) const {
  // The mean is complete before the first value is written, so the order of the units does not
  // matter. Values of 80 and 120 give both units 100.
  const float mean = Mean(group, [this](const BattleEntity& unit) { return unit.getStatValue(statToNormalize); });
  for (BattleEntity* unit : group) unit->SetStatBaseValue(statToNormalize, mean);
}

void AbilitySecondaryEffect_SoulCut::ApplyTo(std::span<BattleEntity* const> group, const BattleEntity&, Show&) const {
  // Only a flag changes, so health and current effects stay as they are, and this rule never sets
  // the flag back.
  for (BattleEntity* unit : group) unit->allowResurrect = false;
}

}  // namespace corvane

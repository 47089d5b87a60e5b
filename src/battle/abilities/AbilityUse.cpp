/*
 * Carries out one use of an ability: finds the units it reaches, computes each hit, applies the
 * effects and attaches the visuals to moments of the show. Ability::apply settles the target and
 * hands over to a short-lived AbilityUse, whose Run fixes the order of the steps. The damage of a
 * hit travels in an AttackPacket that the damager fills, modifiers and stats adjust and the
 * mission evaluates, after which it returns to a pool. Results are summed in total_, which later
 * decides about the camera. Effects go back through Ability::applyEffect, which also works without
 * a record.
 */
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityHitData.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/UnitList.h"
#include "battle/abilities/events.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterXML.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

/// Returns the unit's guard if it is awake and not on the attacker's side, otherwise the unit itself.
BattleEntity& WhoTakesIt(BattleEntity& target, const BattleEntity& attacker) {
  BattleEntity* const defender = DefenderOf(target);
  // A guard does not step in against its own side, so friendly effects reach the unit they were
  // meant for. A dead, stunned or sleeping guard is passed over too.
  const bool defends = defender && !defender->Dead &&
                       !BattleEntity::IsSameTeam(defender->teamType, attacker.teamType) &&
                       !defender->IsStunnedOrAsleep();
  return defends ? *defender : target;
}

/// Limits a reduction: it counts fully up to the falloff, then approaches the cap.
float SoftenedReduction(float reduction, const BattleNumbers& numbers) {
  const float falloff = numbers.damageReductionFalloff;
  const float rest = numbers.damageReductionCap - falloff;
  // Up to the falloff the value is returned as it is, negative ones included. If cap and falloff
  // are equal, the division below would be by zero, so the result is held at the falloff instead.
  if (reduction <= falloff || rest == 0) return std::min(reduction, falloff);
  // The curve leaves the falloff without a jump. With a falloff of 0.5, a cap of 0.75 and a
  // reduction of 0.75, the exponent is 1, the sigmoid about 0.731 and the result 0.5 + 0.25 *
  // 0.462, about 0.616.
  const double power = std::exp(static_cast<double>((reduction - falloff) / rest));
  // A very large exponent overflows to infinity, and infinity divided by infinity is not a number,
  // so the limit of 1 is used directly.
  const double sigmoid = std::isinf(power) ? 1 : power / (power + 1);
  return falloff + rest * static_cast<float>((sigmoid - 0.5) * 2);
}

/// One use of an ability. Applies its rules and shows them in the same order.
class AbilityUse {
 public:
  // Apart from the camera list the object holds references only, so everything passed in must
  // outlive it.
  AbilityUse(Ability& ability, MissionInstance& mission, BattleEntity& attacker, BattleEntity& target,
             AttackRecord& record)
      : ability_(ability),
        rules_(ability.rules()),
        mission_(mission),
        attacker_(attacker),
        target_(target),
        record_(record),
        group_(mission.group()),
        total_(mission.GetOrCreatePacket(attacker, &target, attacker.Element, attacker.Faction, &ability)) {}

  // The camera step comes after the hits because it needs their kills, crits and units, even
  // though it is attached to the opening. Effects before the damager run ahead of StrikeAll, so
  // the first hit already meets the changed units.
  void Run(Show& opening) {
    ShowApproach(opening);
    ShowEvents(opening);
    if (!rules_.PreDamagerEffects.empty())
      ApplyEach(rules_.PreDamagerEffects, target_, group_.When(rules_.PredamagerEffectEvent, attacker_, 1));
    Show* last = StrikeAll();
    // Without a hit there is no impact to attach to, so the secondary effects and the total report
    // use this named moment.
    if (!last) last = &group_.When(rules_.SecondaryEffectEvent, ability_.parent(), 0);
    ApplyEach(rules_.SecondaryEffects, target_, *last);
    ShowActionCamera(opening);
    mission_.reportAttack(total_, *last, AttackPhase::Total, &record_);
    ShowReturn();
  }

 private:
  BattleEntity& Owner() const { return ability_.parent(); }
  bool IsEnemy(const BattleEntity& unit) const { return !BattleEntity::IsSameTeam(unit.teamType, attacker_.teamType); }

  // --- rules ---
  void ApplyEach(const Rules<AbilitySecondaryEffect>& effects, BattleEntity& target, Show& show) {
    if (effects.empty()) return;
    UnitList units;
    for (const auto& effect : effects) {
      // Targets are looked up anew for each effect: each has its own targeting and count, and an
      // earlier effect may have changed which units qualify.
      getTargets(units, mission_, target, attacker_, effect->targetting, effect->targetCount, effect->canTargetDead(),
                 effect->targetData, &record_);
      for (BattleEntity* unit : units) {
        Involve(*unit);
        ability_.applyEffect(mission_, *effect, attacker_, *unit, show, &record_);
      }
    }
  }

  // A chance of 1 or more succeeds without drawing a random number. Below that the roll must be
  // smaller than the chance: with a proc of 0.25, a roll of 0.24 acts and one of 0.25 does not.
  static bool Rolls(const AbilityBaseDamagerMod& mod) { return mod.proc >= 1 || Random::rollPercent() < mod.proc; }

  /// Returns the moment of the last impact, or null.
  Show* StrikeAll() {
    Show* last = nullptr;
    const AbilityBaseDamager* const damager = rules_.damager();
    const std::int32_t ownHits = damager ? damager->hits : 0;
    // The course is shared with afterHit, and the loop reads course.hits again on each pass, so a
    // change to it there alters how many hits follow. Without a damager it starts at 0, the loop
    // is not entered and null is returned.
    AbilityBaseDamagerMod::Course course{ability_, ownHits, ownHits};
    for (std::int32_t number = 1; number <= course.hits; ++number) {
      // Each hit starts from the original target, so a redirect lasts for one hit. The modifiers
      // form a chain: each chooses from the target left by the one before, and null keeps that
      // target.
      BattleEntity* target = &target_;
      for (const auto& mod : rules_.BaseDamagerMods)
        if (mod->ActsOnHit(number) && Rolls(*mod))
          if (BattleEntity* const chosen = mod->chooseTarget(mission_, *target))
            record_.originalTarget = target = chosen;
      Involve(*target);

      // Hits beyond the damager's own are counted from 1 again. With 2 own hits, hit 3 uses the
      // first attackLoop moment.
      if (number > ownHits && !rules_.ExtraHitsAnim.empty())
        group_.When("attackLoop", Owner(), number - ownHits).PlayAnimation(attacker_, rules_.ExtraHitsAnim);
      // The result can be dereferenced here, since ShowHit skips impacts only for additional
      // targets.
      last = ShowHit(number, *target, false);
      ShowReaction(*target, *last);

      AttackPacket& hit = Strike(*target, number, *last);
      // The block depends on the evaluated packet and so has to follow Strike, while the reaction
      // above does not look at the outcome.
      ShowBlock(*target, hit, *last);
      Count(hit);
      total_.isCritical |= hit.isCritical;
      total_.killedTarget |= hit.killedTarget;
      const AbilityBaseDamagerMod::Hit done{mission_, attacker_, *target, number, hit, record_, *last};
      // This roll is separate from the one for choosing a target, so a modifier may redirect a hit
      // and still miss out here. A critCount or killCount of 1 or more asks for a crit or a kill
      // by this very hit.
      for (const auto& mod : rules_.BaseDamagerMods)
        if (mod->ActsOnHit(number) && Rolls(*mod) && (mod->critCount < 1 || hit.isCritical) &&
            (mod->killCount < 1 || hit.killedTarget) && (!mod->artifactRequired || attacker_.IsArtifactEquipped))
          mod->afterHit(done, course);
      mission_.reportAttack(hit, *last, AttackPhase::Hit, &record_);
      if (damager->aoe == 1 || hit.aoe) StrikeOthers(*target, number, *last);
      // The release comes last because afterHit, the report and the area check all read the
      // packet.
      mission_.ReleasePacketToPool(hit);
    }
    return last;
  }

  // Repeats a hit on other units of the target's side. A guard may step in for each neighbour, so
  // one guard can be struck several times by the same hit.
  void StrikeOthers(const BattleEntity& target, std::int32_t number, Show& main) {
    UnitList side;
    mission_.getEntitiesFromTeam(target.teamType, false, true, side);
    for (BattleEntity* neighbour : side) {
      if (neighbour == &target_) continue;
      BattleEntity& unit = WhoTakesIt(*neighbour, attacker_);
      Involve(unit);
      Show* const own = ShowHit(number, unit, true);
      // A neighbour without an impact of its own shares the moment of the main hit.
      Show& moment = own ? *own : main;
      AttackPacket& hit = Strike(unit, number, moment);
      Count(hit);
      ShowReaction(unit, main);
      ShowBlock(unit, hit, main);
      mission_.reportAttack(hit, moment, AttackPhase::Hit, &record_);
      mission_.ReleasePacketToPool(hit);
    }
  }

  // Used for main and additional hits alike. StrikeAll alone sets isCritical and killedTarget of
  // the total, so the death of a neighbour raises kills without setting killedTarget.
  void Count(const AttackPacket& hit) {
    total_.actualDamageDealt += hit.actualDamageDealt;
    total_.crits += hit.isCritical;
    total_.kills += hit.killedTarget;
  }

  // Computes one hit on one unit. The returned packet is still in use, and the caller must release
  // it after reading it. Pre-hit effects come first so that their changes to the units count in
  // the damage, and hit effects follow the evaluation.
  AttackPacket& Strike(BattleEntity& target, std::int32_t number, Show& show) {
    ApplyEach(rules_.PreHitEffects, target, show);
    AttackPacket& packet = mission_.GetOrCreatePacket(attacker_, &target, Owner().Element, Owner().Faction, &ability_);
    rules_.damager()->apply(attacker_, target, packet);
    const AbilityBaseDamagerMod::Hit hit{mission_, attacker_, target, number, packet, record_, show};
    for (const auto& mod : rules_.BaseDamagerMods) mod->apply(hit);
    // Both factors come after the modifiers and therefore scale their share too. A power of 100
    // with an AllDamage of 1.5 becomes 150, and a softened reduction of 0.2 leaves 120.
    packet.initialPower *= attacker_.getStatValue(StatType::AllDamage);
    packet.initialPower *= 1 - SoftenedReduction(target.getStatValue(StatType::DamageReduction), mission_.numbers);
    mission_.evaluateAttack(attacker_, target, packet, show, &record_);
    ApplyEach(rules_.HitEffects, target, show);
    return packet;
  }

  // --- visuals ---
  void ShowApproach(Show& opening) {
    // An approaching attacker skips the turning below. ShowReturn makes the same distinction,
    // moving it back to its root instead of resetting its facing, so the two methods must be
    // changed together.
    if (rules_.Approach) {
      opening.Approach(attacker_, target_, rules_.Anim, rules_.Approach->ApproachPerc * target_.ApproachMult);
      return;
    }
    switch (rules_.Face) {
      case AbilityXML::Facing::Target:
        if (IsEnemy(target_)) opening.Face(attacker_, target_);
        break;
      case AbilityXML::Facing::TargetTeam:
        opening.Face(attacker_, WorldPointTargetType::EnemyTeam);
        break;
      case AbilityXML::Facing::StageCenter:
        opening.Face(attacker_, WorldPointTargetType::StageCenter);
        break;
      case AbilityXML::Facing::None:
        break;
    }
  }

  void ShowEvents(const Show& opening) {
    if (!opening.IsSeen()) return;
    // Only the exact text "target" selects the target; with another value the event plays on the
    // attacker.
    for (const auto& event : rules_.FXEvents)
      group_.When(event->eventName, Owner(), event->eventTargetCount)
          .Play(attacker_, event->target == "target" ? target_ : attacker_, *event);
  }

  /// Returns the moment of impact, or null if an additional target has none.
  Show* ShowHit(std::int32_t number, const BattleEntity& target, bool isAOEHit) {
    const auto& hits = rules_.damager()->hitFX;
    Show* impact = nullptr;
    const auto showImpact = [&](std::string_view event, std::int32_t count, const Rules<FXBaseDataBlock>& blocks) {
      // A count of -1 means the number of the current hit, so hit 2 waits for the second such
      // event. Each entry overwrites impact, which makes the last one shown the returned moment.
      impact = &group_.When(event, Owner(), count == -1 ? number : count);
      for (const auto& block : blocks) impact->Play(attacker_, target, *block);
      if (blocks.empty() && IsEnemy(target)) impact->PlayDefaultHit(attacker_, target);
    };
    if (hits.empty()) showImpact("hit", number, {});
    for (const auto& hit : hits) {
      // If this drops every entry, impact stays null and StrikeOthers falls back to the main hit.
      if (isAOEHit && !hit->aoeEnabled) continue;
      if (!hit->launchEventName.empty()) {
        Show& launch =
            group_.When(hit->launchEventName, Owner(), hit->launchEventCount == -1 ? number : hit->launchEventCount);
        if (launch.IsSeen()) {
          for (const auto& block : hit->LaunchVFXData) launch.Play(attacker_, attacker_, *block);
          for (const auto& block : hit->Flying())
            if (!dynamic_cast<const SFXDataBlock*>(block.get())) launch.Play(attacker_, target, *block);
        }
      }
      showImpact(hit->hitEventName, hit->hitEventCount, hit->HitFXData);
    }
    return impact;
  }

  /// The parts of a large unit react together: only the part named in the definition plays the animation.
  void ShowReaction(const BattleEntity& target, Show& hit) {
    if (!hit.IsSeen() || !IsEnemy(target)) return;
    const BattleEntity* reacting = &target;
    // If the named part is not among the units found, the struck unit reacts itself.
    if (target.xml && !target.xml->RecoilParentName.empty()) {
      UnitList side;
      mission_.getEntitiesFromTeam(target.teamType, false, true, side);
      const auto parent = std::ranges::find(side, target.xml->RecoilParentName, &BattleEntity::XmlName);
      if (parent != side.end()) reacting = *parent;
    }
    hit.PlayHitSequence(*reacting);
  }

  /// Units that take a weak hit play the block animation, unless it is critical or kills them.
  void ShowBlock(const BattleEntity& target, const AttackPacket& hit, Show& moment) {
    if (hit.isWeak && !hit.isCritical && !hit.killedTarget && moment.IsSeen() && IsEnemy(target) &&
        !target.IsStunnedOrAsleep() && !(target.xml && !target.xml->RecoilParentName.empty()))
      moment.PlayAnimation(target, "block");
  }

  // Keeps each unit once, and collects nothing for an ability without a camera sequence. The
  // const_cast is there because UnitList stores non-const pointers.
  void Involve(const BattleEntity& unit) {
    if (!rules_.ActionCamSequence.empty() && std::ranges::find(involved_, &unit) == involved_.end())
      involved_.push_back(const_cast<BattleEntity*>(&unit));
  }

  void ShowActionCamera(Show& opening) {
    if (rules_.ActionCamSequence.empty() || !opening.IsSeen() || attacker_.teamType != TeamType::Player ||
        attacker_.HasEffectOfAnyType({EffectType::Confuse, EffectType::ConfuseEmpowered}))
      return;
    // The debug setting overrides the mission's permission and the chance, but not the conditions
    // above.
    const bool always = BuildConfig::GetBoolConfigValue("CAMERA_DEBUG");
    if (!always && !mission_.actionCamAllowed()) return;
    // A kill takes precedence over a crit. These settings matter only if the ability has no chance
    // of its own, and a missing setting counts as 0.
    const char* const usual = total_.kills > 0   ? "actionCamKillChance"
                              : total_.crits > 0 ? "actionCamCritChance"
                                                 : "actionCamNonCritChance";
    const float chance = ability_.actionCamChance.value_or(mission_.data->gameDefs.GetOr(usual, 0.0f));
    if (chance <= Random::rollPercent() && !always) return;
    std::vector<QxGukey> others;
    for (const BattleEntity* unit : involved_) others.push_back(unit->uniqueID);
    group_.PlayAtNormalSpeed();
    opening.ActionCamera(attacker_, target_, others, rules_.ActionCamSequence);
  }

  void ShowReturn() {
    if (rules_.Approach) group_.When("resetToRoot", Owner(), 0).MoveToRoot(attacker_, rules_.Approach->ResetTime);
    Show& end = group_.When("animComplete", Owner(), 0);
    if (!rules_.Approach && rules_.Face != AbilityXML::Facing::None) end.ResetFacing(attacker_);
    if (attacker_.teamType == TeamType::Player)
      end.Fire<TutorialCountPlayerAttackMessage>();
    else
      end.Fire<TutorialCountEnemyAttackMessage>();
  }

  Ability& ability_;
  const PreparedAbility& rules_;
  MissionInstance& mission_;
  BattleEntity& attacker_;
  BattleEntity& target_;
  AttackRecord& record_;
  ShowGroup& group_;
  AttackPacket& total_;
  UnitList involved_;  ///< units for the camera
};

}  // namespace

void Ability::apply(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target, AttackRecord& record) {
  Show& opening = mission.group().At(&attacker);
  opening.PlayAnimation(attacker, rules_->Anim);
  BattleEntity* struck = &target;
  // A damaging ability aimed at the attacker's own side is turned on a random enemy, unless
  // confusion or provocation is at work. If there is no enemy the use ends here, with the
  // animation already requested but uses not raised.
  if (rules_->damager() && BattleEntity::IsSameTeam(target.teamType, attacker.teamType) &&
      !attacker.HasEffectOfAnyType(
          {EffectType::Confuse, EffectType::ConfuseEmpowered, EffectType::Provoke, EffectType::ProvokeEmpowered})) {
    UnitList enemies;
    mission.getEntitiesFromTeam(BaseMissionData::opposingTeam(attacker.teamType), false, true, enemies);
    if (enemies.empty()) return;
    struck = enemies[Random::Index(enemies.size())];
  }
  AbilityUse(*this, mission, attacker, *struck, record).Run(opening);
  ++uses;
}

void Ability::applyEffect(MissionInstance& mission, const AbilitySecondaryEffect& effect, BattleEntity& attacker,
                          BattleEntity& target, Show& show, AttackRecord* record) {
  std::optional<AttackRecord> empty;
  // The caller may pass no record. A temporary one is then built inside the optional, which lives
  // until the end of the method and so outlasts each use of the pointer.
  if (!record) record = &empty.emplace(&attacker, this, &target);
  BattleEntity& reached = WhoTakesIt(target, attacker);
  AttackPacket& packet = mission.GetOrCreatePacket(attacker, &reached, parent_->Element, parent_->Faction, this);
  // If the effect returns false, evaluation and visuals are skipped, but the packet is released
  // all the same. checkActualResults has to come after evaluateAttack, as it works on the
  // evaluated packet.
  if (effect.apply(attacker, reached, packet, mission, show, *record)) {
    mission.evaluateAttack(attacker, reached, packet, show, record);
    effect.checkActualResults(attacker, reached, mission, show, packet, *record);
    if (!effect.hitFX.empty()) show.PlayHits(effect.hitFX, attacker, reached, true);
  }
  mission.ReleasePacketToPool(packet);
}

}  // namespace corvane

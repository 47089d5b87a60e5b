#include "battle/units/CharacterAIXML.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterAI.h"

namespace corvane {

namespace {

std::int32_t Living(const MissionInstance& mission, TeamType team) {
  std::int32_t count = 0;
  for (const BattleEntity* unit : mission.allCharacters)
    count += mission.getTeam(unit->teamType) == mission.getTeam(team) && unit->HP() > 0;
  return count;
}

enum class AICount { Actions, LivingAllies, LivingEnemies, StateTurns, StateTurnsTotal, Turns };

template <AICount what>
struct BasedOnCount final : CharacterAIStateTransition_BasedOnCount {
  std::int32_t Count(const MissionInstance& mission, const CharacterAI& ai, const BattleEntity& parent) const override {
    switch (what) {
      case AICount::Actions:
        return parent.ActionsTaken;
      case AICount::LivingAllies:
        return Living(mission, parent.teamType);
      case AICount::LivingEnemies:
        return Living(mission, MissionInfo::opposingTeam(parent.teamType));
      case AICount::StateTurns:
        return ai.turnsInThisState();
      case AICount::StateTurnsTotal:
        return ai.totalTurnsInThisState();
      case AICount::Turns:
        return parent.TurnsTaken;
    }
    return 0;
  }
};

}  // namespace

const Kinds<CharacterAIStateTransition> transitionKinds = {
    Kind<BasedOnCount<AICount::Actions>>{"actionstaken", 0},
    Kind<CharacterAIStateTransition_BasedOnEffect>{"basedoneffect", 1},
    Kind<BasedOnCount<AICount::LivingAllies>>{"allycount", 2},
    Kind<BasedOnCount<AICount::LivingEnemies>>{"enemycount", 3},
    Kind<CharacterAIStateTransition_BasedOnStat>{"basedonstat", 4},
    Kind<BasedOnCount<AICount::StateTurns>>{"stateturns", 5},
    Kind<BasedOnCount<AICount::StateTurnsTotal>>{"statetotalsturns", 6},
    Kind<BasedOnCount<AICount::Turns>>{"turnstaken", 7},
    Kind<CharacterAIStateTransition_Delayed>{"", 8}};
const Kinds<CharacterAITrigger> triggerKinds = {Kind<CharacterAITrigger_CharacterDeath>{"basedondeath", 0}};
const Kinds<CharacterAITriggerResult> triggerResultKinds = {
    Kind<CharacterAITriggerResult_AddEffect>{"add_effect", 0},
    Kind<CharacterAITriggerResult_ActivateAbility>{"activate_ability", 1}};

// --- transitions ---

void CharacterAIStateTransition::Describe(Fields& f) { f({"state", "stateName"}, stateName); }

void CharacterAIStateTransition_BasedOnCount::Describe(Fields& f) {
  CharacterAIStateTransition::Describe(f);
  f("threshold", threshold);
  f({"threshold_compare", "thresholdCompare"}, thresholdCompare);
}

bool CharacterAIStateTransition_BasedOnCount::isTriggered(const MissionInstance& mission, const CharacterAI& ai,
                                                          const BattleEntity& parent) const {
  return DoCompare(thresholdCompare, static_cast<float>(Count(mission, ai, parent)), static_cast<float>(threshold));
}

void CharacterAIStateTransition_BasedOnEffect::Describe(Fields& f) {
  CharacterAIStateTransition::Describe(f);
  DescribeText(f, {"effects", "typeList"}, typeList);
}

bool CharacterAIStateTransition_BasedOnEffect::isTriggered(const MissionInstance&, const CharacterAI&,
                                                           const BattleEntity& parent) const {
  return parent.HasEffectOfAnyType(typeList.TypeSet());
}

void CharacterAIStateTransition_BasedOnStat::Describe(Fields& f) {
  CharacterAIStateTransition::Describe(f);
  f({"target_stat", "targetStat"}, targetStat);
  f({"target_scale", "targetScalingFactor"}, targetScalingFactor);
  f({"threshold_compare", "thresholdCompare"}, thresholdCompare);
  f({"threshold_stat", "thresholdStat"}, thresholdStat);
  f({"threshold_scale", "thresholdScalingFactor"}, thresholdScalingFactor);
}

bool CharacterAIStateTransition_BasedOnStat::isTriggered(const MissionInstance&, const CharacterAI&,
                                                         const BattleEntity& parent) const {
  return DoCompare(thresholdCompare, parent.getStatValue(targetStat) * targetScalingFactor,
                   parent.getStatValue(thresholdStat) * thresholdScalingFactor);
}

void CharacterAIStateTransition_Delayed::Describe(Fields& f) {
  CharacterAIStateTransition::Describe(f);
  f("doTrigger", doTrigger);
}

// --- triggers ---

void CharacterAITriggerResult_AddEffect::Describe(Fields& f) {
  f.List({"effects", "SecondaryEffectBinders"}, SecondaryEffects, secondaryEffectKinds);
}

void CharacterAITriggerResult_AddEffect::trigger(MissionInstance& mission, Show& show, BattleEntity& parent) const {
  AttackRecord record(&parent, nullptr, &parent);
  for (const auto& effect : SecondaryEffects) {
    AttackPacket& packet = mission.GetOrCreatePacket(parent, &parent, parent.Element, parent.Faction, nullptr);
    if (effect->apply(parent, parent, packet, mission, show, record)) {
      mission.evaluateAttack(parent, parent, packet, show, nullptr);
      show.PlayHits(effect->hitFX, parent, parent, true);
    }
    mission.ReleasePacketToPool(packet);
  }
}

void CharacterAITriggerResult_ActivateAbility::Describe(Fields& f) {
  f({"ability_ainame", "abilityAIName"}, abilityAIName);
}

void CharacterAITriggerResult_ActivateAbility::trigger(MissionInstance& mission, Show& show,
                                                       BattleEntity& parent) const {
  for (const auto& ability : parent.Abilities) {
    if (ability->aiName() != abilityAIName) continue;
    ability->active = true;
    for (PassiveUse& use : ability->passives) use->missionBegin(use, mission, show);
  }
}

void CharacterAITrigger::Describe(Fields& f) {
  f({"name", "stateName"}, stateName);
  f({"max_trigger_count", "maxTriggerCount"}, maxTriggerCount, 0);
  f.List({"results", "resultBinders"}, results, triggerResultKinds);
}

void CharacterAITrigger_CharacterDeath::Describe(Fields& f) {
  CharacterAITrigger::Describe(f);
  f({"ainame", "characterAIName"}, characterAIName);
  f({"include_enemies", "includeEnemies"}, includeEnemies);
  f({"include_allies", "includeAllies"}, includeAllies);
}

bool CharacterAITrigger_CharacterDeath::IsSetOffBy(const BattleEntity& deceased, const BattleEntity& parent) const {
  if (!characterAIName.empty()) return deceased.AIName == characterAIName;
  return BattleEntity::IsSameTeam(deceased.teamType, parent.teamType) ? includeAllies : includeEnemies;
}

// --- the script ---

void CharacterAIStateAbilityRef::Describe(Fields& f) {
  f({"ainame", "AIName"}, AIName);
  f("weight", weight);
}

void CharacterAIState::Describe(Fields& f) {
  f({"name", "Name"}, Name);
  f.List({"transitions", "transitionBinders"}, transitions, transitionKinds);
  f.List({"abilities", "abilityRefs"}, abilityRefs, "abilityref");
}

void CharacterAIXML::Describe(Fields& f) {
  f.List("states", states, "state");
  f.List({"triggers", "triggerBinders"}, triggers, triggerKinds);
}

}  // namespace corvane

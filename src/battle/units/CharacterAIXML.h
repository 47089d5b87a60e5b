#pragma once

#include "battle/abilities/Targetting.h"
#include "battle/effects/EffectText.h"
#include "gamedata/Fields.h"
#include "gamedata/StatType.h"

namespace corvane {

class BattleEntity;
class CharacterAI;
class MissionInstance;
class Show;
struct AbilitySecondaryEffect;

/// Leads to another state of the script as soon as its condition holds, which is tested when the unit's turn begins.
struct CharacterAIStateTransition : Rule {
  std::string stateName;  ///< where it leads
  void Describe(Fields& f) override;
  virtual bool isTriggered(const MissionInstance& mission, const CharacterAI& ai, const BattleEntity& parent) const = 0;
};
extern const Kinds<CharacterAIStateTransition> transitionKinds;

struct CharacterAIStateTransition_BasedOnCount : CharacterAIStateTransition {
  std::int32_t threshold = 0;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance& mission, const CharacterAI& ai, const BattleEntity& parent) const override;

 protected:
  virtual std::int32_t Count(const MissionInstance&, const CharacterAI&, const BattleEntity& parent) const = 0;
};

struct CharacterAIStateTransition_BasedOnEffect final : CharacterAIStateTransition {
  EffectText typeList;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance&, const CharacterAI&, const BattleEntity& parent) const override;
};

/// Compares two stats, each times a factor.
struct CharacterAIStateTransition_BasedOnStat final : CharacterAIStateTransition {
  StatType targetStat = StatType::None;
  float targetScalingFactor = 1;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  StatType thresholdStat = StatType::None;
  float thresholdScalingFactor = 1;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance&, const CharacterAI&, const BattleEntity& parent) const override;
};

/// At once, if at all. JSON records only.
struct CharacterAIStateTransition_Delayed final : CharacterAIStateTransition {
  bool doTrigger = false;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance&, const CharacterAI&, const BattleEntity&) const override { return doTrigger; }
};

/// What a trigger does to the unit whose script it is.
struct CharacterAITriggerResult : Rule {
  virtual void trigger(MissionInstance& mission, Show& show, BattleEntity& parent) const = 0;
};
extern const Kinds<CharacterAITriggerResult> triggerResultKinds;

struct CharacterAITriggerResult_AddEffect final : CharacterAITriggerResult {
  Rules<AbilitySecondaryEffect> SecondaryEffects;
  void Describe(Fields& f) override;
  void trigger(MissionInstance& mission, Show& show, BattleEntity& parent) const override;
};

struct CharacterAITriggerResult_ActivateAbility final : CharacterAITriggerResult {
  std::string abilityAIName;
  void Describe(Fields& f) override;
  void trigger(MissionInstance& mission, Show& show, BattleEntity& parent) const override;
};

/// What a death in the battle sets off.
struct CharacterAITrigger : Rule {
  std::string stateName;             ///< what the script calls it
  std::int32_t maxTriggerCount = 1;  ///< in one battle
  Rules<CharacterAITriggerResult> results;
  void Describe(Fields& f) override;
  virtual bool IsSetOffBy(const BattleEntity& deceased, const BattleEntity& parent) const = 0;
};
extern const Kinds<CharacterAITrigger> triggerKinds;

struct CharacterAITrigger_CharacterDeath final : CharacterAITrigger {
  std::string characterAIName;  ///< whose; else the sides count
  bool includeEnemies = true;
  bool includeAllies = false;
  void Describe(Fields& f) override;
  bool IsSetOffBy(const BattleEntity& deceased, const BattleEntity& parent) const override;
};

struct CharacterAIStateAbilityRef {
  std::string AIName;
  std::int32_t weight = 1;  ///< -1: all of these are equally likely, and others are not chosen
  void Describe(Fields& f);
};

struct CharacterAIState {
  std::string Name;
  Rules<CharacterAIStateTransition> transitions;
  std::vector<CharacterAIStateAbilityRef> abilityRefs;
  void Describe(Fields& f);
};

/// Which abilities an enemy may use when. It begins in the first state.
struct CharacterAIXML {
  static constexpr const char* XmlRoot = "ai";

  std::vector<CharacterAIState> states;
  Rules<CharacterAITrigger> triggers;
  void Describe(Fields& f);
};

}  // namespace corvane

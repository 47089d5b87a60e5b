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

/// Leads to another state of the script if its condition is met at the start of the unit's turn.
struct CharacterAIStateTransition : Rule {
  std::string stateName;  ///< next state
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

/// Compares two stats, each multiplied by a factor.
struct CharacterAIStateTransition_BasedOnStat final : CharacterAIStateTransition {
  StatType targetStat = StatType::None;
  float targetScalingFactor = 1;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  StatType thresholdStat = StatType::None;
  float thresholdScalingFactor = 1;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance&, const CharacterAI&, const BattleEntity& parent) const override;
};

/// Fulfilled immediately or never. Only in JSON records.
struct CharacterAIStateTransition_Delayed final : CharacterAIStateTransition {
  bool doTrigger = false;
  void Describe(Fields& f) override;
  bool isTriggered(const MissionInstance&, const CharacterAI&, const BattleEntity&) const override { return doTrigger; }
};

/// The result of a trigger for the script's unit.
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

/// Reacts to a death in the battle.
struct CharacterAITrigger : Rule {
  std::string stateName;             ///< name in the script
  std::int32_t maxTriggerCount = 1;  ///< per battle
  Rules<CharacterAITriggerResult> results;
  void Describe(Fields& f) override;
  virtual bool IsSetOffBy(const BattleEntity& deceased, const BattleEntity& parent) const = 0;
};
extern const Kinds<CharacterAITrigger> triggerKinds;

struct CharacterAITrigger_CharacterDeath final : CharacterAITrigger {
  std::string characterAIName;  ///< the dead unit; if empty, its team counts
  bool includeEnemies = true;
  bool includeAllies = false;
  void Describe(Fields& f) override;
  bool IsSetOffBy(const BattleEntity& deceased, const BattleEntity& parent) const override;
};

struct CharacterAIStateAbilityRef {
  std::string AIName;
  std::int32_t weight = 1;  ///< -1: only abilities with this weight are chosen, with equal probability
  void Describe(Fields& f);
};

struct CharacterAIState {
  std::string Name;
  Rules<CharacterAIStateTransition> transitions;
  std::vector<CharacterAIStateAbilityRef> abilityRefs;
  void Describe(Fields& f);
};

/// Defines which abilities an enemy uses in which state. The first state is the initial one.
struct CharacterAIXML {
  static constexpr const char* XmlRoot = "ai";

  std::vector<CharacterAIState> states;
  Rules<CharacterAITrigger> triggers;
  void Describe(Fields& f);
};

}  // namespace corvane

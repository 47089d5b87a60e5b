#pragma once

#include "gamedata/Fields.h"

namespace corvane {

/// Leads from one state of the script to another.
struct CharacterAIStateTransition : Rule {};
extern const Kinds<CharacterAIStateTransition> transitionKinds;

/// What a death in the battle sets off.
struct CharacterAITrigger : Rule {};
extern const Kinds<CharacterAITrigger> triggerKinds;

struct CharacterAIStateAbilityRef {
  std::string AIName;
  std::int32_t weight = 1;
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
  std::vector<CharacterAIState> states;
  Rules<CharacterAITrigger> triggers;
  void Describe(Fields& f);
};

}  // namespace corvane

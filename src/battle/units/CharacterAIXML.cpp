#include "battle/units/CharacterAIXML.h"

namespace corvane {

const Kinds<CharacterAIStateTransition> transitionKinds;
const Kinds<CharacterAITrigger> triggerKinds;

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

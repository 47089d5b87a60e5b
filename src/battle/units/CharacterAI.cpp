#include "battle/units/CharacterAI.h"

#include "battle/flow/BattleTrace.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterXML.h"

namespace corvane {

std::shared_ptr<CharacterAI> CharacterAI::Of(const std::shared_ptr<const CharacterXML>& xml) {
  if (!xml || !xml->AI || xml->AI->states.empty()) return nullptr;
  return std::make_shared<CharacterAI>(std::shared_ptr<const CharacterAIXML>(xml, &*xml->AI));
}

CharacterAI::CharacterAI(std::shared_ptr<const CharacterAIXML> script)
    : script_(std::move(script)), totalTurns_(script_->states.size()), triggerCounts_(script_->triggers.size()) {}

const CharacterAIState& CharacterAI::currentState() const { return script_->states[state_]; }

void CharacterAI::turnBegin(const MissionInstance& mission, const BattleEntity& parent) {
  ++turnsInThisState_;
  ++totalTurns_[state_];
  for (const auto& transition : currentState().transitions) {
    if (!transition->isTriggered(mission, *this, parent)) continue;
    const auto isMeant = [&](const CharacterAIState& state) { return state.Name == transition->stateName; };
    const auto next = std::find_if(script_->states.begin(), script_->states.end(), isMeant);
    if (BattleTrace::attacks)
      BattleTrace::Say({next == script_->states.end() ? "  ERROR - failed to find state " : "  moved AI to new state ",
                        transition->stateName});
    if (next == script_->states.end()) return;
    state_ = static_cast<std::size_t>(next - script_->states.begin());
    turnsInThisState_ = 0;
    return;
  }
}

void CharacterAI::characterDied(MissionInstance& mission, BattleEntity& parent, const BattleEntity& deceased,
                                Show& show) {
  for (std::size_t i = 0; i < script_->triggers.size(); ++i) {
    const CharacterAITrigger& trigger = *script_->triggers[i];
    if (triggerCounts_[i] >= trigger.maxTriggerCount || !trigger.IsSetOffBy(deceased, parent)) continue;
    ++triggerCounts_[i];
    if (BattleTrace::choices) BattleTrace::Say({"  triggered by the death of ", deceased.XmlName()});
    for (const auto& result : trigger.results) result->trigger(mission, show, parent);
  }
}

}  // namespace corvane

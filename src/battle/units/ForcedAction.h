#pragma once

#include "battle/units/HeroAIManager.h"

namespace corvane {

/// Returns the action that the unit's effects force, by default with its basic ability. `isOver` is true if the forced
/// action has become impossible and the unit does nothing.
std::optional<CharacterActionInfo> FindForcedAction(MissionInstance& mission, Show& show, BattleEntity& unit,
                                                    Ability& basic, bool& isOver);

}  // namespace corvane

#pragma once

#include "battle/units/HeroAIManager.h"

namespace corvane {

/// What a unit's own effects make it do, with its basic ability where they name no other. `isOver` when that has become
/// pointless and it does nothing at all.
std::optional<CharacterActionInfo> FindForcedAction(MissionInstance& mission, Show& show, BattleEntity& unit,
                                                    Ability& basic, bool& isOver);

}  // namespace corvane

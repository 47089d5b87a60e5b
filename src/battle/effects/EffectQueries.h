#pragma once

#include "battle/effects/EffectType.h"

namespace corvane {

class BattleEntity;
class CombatEffect;

// Questions about certain effects on a unit.

/// Returns the unit that takes hits for this one, or null.
BattleEntity* DefenderOf(const BattleEntity& unit);
/// Returns the unit that must be attacked due to a Provoke or ProvokeEmpowered effect.
BattleEntity* ProvokerOf(const CombatEffect& provocation);
/// True if the unit has a passive immunity to the type.
bool IsImmuneTo(const BattleEntity& unit, EffectType type);

}  // namespace corvane

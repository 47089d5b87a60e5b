#pragma once

#include "battle/effects/EffectType.h"

namespace corvane {

class BattleEntity;
class CombatEffect;

// What other rules ask about particular effects that lie on a unit.

/// Who takes the hits that are meant for the unit; null when nobody guards it.
BattleEntity* DefenderOf(const BattleEntity& unit);
/// Whom the holder of a Provoke or ProvokeEmpowered must attack.
BattleEntity* ProvokerOf(const CombatEffect& provocation);
/// Whether one of its passive immunities names the type.
bool IsImmuneTo(const BattleEntity& unit, EffectType type);

}  // namespace corvane

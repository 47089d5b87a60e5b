#pragma once

#include "battle/effects/EffectType.h"

namespace corvane {

class BattleEntity;

// What other rules ask about particular effects that lie on a unit.

/// Who takes the hits that are meant for the unit; null when nobody guards it.
BattleEntity* DefenderOf(const BattleEntity& unit);
/// Whom the unit must attack; null when nobody provokes it.
BattleEntity* ProvokerOf(const BattleEntity& unit);
/// Whether one of its passive immunities names the type.
bool IsImmuneTo(const BattleEntity& unit, EffectType type);

}  // namespace corvane

#pragma once

#include "battle/abilities/Ability.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

/// Calls the unit's passive effects that implement the hook, except those disabled by amnesia:
///
///   ForEachPassive(unit, Hook::TakeHealing, [&](PassiveUse& use) { use->takeHealing(use, mission, healer, heal, show);
///   });
template <class Visit>
void ForEachPassive(BattleEntity& unit, Hook hook, Visit&& visit) {
  if (!unit.passiveHooks().Has(hook)) return;
  for (std::size_t i = 0; i < unit.PassiveAbilities.size(); ++i) {
    Ability& ability = *unit.PassiveAbilities[i];
    for (std::size_t j = 0; j < ability.passives.size(); ++j) {
      PassiveUse& use = ability.passives[j];
      if (use.Answers(hook)) visit(use);
    }
  }
}

}  // namespace corvane

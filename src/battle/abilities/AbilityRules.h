#pragma once

#include "battle/abilities/AbilityPassiveEffect.h"

namespace corvane {

// The families of rules that an ability is made of, each with the table of its kinds.

/// What must hold for an ability to be active in a battle.
struct AbilityActivationRestriction : Rule {};
extern const Kinds<AbilityActivationRestriction> activationRestrictionKinds;

/// Narrows the list of units at which an ability may be aimed.
struct TargettingFilter : Rule {};
extern const Kinds<TargettingFilter> targettingFilterKinds;

/// What each hit does before anything changes it.
struct AbilityBaseDamager : Rule {};
extern const Kinds<AbilityBaseDamager> baseDamagerKinds;
struct AbilityBaseDamagerMod : Rule {};
extern const Kinds<AbilityBaseDamagerMod> baseDamagerModKinds;

/// What happens to units around the hits.
struct AbilitySecondaryEffect : Rule {};
extern const Kinds<AbilitySecondaryEffect> secondaryEffectKinds;

/// What a step of improvement changes in the ability.
struct AbilityUpgrade : Rule {};
extern const Kinds<AbilityUpgrade> upgradeKinds;

}  // namespace corvane

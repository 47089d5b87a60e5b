/*
 * Defines the table of kinds for each rule family; the const objects are visible elsewhere only
 * because the headers declare them extern.
 */
#include "battle/abilities/AbilityRules.h"

namespace corvane {

const Kinds<AbilityActivationRestriction> activationRestrictionKinds;
const Kinds<TargettingFilter> targettingFilterKinds;
const Kinds<AbilityBaseDamager> baseDamagerKinds;
const Kinds<AbilityBaseDamagerMod> baseDamagerModKinds;
const Kinds<AbilitySecondaryEffect> secondaryEffectKinds;
const Kinds<AbilityPassiveEffect> passiveEffectKinds;
const Kinds<AbilityUpgrade> upgradeKinds;

}  // namespace corvane

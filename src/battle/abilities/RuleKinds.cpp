/*
 * Builds the tables that tie the kind names used in ability definitions to the classes for
 * secondary and passive effects. Each table belongs to one base class and gathers kinds declared
 * in several headers, so all those headers must be included here. An entry pairs a class with a
 * name and, apart from the second spelling of SoulCut, a number. The numbers match the position in
 * the list, counting from 0.
 */
#include "battle/abilities/MovingEffects.h"
#include "battle/abilities/PassiveCounters.h"
#include "battle/abilities/ReactivePassiveEffects.h"
#include "battle/abilities/SecondaryEffects.h"
#include "battle/abilities/StatPassiveEffects.h"

namespace corvane {

// Families whose kinds are spread over several files.

const Kinds<AbilitySecondaryEffect> secondaryEffectKinds = {
    Kind<AbilitySecondaryEffect_BossTech_BoostStats>{"statboost", 0},
    Kind<AbilitySecondaryEffect_CombatEffect>{"standard", 1},
    Kind<AbilitySecondaryEffect_DebuffTransfer>{"debufftransfer", 2},
    Kind<AbilitySecondaryEffect_DirectDamage>{"directdamage", 3},
    Kind<AbilitySecondaryEffect_DuplicateEffect>{"duplicateeffect", 4},
    Kind<AbilitySecondaryEffect_Heal>{"heal", 5},
    Kind<AbilitySecondaryEffect_Leech>{"leech", 6},
    Kind<AbilitySecondaryEffect_NormalizeHP>{"normalizehp", 7},
    Kind<AbilitySecondaryEffect_NormalizeInit>{"normalizeinit", 8},
    Kind<AbilitySecondaryEffect_NormalizeStat>{"normalizestat", 9},
    Kind<AbilitySecondaryEffect_Shield>{"shield", 10},
    Kind<AbilitySecondaryEffect_TransmuteEffects>{"transmute", 11},
    Kind<AbilitySecondaryEffect_Bomb>{"bomb", 12},
    Kind<AbilitySecondaryEffect_StatDamage>{"statdamage", 13},
    Kind<AbilitySecondaryEffect_SoulCut>{"soulcut", 14},
    Kind<AbilitySecondaryEffect_SoulCut>{"soultcut"}};  // spelled like this in definitions

// A derived kind needs its own entry even if its base class has one: Phoenix extends ReactToDeath,
// yet each has its own name and number. A new class with a unique name and the next number, 21, at
// the end leaves the existing pairs unchanged. The counters sit apart from each other, at 9, 18
// and 19, so related kinds can't be found by a range of numbers.
const Kinds<AbilityPassiveEffect> passiveEffectKinds = {
    Kind<AbilityPassiveEffect_BuffEffect>{"buff", 0},
    Kind<AbilityPassiveEffect_DamageLimit>{"damage_limit", 1},
    Kind<AbilityPassiveEffect_DamageReduction>{"damage_reduction", 2},
    Kind<AbilityPassiveEffect_DamageThresholdLimit>{"damage_threshold_limit", 3},
    Kind<AbilityPassiveEffect_Ferret>{"ferret", 4},
    Kind<AbilityPassiveEffect_InitiativeMod>{"init_mod", 5},
    Kind<AbilityPassiveEffect_React>{"", 6},
    Kind<AbilityPassiveEffect_StatBuff>{"statbuff", 7},
    Kind<AbilityPassiveEffect_StatMod>{"statmod", 8},
    Kind<AbilityPassiveEffect_Counter>{"", 9},
    Kind<AbilityPassiveEffect_HealthThreshold>{"health_threshold", 10},
    Kind<AbilityPassiveEffect_ReactToAttack>{"attackreact", 11},
    Kind<AbilityPassiveEffect_ReactToDamage>{"damagereact", 12},
    Kind<AbilityPassiveEffect_ReactToDeath>{"deathreact", 13},
    Kind<AbilityPassiveEffect_ReactToEffect>{"effectreact", 14},
    Kind<AbilityPassiveEffect_ReactToEffectPurged>{"effectpurgedreact", 15},
    Kind<AbilityPassiveEffect_ReactToHit>{"hitreact", 16},
    Kind<AbilityPassiveEffect_Phoenix>{"phoenix", 17},
    Kind<AbilityPassiveEffect_TurnCounter>{"counter_turn", 18},
    Kind<AbilityPassiveEffect_HitCounter>{"counter_hit", 19},
    Kind<AbilityPassiveEffect_ReactToHealing>{"healreact", 20}};

}  // namespace corvane

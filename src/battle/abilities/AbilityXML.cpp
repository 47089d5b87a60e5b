/*
 * Ties the members of abilities, external effects and animation blocks to the names they have in
 * the data. Each Describe passes its members to a Fields object, and most lists of rules come with
 * a table of the kinds that may appear in them. Nothing is computed here; AbilityUse later acts on
 * the prepared form of these values. The two tables at the top supply the texts for enum values.
 */
#include "battle/abilities/AbilityXML.h"

#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/abilities/AbilityBaseDamagerMod.h"
#include "battle/abilities/AbilityPassiveEffect.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/TargettingFilter.h"

namespace corvane {

// Pairs each value with its text, so a new Facing value needs a row here to be expressible in the
// data.
constexpr std::pair<AbilityXML::Facing, std::string_view> facingNames[] = {
    {AbilityXML::Facing::Target, "target"},
    {AbilityXML::Facing::TargetTeam, "target_team"},
    {AbilityXML::Facing::StageCenter, "stage_center"},
    {AbilityXML::Facing::None, "none"}};
// The parameter is unnamed because only its type counts: it selects the overload, and thereby the
// table, that belongs to the enum.
constexpr const auto& XmlNames(AbilityXML::Facing) { return facingNames; }

constexpr std::pair<AbilityXML::AIPriority, std::string_view> priorityNames[] = {
    {AbilityXML::AIPriority::Highest, "highest"}, {AbilityXML::AIPriority::High, "high"},
    {AbilityXML::AIPriority::Medium, "medium"},   {AbilityXML::AIPriority::Low, "low"},
    {AbilityXML::AIPriority::Lowest, "lowest"},   {AbilityXML::AIPriority::Never, "never"}};
constexpr const auto& XmlNames(AbilityXML::AIPriority) { return priorityNames; }

// Uses the same names and tables of kinds as the matching lists in AbilityXML, so a kind added to
// one of those tables can be written in both places.
void AbilityExternalEffect::Describe(Fields& f) {
  f({"ability_names", "abilityNames"}, abilityNames);
  f.List({"base_damager_mods", "BaseDamagerModBinders"}, BaseDamagerMods, baseDamagerModKinds);
  f.List({"hit_effects", "HitEffectBinders"}, HitEffects, secondaryEffectKinds);
  f.List({"prehit_effects", "PreHitEffectBinders"}, PreHitEffects, secondaryEffectKinds);
  f.List({"predamager_effects", "PreDamagerEffectBinders"}, PreDamagerEffects, secondaryEffectKinds);
  f.List({"secondary_effects", "SecondaryEffectBinders"}, SecondaryEffects, secondaryEffectKinds);
  f.List({"passive_effects", "PassiveEffectBinders"}, PassiveEffects, passiveEffectKinds);
}

// AbilityUse multiplies ApproachPerc by the target's ApproachMult, so 0.8 and 0.5 give 0.4.
// ResetTime is used when the attacker moves back.
void ApproachData::Describe(Fields& f) {
  f({"approach_perc", "ApproachPerc"}, ApproachPerc);
  f({"reset_time", "ResetTime"}, ResetTime);
}

// Single values carry angle brackets in their first name, while lists and the nested approach data
// do not. The second name has no brackets in either case.
void AbilityXML::Describe(Fields& f) {
  f({"<name>", "Name"}, Name);
  f({"<ainame>", "AIName"}, AIName);
  f({"<description>", "Description"}, Description);
  f({"<dynamic_description>", "DynamicDescription"}, DynamicDescription);
  f({"<dynamic_description_default>", "DynamicDescriptionDefault"}, DynamicDescriptionDefault);
  f({"<short_description>", "ShortDescription"}, ShortDescription);
  f({"<show_in_combat>", "ShowInCombat"}, ShowInCombat);
  f({"<show_in_ability_panel>", "ShowInAbilityPanel"}, ShowInAbilityPanel);
  f({"<action_cam_sequence>", "ActionCamSequence"}, ActionCamSequence);
  f({"<cooldown>", "Cooldown"}, Cooldown);
  f({"<cooldown_initial>", "InitialCooldown"}, InitialCooldown);
  f({"<external_ref>", "ExternalRef"}, ExternalRef);
  f({"<cooldown_mod_allowed>", "CooldownModAllowed"}, CooldownModAllowed);
  f({"<icon>", "Icon"}, Icon);
  f({"<artifact_ability>", "ArtifactAbility"}, ArtifactAbility);
  f.List({"activate_restrictions", "ActivateRestrictionBinders"}, ActivateRestrictions, activationRestrictionKinds);
  f.List({"targetting", "TargettingRestrictionBinders"}, TargettingRestrictions, targettingFilterKinds);
  f({"<ai_priority>", "TargettingFilterHint"}, TargettingFilterHint);
  f.List({"base_damager", "BaseDamagerBinders"}, BaseDamager, baseDamagerKinds);
  f.List({"base_damager_mods", "BaseDamagerModBinders"}, BaseDamagerMods, baseDamagerModKinds);
  f.List({"hit_effects", "HitEffectBinders"}, HitEffects, secondaryEffectKinds);
  // This moment matters only for an ability that lands no hit. Otherwise the secondary effects go
  // with the last impact.
  f({"<secondary_effect_event>", "SecondaryEffectEvent"}, SecondaryEffectEvent);
  f.List({"prehit_effects", "PreHitEffectBinders"}, PreHitEffects, secondaryEffectKinds);
  f.List({"predamager_effects", "PreDamagerEffectBinders"}, PreDamagerEffects, secondaryEffectKinds);
  f({"<predamager_effect_event>", "PredamagerEffectEvent"}, PredamagerEffectEvent);
  f.List({"secondary_effects", "SecondaryEffectBinders"}, SecondaryEffects, secondaryEffectKinds);
  f.List({"passive_effects", "PassiveEffectBinders"}, PassiveEffects, passiveEffectKinds);
  // Passes a fixed name where the other lists pass a table of kinds.
  f.List({"external_effects", "ExternalEffects"}, ExternalEffects, "standard");
  f.List({"upgrades", "UpgradeBinders"}, Upgrades, upgradeKinds);
  f({"<face>", "Face"}, Face, Facing::TargetTeam);
  f({"<anim>", "Anim"}, Anim);
  // When this is present the attacker moves to the target, and Face is not consulted during the
  // use.
  f({"approach_data", "ApproachData"}, Approach);
  f({"<extraHitsAnim>", "ExtraHitsAnim"}, ExtraHitsAnim);
  f.List({"fx_events", "FXEventBinders"}, FXEvents, fxKinds);
}

// Holds the approach as flat fields with a HasApproach flag, where AbilityXML nests an
// ApproachData. Its fields have one name each instead of two.
void AnimDataBlock::Describe(Fields& f) {
  f("anim", Anim);
  f("approach_perc", ApproachPerc);
  f("approach", HasApproach);
  f("face", Face);
  f("reset_time", ResetTime);
  f("extra_hits_anim", extraHitsAnim);
  f.List("nonhit_data", NonHitData, fxKinds);
  f.List("hit_data", HitData, hitDataKinds);
}

}  // namespace corvane

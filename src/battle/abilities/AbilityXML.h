/*
 * Describes abilities as plain data: texts, cooldowns, animation and lists of rules that other
 * code carries out. An AbilityXML is the whole definition, and PreparedAbility copies it and edits
 * the copy's lists for a given upgrade count. An AbilityExternalEffect holds the same kinds of
 * lists, which PreparedAbility::With appends to those of another ability. The rule types are only
 * declared here, so code that looks inside a rule has to include its header.
 */
#pragma once

#include "battle/abilities/AbilityHitData.h"

namespace corvane {

struct AbilityActivationRestriction;
struct AbilityBaseDamager;
struct AbilityBaseDamagerMod;
struct AbilityPassiveEffect;
struct AbilitySecondaryEffect;
struct AbilityUpgrade;
struct TargettingFilter;

/// Rules that one ability adds to another ability of the same unit.
struct AbilityExternalEffect {
  std::vector<std::string> abilityNames;
  Rules<AbilityBaseDamagerMod> BaseDamagerMods;
  Rules<AbilitySecondaryEffect> HitEffects;
  Rules<AbilitySecondaryEffect> PreHitEffects;
  Rules<AbilitySecondaryEffect> PreDamagerEffects;
  Rules<AbilitySecondaryEffect> SecondaryEffects;
  Rules<AbilityPassiveEffect> PassiveEffects;
  void Describe(Fields& f);
};

/// The attacker's movement to the target and back.
struct ApproachData {
  float ApproachPerc = 0;
  float ResetTime = 0;  ///< seconds
  void Describe(Fields& f);
};

/// The definition of an ability, from its own file or from a unit's definition.
struct AbilityXML {
  static constexpr const char* XmlRoot = "ability";
  enum class Facing : std::int32_t { Target, TargetTeam, StageCenter, None };
  enum class AIPriority : std::int32_t { Highest = 15, High = 10, Medium = 5, Low = 2, Lowest = 1, Never = -100 };

  std::string Name;
  std::string AIName;
  std::string Description;
  std::string DynamicDescription;
  std::string DynamicDescriptionDefault;
  std::string ShortDescription;
  bool ShowInCombat = true;
  bool ShowInAbilityPanel = true;
  std::string ActionCamSequence;
  std::int32_t Cooldown = 0;
  // PreparedAbility converts this value: 0 stays 0, 99 means the full Cooldown, and other values
  // grow by one, so 2 becomes 3.
  std::int32_t InitialCooldown = 0;
  std::string ExternalRef;  ///< file that contains the ability instead
  // Only a starting value, since PreparedAbility can turn it off or on depending on the effects
  // and the Cooldown.
  bool CooldownModAllowed = true;
  std::string Icon;
  bool ArtifactAbility = false;
  Rules<AbilityActivationRestriction> ActivateRestrictions;
  // No value differs from an empty list: without a value, an ability that has no PassiveEffects
  // gets a standard filter, while an empty list stays empty.
  std::optional<Rules<TargettingFilter>> TargettingRestrictions;
  AIPriority TargettingFilterHint = AIPriority::Lowest;
  Rules<AbilityBaseDamager> BaseDamager;
  Rules<AbilityBaseDamagerMod> BaseDamagerMods;
  Rules<AbilitySecondaryEffect> HitEffects;
  std::string SecondaryEffectEvent = "secondaryFire";
  Rules<AbilitySecondaryEffect> PreHitEffects;
  Rules<AbilitySecondaryEffect> PreDamagerEffects;
  std::string PredamagerEffectEvent = "predamage";
  Rules<AbilitySecondaryEffect> SecondaryEffects;
  // Its mere presence makes the ability passive, even if the list is empty.
  std::optional<Rules<AbilityPassiveEffect>> PassiveEffects;
  std::optional<std::vector<AbilityExternalEffect>> ExternalEffects;
  std::optional<Rules<AbilityUpgrade>> Upgrades;
  Facing Face = Facing::Target;
  std::string Anim;
  std::optional<ApproachData> Approach;
  std::string ExtraHitsAnim;
  Rules<FXBaseDataBlock> FXEvents;
  void Describe(Fields& f);
};

/// An animation with its effects.
struct AnimDataBlock {
  static constexpr const char* XmlRoot = "animdata";
  std::string Anim;
  float ApproachPerc = 0;
  bool HasApproach = false;
  AbilityXML::Facing Face = AbilityXML::Facing::Target;
  float ResetTime = 0;
  std::string extraHitsAnim;
  Rules<FXBaseDataBlock> NonHitData;
  Rules<AbilityHitData> HitData;
  void Describe(Fields& f);
};

}  // namespace corvane

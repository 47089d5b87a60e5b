/*
 * Builds the texts that describe an ability to the player. GetDescription starts with a fixed
 * text, or with one that contains the amount for the current upgrade level, then appends lines on
 * cooldown, lock, leader, artifact and silence. These reflect the ability's state at the time of
 * the call, so a stored text goes stale when that state changes.
 */
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Localized.h"
#include "foundation/NumberText.h"

namespace corvane {
std::string Ability::name() const { return Localized(rules_->Name); }

// Level 0 or below uses the default, and a higher level uses the upgrade one index lower: level 2
// reads index 1. A level beyond the list, or a text that isn't a number, gives 0.
float Ability::GetDynamicDescriptionAmountForLevel(std::int32_t level) const {
  const auto& upgrades = rules_->Upgrades;
  if (level <= 0) return ParseFloat(rules_->DynamicDescriptionDefault).value_or(0);
  if (!upgrades || static_cast<std::size_t>(level) > upgrades->size()) return 0;
  return ParseFloat((*upgrades)[static_cast<std::size_t>(level) - 1]->dynamicAttribute).value_or(0);
}

std::string Ability::GetDescription(bool includeExtras, bool includeInitialCooldown, bool onlyShowBase,
                                    std::span<const std::int32_t> additionalInstanceLevels) const {
  std::string text;
  if (onlyShowBase || rules_->DynamicDescription.empty()) {
    text = Localized(rules_->Description);
  } else {
    std::string amount = Culture::Current().Format("{0}", {GetDynamicDescriptionAmountForLevel(upgradeLevel)});
    float further = 0;
    // In this list level 1 means no upgrade: levels 1 and 3 add the default and the second
    // upgrade's amount.
    if (crownOnly)
      for (const std::int32_t level : additionalInstanceLevels)
        further += GetDynamicDescriptionAmountForLevel(level - 1);
    if (further > 0) {
      for (const auto& restriction : rules_->ActivateRestrictions)
        if (const auto* crown = dynamic_cast<const AbilityActivationRestriction_Crown*>(restriction.get())) {
          // Scaled once, by the first crown restriction found: a sum of 10 with a factor of 0.5
          // shows 5.
          further *= crown->nonLeaderPercentage;
          break;
        }
      amount += "<space=2em>" + Localized("heroinfo_speed_delta_value", {further});
    }
    text = Localized(rules_->DynamicDescription, {amount});
  }
  if (!includeExtras) return text;

  const auto addLine = [&text](std::string_view key, std::initializer_list<FormatArgument> arguments = {}) {
    text += '\n' + Localized(key, arguments);
  };
  const auto number = [](std::int32_t value) { return std::int64_t{value}; };
  if (!allowsCooldownMod) text += Localized("ability_desc_reduces_cooldown");
  if (cooldownRemaining > 0) addLine("ability_cooldown_remaining_desc", {number(cooldownRemaining)});
  if (cooldown() > 0) {
    addLine("ability_cooldown_desc", {number(cooldown())});
    if (initialCooldown > 1 && includeInitialCooldown)
      addLine("ability_cooldown_initial_desc", {number(initialCooldown)});
  } else if (passive) {
    // Reached only without a cooldown; a passive that has one shows its cooldown instead.
    addLine("ability_passive_desc");
  }
  if (!isUnlocked()) addLine("ability_locked_desc", {number(unlockStars), number(unlockLevel)});
  if (leaderOnly) addLine(active ? "ability_leader_active_desc" : "ability_leader_inactive_desc");
  if (artifactOnly) addLine(active ? "ability_artifact_active_desc" : "ability_artifact_inactive_desc");
  // Passives and abilities without a cooldown get no silence line.
  if (cooldown() > 0 && !passive && parent_->HasEffectOfAnyType({EffectType::Silence, EffectType::SilenceEmpowered}))
    addLine("ability_silenced_desc");
  return text;
}

}  // namespace corvane

/*
 * Reports how far a hero's abilities are upgraded and finds abilities by role or source.
 * AbilityUpgradeCount is matched to Abilities by index, and GetMaxAbilityUpgrades supplies the
 * limit for the same index from the ascended or the normal list. The two sequences may differ in
 * length, so code that reads the counts checks their size first.
 */
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

/// Returns the first match, including passive abilities from equipment.
template <class Test>
Ability* FindAbility(const BattleEntity& unit, Test&& test) {
  // Abilities come before PassiveAbilities, so a match in the first list wins.
  for (const auto* list : {&unit.Abilities, &unit.PassiveAbilities}) {
    const auto found = std::ranges::find_if(*list, [&](const auto& ability) { return test(*ability); });
    if (found != list->end()) return found->get();
  }
  return nullptr;
}

std::vector<Ability*> AbilitiesFrom(const BattleEntity& unit, Ability::Source source) {
  std::vector<Ability*> found;
  // Passive abilities are not searched here. The returned pointers do not own anything and are
  // valid only while the unit keeps the abilities.
  for (const auto& ability : unit.Abilities)
    if (ability->source == source) found.push_back(ability.get());
  return found;
}

}  // namespace

std::int32_t Character::GetMaxAbilityUpgrades(std::int32_t abilityIndex) const {
  const auto& most = IsAscended ? EntityData().abilityUpgradesAscended : EntityData().abilityUpgrades;
  // The limits are shifted by one, so ability 0 reads entry 1. With the list 0, 5, 3 ability 1 may
  // have 3 upgrades, and ability 2 has no entry and gets 0.
  const auto position = static_cast<std::size_t>(abilityIndex) + 1;
  return position < most.size() ? most[position] : 0;
}

std::int32_t Character::GetCurrentAbilityUpgrades() const {
  std::int32_t sum = 0;
  for (std::size_t i = 0; i < Abilities.size(); ++i)
    if (Abilities[i]->source == Ability::Source::Xml) sum += UpgradesForAbilityByIndex(static_cast<std::int32_t>(i));
  return sum;
}

std::int32_t Character::GetTotalAbilityUpgrades() const {
  std::int32_t sum = 0;
  for (std::size_t i = 0; i < Abilities.size(); ++i)
    if (Abilities[i]->source == Ability::Source::Xml) sum += GetMaxAbilityUpgrades(static_cast<std::int32_t>(i));
  return sum;
}

std::int32_t Character::SkillupsLeft() const {
  std::int32_t left = 0;
  // Abilities of any source count here, unlike in the two sums above. Limits 5 and 3 with counts 2
  // and 3 leave 3.
  for (std::size_t i = 0; i < std::min(Abilities.size(), AbilityUpgradeCount.size()); ++i)
    left += GetMaxAbilityUpgrades(static_cast<std::int32_t>(i)) - AbilityUpgradeCount[i];
  return left;
}

bool Character::isMaxSkilled(std::int32_t abilityIndex) const {
  const auto position = static_cast<std::size_t>(abilityIndex);
  // An ability without a recorded count passes as maxed, so it does not keep the whole hero from
  // being max skilled.
  return position >= AbilityUpgradeCount.size() || AbilityUpgradeCount[position] >= GetMaxAbilityUpgrades(abilityIndex);
}

bool Character::isMaxSkilled() const {
  for (std::size_t i = 0; i < Abilities.size(); ++i)
    if (!isMaxSkilled(static_cast<std::int32_t>(i))) return false;
  return true;
}

bool Character::hasBeenSkilledAtleastOnce() const {
  for (std::size_t i = 0; i < std::min(Abilities.size(), AbilityUpgradeCount.size()); ++i)
    if (AbilityUpgradeCount[i] > 0) return true;
  return false;
}

Ability* Character::getLeaderAbility() const {
  return FindAbility(*this, [](const Ability& it) { return it.leaderOnly && it.source == Ability::Source::Xml; });
}

bool Character::HasNaturalLeaderSkill() const {
  // Crown-only leader abilities do not count as natural, although getLeaderAbility() returns them.
  return FindAbility(
      *this, [](const Ability& it) { return it.leaderOnly && !it.crownOnly && it.source == Ability::Source::Xml; });
}

Ability* Character::GetArtifactAbility() const {
  return FindAbility(*this, [](const Ability& it) { return it.artifactOnly; });
}

std::vector<Ability*> Character::getEquipmentAbilities() const {
  return AbilitiesFrom(*this, Ability::Source::Equipment);
}

std::vector<Ability*> Character::getJewelAbilities() const { return AbilitiesFrom(*this, Ability::Source::Jewel); }

}  // namespace corvane

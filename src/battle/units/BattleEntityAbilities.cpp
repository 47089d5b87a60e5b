#include "battle/abilities/Ability.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterAI.h"
#include "battle/units/CharacterXML.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"

namespace corvane {

void BattleEntity::ReloadXML() {
  xml = Definitions::Load<CharacterXML>(XmlName());
  ai = CharacterAI::Of(xml);
}

void BattleEntity::ReloadAbilities() {
  Abilities.clear();
  PassiveAbilities.clear();
  std::int32_t index = 0;
  const auto add = [&](std::shared_ptr<const AbilityXML> rules) {
    if (!rules || std::ranges::count(AbilityExclusions, rules->AIName)) return;
    AddAbility(std::move(rules), index, UpgradesForAbilityByIndex(index));
    ++index;
  };
  const auto addNamed = [&](const std::string& name) { add(Definitions::Load<AbilityXML>(name)); };

  if (xml)
    for (const AbilityXML& rules : xml->Abilities) {
      if (rules.ExternalRef.empty())
        add({xml, &rules});
      else
        addNamed(rules.ExternalRef);
    }
  std::ranges::for_each(ExternalAbilities, addNamed);
  const auto& additions = EntityData().rankAbilityAdditions;
  for (std::int32_t rank = 2; rank <= Rank && rank - 2 < static_cast<std::int32_t>(additions.size()); ++rank)
    std::ranges::for_each(additions[static_cast<std::size_t>(rank) - 2], addNamed);

  OnReloadAbilities(index);
  PassivesChanged();
}

Ability& BattleEntity::AddAbility(std::shared_ptr<const AbilityXML> rules, std::int32_t index,
                                  std::int32_t upgradeCount) {
  try {
    Abilities.push_back(std::make_shared<Ability>(rules, *this, upgradeCount, index));
  } catch (const std::exception& error) {
    Logger::Exception(error, "Unable to create ability for character", Logger::LocalAndRemote,
                      {{"characterXMLName", XmlName()}, {"ability", rules->Name}});
    throw;
  }
  if (!Abilities.back()->passives.empty()) PassiveAbilities.push_back(Abilities.back());
  return *Abilities.back();
}

void BattleEntity::PassivesChanged() {
  passiveHooks_ = {};
  for (const auto& ability : PassiveAbilities)
    for (const PassiveUse& use : ability->passives) passiveHooks_ |= use.hooks;
  StatsChanged();
}

std::int32_t BattleEntity::UpgradesForAbilityByIndex(std::int32_t index) const {
  const auto position = static_cast<std::size_t>(index);
  return position < AbilityUpgradeCount.size() ? AbilityUpgradeCount[position] : 0;
}

Ability* BattleEntity::AbilityForIndexID(std::int32_t indexID) const {
  const auto found = std::ranges::find(Abilities, indexID, [](const auto& ability) { return ability->indexID; });
  return found == Abilities.end() ? nullptr : found->get();
}

}  // namespace corvane

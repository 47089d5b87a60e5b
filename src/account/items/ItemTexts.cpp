/*
 * Looks up the currency sprites and reached ability upgrades that item texts need.
 */
#include "account/items/ItemTexts.h"

#include "battle/abilities/AbilityXML.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"

namespace corvane {

std::string CurrencySprite(std::string_view currencyKey) {
  return Localized("inline_sprite", {GameData::Current().currencyData[currencyKey].InlineSpriteString});
}

std::shared_ptr<const AbilityUpgrade> ReachedAbilityUpgrade(const std::string& abilityKey, std::int32_t level) {
  const auto ability = abilityKey.empty() ? nullptr : Definitions::Load<AbilityXML>(abilityKey);
  // Level 2 is position 0. With three upgrades, level 4 gives the last one, while level 5 gives
  // position 3, which is past the end and returns null.
  const std::int32_t position = level - 2;  // the first level has no upgrade
  if (!ability || !ability->Upgrades || position < 0 || position >= std::ssize(*ability->Upgrades)) return nullptr;
  return (*ability->Upgrades)[static_cast<std::size_t>(position)];
}

}  // namespace corvane

#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/currency.h"
#include "protocol/item.h"

namespace corvane {

// Cells contain rewards, prices and bonuses as short texts, such as "1500 soft_currency, 20 gems". Invalid entries are
// reported and skipped. In a price they are errors, because the rest would be too cheap.

/// An entry in a list of rewards.
struct RewardItem {
  std::string rewardItemKey;
  std::int32_t quantity = 1;
  std::string rewardDescription = {};
};

/// The default quantity is 1.
std::vector<RewardItem> getRewardItemPairsFromString(std::string_view text);
std::vector<QxCurrency_Pair> getCurrencyRewardsFromString(std::string_view text);
/// Reads a price. Throws FormatError if it is invalid.
std::vector<QxCurrency_Pair> getCurrencyPairsFromString(std::string_view text);
/// Skips unknown keys.
std::vector<QxItem_ItemDefinition> getItemPairsFromString(std::string_view text);

/// Accepts currencies, heroes, equipment, jewels and consumables. Returns nothing for other keys.
std::optional<QxItem_ItemDefinition> GetItemDefinitionFromKeyAndQuantity(const std::string& key, std::int32_t quantity);

/// Describes how to show an amount of a currency. Empty for unknown currencies.
struct CurrencyReward {
  std::string text;
  std::string imageName;
};
std::optional<CurrencyReward> TryGetCurrencyTextAndImageFromKey(std::string_view key, std::int32_t quantity);

/// Returns the guild rating for a place in a war of this tier. Places start at 1.
RewardItem GetGuildWarPlacementRewardsForTierAndPlace(std::string_view tier, std::int32_t place);

/// Returns localised texts for bonuses such as "max_energy 10". Reports invalid ones.
std::vector<std::string> VIPBonusesFromString(std::string_view text);
inline std::vector<std::string> PlayerAccountBonusesFromString(std::string_view text) {
  return VIPBonusesFromString(text);
}

}  // namespace corvane

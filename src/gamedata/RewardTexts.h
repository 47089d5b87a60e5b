#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/currency.h"
#include "protocol/item.h"

namespace corvane {

// Cells of the tables list rewards, prices and bonuses in short texts: "1500 soft_currency, 20 gems". An entry that
// cannot be read is reported and left out, but in a price: a part of it would be too cheap.

/// One entry of a list of rewards.
struct RewardItem {
  std::string rewardItemKey;
  std::int32_t quantity = 1;
  std::string rewardDescription = {};
};

/// A reward without a quantity comes once.
std::vector<RewardItem> getRewardItemPairsFromString(std::string_view text);
std::vector<QxCurrency_Pair> getCurrencyRewardsFromString(std::string_view text);
/// A price. Throws FormatError when it cannot be read.
std::vector<QxCurrency_Pair> getCurrencyPairsFromString(std::string_view text);
/// Without the keys that no table knows.
std::vector<QxItem_ItemDefinition> getItemPairsFromString(std::string_view text);

/// Of a currency, hero, equipment, jewel or consumable; nothing for another key.
std::optional<QxItem_ItemDefinition> GetItemDefinitionFromKeyAndQuantity(const std::string& key, std::int32_t quantity);

/// How an amount of a currency is shown; nothing for an unknown currency.
struct CurrencyReward {
  std::string text;
  std::string imageName;
};
std::optional<CurrencyReward> TryGetCurrencyTextAndImageFromKey(std::string_view key, std::int32_t quantity);

/// The rating that a guild gains in a war of that tier by its place, from 1.
RewardItem GetGuildWarPlacementRewardsForTierAndPlace(std::string_view tier, std::int32_t place);

/// The player's texts of bonuses such as "max_energy 10". What is malformed is reported.
std::vector<std::string> VIPBonusesFromString(std::string_view text);
inline std::vector<std::string> PlayerAccountBonusesFromString(std::string_view text) {
  return VIPBonusesFromString(text);
}

}  // namespace corvane

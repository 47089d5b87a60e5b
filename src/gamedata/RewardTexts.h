#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/currency.h"
#include "protocol/item.h"

namespace corvane {

// Cells of the tables list rewards, prices and bonuses in short texts: "1500 soft_currency, 20 gems". A number that
// cannot be read throws FormatError.

/// One entry of a list of rewards.
struct RewardItem {
  std::string rewardItemKey;
  std::int32_t quantity = 1;
  std::string rewardDescription;
};

/// A reward without a quantity comes once.
std::vector<RewardItem> getRewardItemPairsFromString(std::string_view text);
std::vector<QxCurrency_Pair> getCurrencyPairsFromString(std::string_view text);

/// The player's texts of bonuses such as "max_energy 10". What is malformed is reported.
std::vector<std::string> VIPBonusesFromString(std::string_view text);
inline std::vector<std::string> PlayerAccountBonusesFromString(std::string_view text) {
  return VIPBonusesFromString(text);
}

}  // namespace corvane

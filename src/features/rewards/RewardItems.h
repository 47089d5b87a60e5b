#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace corvane {

class InventoryItem;
class QxCurrency_Pair;
class QxReward_RewardDefinition;
struct RewardItem;

// Functions that list the contents of a reward.

/// Returns equipment, jewels and heroes, but no currencies.
std::vector<std::shared_ptr<InventoryItem>> RewardedItems(const QxReward_RewardDefinition& rewards);
/// The most important currencies come first.
std::vector<QxCurrency_Pair> CurrenciesInOrder(const QxReward_RewardDefinition& rewards);
/// Returns an item for each currency.
std::vector<RewardItem> RewardItemsOf(const std::vector<QxCurrency_Pair>& currencies);
/// Returns the additional amount from loot tables. Only supported for gold.
std::int64_t BonusOf(const QxReward_RewardDefinition& rewards, std::string_view currencyKey);

}  // namespace corvane

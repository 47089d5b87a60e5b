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

// What a reward holds, for those who show it.

/// All but its currencies: equipment, jewels, heroes.
std::vector<std::shared_ptr<InventoryItem>> RewardedItems(const QxReward_RewardDefinition& rewards);
/// What matters most comes first.
std::vector<QxCurrency_Pair> CurrenciesInOrder(const QxReward_RewardDefinition& rewards);
/// One item a currency.
std::vector<RewardItem> RewardItemsOf(const std::vector<QxCurrency_Pair>& currencies);
/// How much of a currency was found besides what the battle pays; told of gold only.
std::int64_t BonusOf(const QxReward_RewardDefinition& rewards, std::string_view currencyKey);

}  // namespace corvane

#include "features/rewards/RewardItems.h"

#include <algorithm>

#include "account/items/InventoryItem.h"
#include "foundation/Numbers.h"
#include "gamedata/RewardTexts.h"
#include "protocol/currency.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/reward.h"

namespace corvane {

std::vector<std::shared_ptr<InventoryItem>> RewardedItems(const QxReward_RewardDefinition& rewards) {
  std::vector<std::shared_ptr<InventoryItem>> items;
  const auto add = [&](const auto& records) {
    for (const auto& record : records)
      if (auto item = InventoryItem::factory(record)) items.push_back(std::move(item));
  };
  add(rewards.equipmentRewards);
  add(rewards.jewelRewards);
  add(rewards.heroRewards);
  return items;
}

std::vector<QxCurrency_Pair> CurrenciesInOrder(const QxReward_RewardDefinition& rewards) {
  constexpr std::string_view first[] = {"hard_currency", "conquest_points", "soft_currency"};
  auto currencies = rewards.currencyAwarded;
  std::ranges::stable_sort(currencies, {}, [&](const QxCurrency_Pair& pair) {
    return std::pair(std::ranges::find(first, pair.currencyKey), pair.currencyKey);
  });
  return currencies;
}

std::vector<RewardItem> RewardItemsOf(const std::vector<QxCurrency_Pair>& currencies) {
  std::vector<RewardItem> items;
  for (const QxCurrency_Pair& pair : currencies)
    items.push_back({pair.currencyKey, TruncateToInt32(static_cast<double>(pair.currencyAmount))});
  return items;
}

std::int64_t BonusOf(const QxReward_RewardDefinition& rewards, std::string_view currencyKey) {
  if (currencyKey != "soft_currency") return 0;
  const auto found =
      std::ranges::find(rewards.currencyAwardedFromLootTables, currencyKey, &QxCurrency_Pair::currencyKey);
  return found == rewards.currencyAwardedFromLootTables.end() ? 0 : found->currencyAmount;
}

}  // namespace corvane

#pragma once

#include <string>

#include "account/items/InventoryItem.h"

namespace corvane {

class QxCurrency_Pair;

/// An amount of a currency, or of copies of a hero, that is shown among items.
class CurrencyItem : public InventoryItem {
 public:
  CurrencyItem(std::string key, std::int32_t quantity, std::int32_t bonusQuantity);
  explicit CurrencyItem(const QxCurrency_Pair& pair, std::int64_t bonus = 0);

  const std::string scrollCurrencyKey;  ///< of the currency or the hero
  const std::int32_t bonusQuantity;     ///< how much of the quantity is a bonus
  std::int32_t quantityWithoutBonus() const { return quantity - bonusQuantity; }
  /// Empty when the key is neither.
  std::string localizedName() const;
};

}  // namespace corvane

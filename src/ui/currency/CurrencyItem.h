#pragma once

#include <string>

#include "account/items/InventoryItem.h"

namespace corvane {

class QxCurrency_Pair;

/// An amount of a currency, or copies of a hero, in a list of items.
class CurrencyItem : public InventoryItem {
 public:
  CurrencyItem(std::string key, std::int32_t quantity, std::int32_t bonusQuantity);
  explicit CurrencyItem(const QxCurrency_Pair& pair, std::int64_t bonus = 0);

  const std::string scrollCurrencyKey;  ///< key of the currency or hero
  const std::int32_t bonusQuantity;     ///< part of the quantity that is a bonus
  std::int32_t quantityWithoutBonus() const { return quantity - bonusQuantity; }
  /// Returns an empty text for unknown keys.
  std::string localizedName() const;
};

}  // namespace corvane

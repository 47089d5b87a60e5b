#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/EventManager.h"
#include "gamedata/Keyed.h"

namespace corvane {

class QxCurrency_Pair;

/// Amounts by currency, such as a balance or a price.
class AccountCurrencyData {
 public:
  /// Fired when the player's balances have changed.
  struct Updated : EventManagerEvent {};

  AccountCurrencyData() = default;
  /// Adds up several amounts of the same currency.
  explicit AccountCurrencyData(const std::vector<QxCurrency_Pair>& pairs);

  /// Adds to the existing amount.
  void alterCurrency(std::string_view key, std::int64_t amount);
  AccountCurrencyData& operator+=(const AccountCurrencyData& other);

  /// Returns 0 for missing currencies. Reports unknown ones.
  std::int64_t getCurrency(std::string_view key) const;
  bool CanAffordCurrencyPair(const QxCurrency_Pair& price) const;

  // Iterates over pairs of currency and amount in their original order.
  auto begin() const { return amounts_.begin(); }
  auto end() const { return amounts_.end(); }

  /// Returns a text with sprites, such as "[gold]150 [gems]3".
  std::string ToPriceString() const;

  // These read the table of currencies and throw KeyError for unknown ones.
  static std::string GetIconSpritePathForCurrencyKey(std::string_view key);
  static std::string GetCurrencyTitleForKeyAndAmount(std::string_view key, std::int64_t amount);
  static std::string GetCurrencyHintForKey(std::string_view key);

 private:
  Keyed<std::int64_t> amounts_;
};

}  // namespace corvane

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/EventManager.h"
#include "gamedata/Keyed.h"

namespace corvane {

class QxCurrency_Pair;

/// Amounts by the keys of currencies: what a player has, or what something costs.
class AccountCurrencyData {
 public:
  /// The player's balances have changed.
  struct Updated : EventManagerEvent {};

  AccountCurrencyData() = default;
  /// Several amounts of one currency are added up.
  explicit AccountCurrencyData(const std::vector<QxCurrency_Pair>& pairs);

  /// Adds to what there is.
  void alterCurrency(std::string_view key, std::int64_t amount);
  AccountCurrencyData& operator+=(const AccountCurrencyData& other);

  /// 0 for a currency that is not held. A key that no currency has is reported.
  std::int64_t getCurrency(std::string_view key) const;
  bool CanAffordCurrencyPair(const QxCurrency_Pair& price) const;

  // Pairs of key and amount, in the order in which they came.
  auto begin() const { return amounts_.begin(); }
  auto end() const { return amounts_.end(); }

  /// "[gold]150 [gems]3", with the sprites of the currencies.
  std::string ToPriceString() const;

  // Of the table of currencies; these throw KeyError for a key that it lacks.
  static std::string GetIconSpritePathForCurrencyKey(std::string_view key);
  static std::string GetCurrencyTitleForKeyAndAmount(std::string_view key, std::int64_t amount);
  static std::string GetCurrencyHintForKey(std::string_view key);

 private:
  Keyed<std::int64_t> amounts_;
};

}  // namespace corvane

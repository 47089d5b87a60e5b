#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "account/AccountCurrencyData.h"
#include "account/PerkManager.h"
#include "foundation/DateTime.h"

namespace corvane {

class QxAccount_CurrencyLoginData;

/// What the player has in currencies and perks. Eight currencies, such as energy, refill on the server, a unit a tick;
/// here one can ask when. Amounts change only when the server says so.
class AccountBalances {
 public:
  static constexpr std::size_t RefillingCurrencies = 8;

  AccountCurrencyData currency;
  PerkManager perkManager;

  // Other currencies have a maximum and a tick of 0 and are full now.
  /// To which it refills; there can be more.
  std::int32_t GetMaxForCurrency(std::string_view key) const;
  std::int32_t SecondsPerCurrencyTick(std::string_view key) const;
  DateTime GetLastCurrencyTick(std::string_view key) const;
  /// The end of time when it does not refill.
  DateTime CurrencyFullDate(std::string_view key) const;

 protected:
  void SetBalances(const QxAccount_CurrencyLoginData& login);
  /// Keeps balances, perks and ticks as the server has them.
  std::vector<Subscription> ListenForBalances();

 private:
  std::array<DateTime, RefillingCurrencies> lastTicks_{};
};

}  // namespace corvane

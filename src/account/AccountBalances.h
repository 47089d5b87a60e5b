#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "account/AccountCurrencyData.h"
#include "account/PerkManager.h"
#include "foundation/DateTime.h"

namespace corvane {

class QxAccount_CurrencyLoginData;

/// The player's currencies and perks. Eight currencies, such as energy, refill on the server by one unit per tick. This
/// class predicts when. Amounts change only when the server reports them.
class AccountBalances {
 public:
  static constexpr std::size_t RefillingCurrencies = 8;

  AccountCurrencyData currency;
  PerkManager perkManager;

  // For currencies that do not refill, maximum and tick are 0 and they count as full.
  /// Refilling stops at this amount. The player can have more.
  std::int32_t GetMaxForCurrency(std::string_view key) const;
  std::int32_t SecondsPerCurrencyTick(std::string_view key) const;
  DateTime GetLastCurrencyTick(std::string_view key) const;
  /// The largest date if the amount is not full and the refill rate is 0.
  DateTime CurrencyFullDate(std::string_view key) const;

 protected:
  void SetBalances(const QxAccount_CurrencyLoginData& login);
  /// Subscribes to changes of balances, perks and ticks.
  std::vector<Subscription> ListenForBalances();

 private:
  std::array<DateTime, RefillingCurrencies> lastTicks_{};
};

}  // namespace corvane

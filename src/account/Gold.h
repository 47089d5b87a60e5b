#pragma once

#include "account/ClientAccountData.h"

namespace corvane {

/// The currency of most prices.
inline constexpr const char* gold = "soft_currency";

inline bool HasGold(std::int64_t cost) { return LocalPlayer().currency.getCurrency(gold) >= cost; }

}  // namespace corvane

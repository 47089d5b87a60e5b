#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace corvane {

/// Calls `go` if the player has enough of this currency, possibly after a refill for gems. Otherwise the store may
/// offer some. Throws KeyError if no launch costs this currency.
void CheckCurrencyAndGo(std::string_view currencyKey, std::int64_t cost, std::function<void()> go);

}  // namespace corvane

#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace corvane {

/// Goes on when the player has that much of a currency that launches cost, maybe after a refill for gems. Who has not
/// gets an offer where there is one. Throws KeyError for a currency that no launch costs.
void CheckCurrencyAndGo(std::string_view currencyKey, std::int64_t cost, std::function<void()> go);

}  // namespace corvane

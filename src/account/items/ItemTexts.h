#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Localized.h"

namespace corvane {

struct AbilityUpgrade;
struct AbilityXML;

// What the texts of several kinds of items have in common.

/// The sprite of a currency, to stand within a text.
std::string CurrencySprite(std::string_view currencyKey);

/// The step of improvement that an item's ability has reached; null at the first level.
std::shared_ptr<const AbilityUpgrade> ReachedAbilityUpgrade(const std::string& abilityKey, std::int32_t level);

}  // namespace corvane

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Localized.h"

namespace corvane {

struct AbilityUpgrade;
struct AbilityXML;

// Shared by the texts of equipment and jewels.

/// Returns the sprite of a currency for use inside a text.
std::string CurrencySprite(std::string_view currencyKey);

/// Returns the last upgrade that the item's ability has reached, or null at the first level.
std::shared_ptr<const AbilityUpgrade> ReachedAbilityUpgrade(const std::string& abilityKey, std::int32_t level);

}  // namespace corvane

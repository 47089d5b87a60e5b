#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "foundation/Culture.h"

namespace corvane {

/// Returns the text for a key in the player's language, with its places filled.
std::string Localized(std::string_view key, std::initializer_list<FormatArgument> arguments = {});

}  // namespace corvane

#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "foundation/Culture.h"

namespace corvane {

/// The text of the key in the player's language, its places filled.
std::string Localized(std::string_view key, std::initializer_list<FormatArgument> arguments = {});

}  // namespace corvane

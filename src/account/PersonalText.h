#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "foundation/Culture.h"

namespace corvane {

/// Returns a localised text. Replaces "%p" by the player's name if somebody is logged in.
std::string getPersonalizedLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments = {});

}  // namespace corvane

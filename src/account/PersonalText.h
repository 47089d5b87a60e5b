#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "foundation/Culture.h"

namespace corvane {

/// A text that may address the player: "%p" in it becomes the name, as long as there is a player.
std::string getPersonalizedLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments = {});

}  // namespace corvane

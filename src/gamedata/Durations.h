#pragma once

#include <optional>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

/// As tables write them: a number of days, hours:minutes[:seconds], or both with a point between them. Nothing for any
/// other text.
std::optional<TimeSpan> ParseDuration(std::string_view text);

}  // namespace corvane

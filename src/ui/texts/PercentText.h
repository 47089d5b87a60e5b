#pragma once

#include <string>

namespace corvane {

/// Formats a progress from 0 to 1 in the player's language, for example "41%". Only a complete progress gives 100%.
std::string PercentText(float done);

}  // namespace corvane

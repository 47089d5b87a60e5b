#pragma once

#include <string>

namespace corvane {

/// How much of something is done, from 0 to 1, as the language writes it: "41%". Only all of it reads 100%.
std::string PercentText(float done);

}  // namespace corvane

#pragma once

#include <cstdint>

namespace corvane {

enum class AutoplaySpeedSettings : std::int32_t { Normal = 1, Fast, Fastest };

struct AutoplaySettings {
  float mult = 1;
  bool actionCamAllowed = true;
};

}  // namespace corvane

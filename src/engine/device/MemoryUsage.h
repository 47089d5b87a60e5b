#pragma once

#include <optional>

namespace engine {

struct MemoryUsageStatistics {
  float usedMegs = 0;       ///< by this program
  float availableMegs = 0;  ///< to all
};

/// Nothing where the system doesn't tell.
std::optional<MemoryUsageStatistics> GetSystemMemoryUsage();

}  // namespace engine

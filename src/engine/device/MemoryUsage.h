#pragma once

#include <optional>

namespace engine {

struct MemoryUsageStatistics {
  float usedMegs = 0;       ///< used by this program
  float availableMegs = 0;  ///< available to all programs
};

/// Returns nothing if the system does not provide it.
std::optional<MemoryUsageStatistics> GetSystemMemoryUsage();

}  // namespace engine

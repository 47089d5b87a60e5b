/*
 * Reads the memory figures that Linux publishes under `/proc` and converts them to megabytes.
 */
#include "engine/device/MemoryUsage.h"

#include <unistd.h>

#include <fstream>
#include <string>

namespace engine {

std::optional<MemoryUsageStatistics> GetSystemMemoryUsage() {
  constexpr float kilobytes = 1 << 10, megabytes = 1 << 20;
  float pages = 0, residentPages = 0;
  // The second number counts resident pages: 25,600 pages of 4,096 bytes give 100 megabytes.
  if (!(std::ifstream("/proc/self/statm") >> pages >> residentPages)) return std::nullopt;
  std::ifstream system("/proc/meminfo");
  std::string name, unit;
  // Reading the rest of the line skips the unit before the next name.
  for (float amount = 0; system >> name >> amount; std::getline(system, unit))
    if (name == "MemAvailable:")
      return MemoryUsageStatistics{residentPages * static_cast<float>(sysconf(_SC_PAGESIZE)) / megabytes,
                                   amount / kilobytes};
  return std::nullopt;
}

}  // namespace engine

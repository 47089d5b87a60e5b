#pragma once

#include <cstdint>

#include "foundation/EventManager.h"

namespace corvane {

/// The player has reached the end of the path.
struct PathCompleted : EventManagerEvent {
  explicit PathCompleted(std::int32_t rank) : rank(rank) {}
  std::int32_t rank;
};

}  // namespace corvane

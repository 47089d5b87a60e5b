#pragma once

#include <cstdint>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the player has completed the path.
struct PathCompleted : EventManagerEvent {
  explicit PathCompleted(std::int32_t rank) : rank(rank) {}
  std::int32_t rank;
};

}  // namespace corvane

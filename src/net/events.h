#pragma once

#include <memory>
#include <utility>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired for each request with a shield that was sent, but lost its connection before the answer.
struct RequestLost : EventManagerEvent {
  explicit RequestLost(std::shared_ptr<void> shield) : shield(std::move(shield)) {}
  std::shared_ptr<void> shield;
};

}  // namespace corvane

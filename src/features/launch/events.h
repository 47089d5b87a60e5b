#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the player wants another opponent in the arena.
struct RefreshArenaOpponentRequestEvent : EventManagerEvent {
  explicit RefreshArenaOpponentRequestEvent(bool isRaid) : isRaid(isRaid) {}
  bool isRaid;
};

}  // namespace corvane

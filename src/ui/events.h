#pragma once

#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when a screen comes to the top, because it was opened or the one above was closed.
struct ScreenEntered : EventManagerEvent {
  explicit ScreenEntered(std::string key) : screenKey(std::move(key)) {}
  std::string screenKey;
};

/// Opens the choice of a team for friendly duels.
struct GuildOpenSetFriendlyDefenseScreenEvent : EventManagerEvent {};

}  // namespace corvane

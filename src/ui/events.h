#pragma once

#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// A screen came to the top, opened or uncovered by the one that was popped.
struct ScreenEntered : EventManagerEvent {
  explicit ScreenEntered(std::string key) : screenKey(std::move(key)) {}
  std::string screenKey;
};

/// The player wants to choose who defends against friendly attacks.
struct GuildOpenSetFriendlyDefenseScreenEvent : EventManagerEvent {};

}  // namespace corvane

#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// The player's guild reached a higher level while the player was away. Kept as a notification, not fired.
struct GuildLevelUpMessage : EventManagerEvent {};

/// The server announces something else, or nothing any more.
struct StickyMessageChangedMessage : EventManagerEvent {};

}  // namespace corvane

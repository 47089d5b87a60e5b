#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// The player's guild reached a higher level while the player was away. Added to the notifications, not fired.
struct GuildLevelUpMessage : EventManagerEvent {};

/// Fired when the server's announcement has changed or was removed.
struct StickyMessageChangedMessage : EventManagerEvent {};

}  // namespace corvane

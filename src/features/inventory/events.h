#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the player wants to see the panel above a list again. The list then scrolls to the top.
struct SetNavPanelClickedEvent : EventManagerEvent {};

}  // namespace corvane

#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// The player wants to see the panel over a list again: the list scrolls back.
struct SetNavPanelClickedEvent : EventManagerEvent {};

}  // namespace corvane

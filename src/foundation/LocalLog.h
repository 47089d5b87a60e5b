#pragma once

#include "foundation/EventManager.h"
#include "foundation/Logger.h"

namespace corvane {

/// Hears every line of the local log beside the sink, for as long as the result is kept: for a console, or a file of
/// the game's own. Called on whichever thread reports; what a listener reports itself it does not hear.
[[nodiscard]] Subscription ListenLocally(Logger::LocalSink listener);

/// As written into logs.
const char* NameOf(LogKind kind);

}  // namespace corvane

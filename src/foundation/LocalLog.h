#pragma once

#include "foundation/EventManager.h"
#include "foundation/Logger.h"

namespace corvane {

/// Receives every line of the local log until the result is destroyed, for example for a console or a log file. Called
/// on the reporting thread. A listener does not receive its own reports.
[[nodiscard]] Subscription ListenLocally(Logger::LocalSink listener);

/// The name that logs show.
const char* NameOf(LogKind kind);

}  // namespace corvane

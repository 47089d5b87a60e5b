#pragma once

#include <string_view>

#include "foundation/Json.h"

namespace corvane {

/// Reports events to the makers of the game:
///
///   Telemetry::Track("showtimeddialog", {{"dialog_id", id}});
///
/// Each event needs a row in content/builtin/GameData/telemetry_events.csv, which lists its additional fields.
struct Telemetry {
  static void Track(std::string_view eventName, const JsonObject& properties = {});
};

}  // namespace corvane

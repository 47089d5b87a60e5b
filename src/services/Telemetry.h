#pragma once

#include <string_view>

#include "foundation/Json.h"

namespace corvane {

/// What happens to players, told to those who make the game:
///
///   Telemetry::Track("showtimeddialog", {{"dialog_id", id}});
///
/// The event needs a row in content/builtin/GameData/telemetry_events.csv, which says what else goes with it.
struct Telemetry {
  static void Track(std::string_view eventName, const JsonObject& properties = {});
};

}  // namespace corvane

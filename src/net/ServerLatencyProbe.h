#pragma once

#include "engine/Routine.h"
#include "foundation/Json.h"

namespace corvane {

/// Finds out which of the game servers on offer is the nearest, by how fast it lets itself be connected to.
struct ServerLatencyProbe {
  static constexpr std::int32_t Port = 9002;

  /// Writes the nearest of the reply's "gameServerHosts" into its "gameServerHost", which stays as it is when none can
  /// be reached within 3 seconds.
  static engine::Routine Run(JsonObject& gameLaunchResult);
};

}  // namespace corvane

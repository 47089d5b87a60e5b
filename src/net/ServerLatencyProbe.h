#pragma once

#include "engine/Routine.h"
#include "foundation/Json.h"

namespace corvane {

/// Finds the nearest game server by connection time.
struct ServerLatencyProbe {
  static constexpr std::int32_t Port = 9002;

  /// Replaces "gameServerHost" of the reply with the fastest of its "gameServerHosts". Leaves it unchanged if none can
  /// be reached within 3 seconds.
  static engine::Routine Run(JsonObject& gameLaunchResult);
};

}  // namespace corvane

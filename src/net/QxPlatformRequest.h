#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Routine.h"
#include "foundation/Json.h"

namespace corvane {

/// Data for a launch request to the platform service.
struct GameLaunch {
  GameLaunch() = default;  // GCC destroys an aggregate twice when it is awaited, see RoutineOf

  std::string rootUrl;   ///< ends with "/"
  std::string fileName;  ///< the game's key for the platform service
  std::string channel;
  std::string uniqueIdentity;  ///< device identity
  std::string sessionId;       ///< current telemetry session
  std::string accessToken;     ///< from the previous launch; only for reconnects
  bool awaitsNetwork = false;  ///< repeats requests that fail at once, as in a lift, for ten seconds
};

/// Asks the platform service for the launch data.
struct QxPlatformRequest {
  static constexpr double WWW_TIMEOUT = 30;  ///< seconds

  /// Returns the reply. Reports invalid replies without their content and returns nothing.
  static engine::RoutineOf<std::optional<JsonObject>> GameLaunchRequest(GameLaunch launch,
                                                                        double timeout = WWW_TIMEOUT);

  /// Some replies are JSON objects inside a JSON text.
  static std::string SanitizeResponseJson(std::string text);
  /// The device's language in English, for example "German".
  static std::string SystemLanguage();
};

}  // namespace corvane

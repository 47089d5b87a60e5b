#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Routine.h"
#include "foundation/Json.h"

namespace corvane {

/// What the platform service is asked for a launch.
struct GameLaunch {
  GameLaunch() = default;  // with braces it would be destroyed twice when awaited, see RoutineOf

  std::string rootUrl;   ///< of the service, with a "/" at its end
  std::string fileName;  ///< of the launch, which is the game's key there
  std::string channel;
  std::string uniqueIdentity;  ///< of the device
  std::string sessionId;       ///< of telemetry
  std::string accessToken;     ///< of the last launch, on a reconnection
};

/// The question to the platform service where and as whom to play.
struct QxPlatformRequest {
  static constexpr double WWW_TIMEOUT = 30;

  /// The reply, or nothing when there was none that makes sense; that is reported here, without what it said.
  static engine::RoutineOf<std::optional<JsonObject>> GameLaunchRequest(GameLaunch launch);

  /// Some replies are a JSON object within a JSON text.
  static std::string SanitizeResponseJson(std::string text);
  /// Of the device, in English: "German".
  static std::string SystemLanguage();
};

}  // namespace corvane

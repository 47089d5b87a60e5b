#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "foundation/Json.h"
#include "net/ProtocolOptions.h"

namespace corvane {

class GameLaunchData;

/// What only the login knows, which fills it in.
struct LoginFacts {
  const GameLaunchData* launch = nullptr;  ///< of the last launch
  std::int32_t attempts = 0;               ///< since the program started
  bool hasSucceeded = false;
  std::string serverRegion = {};
  ProtocolType networkProtocol = ProtocolType::TCP;
};

/// Facts that events may carry: about the player, the device, the session and the screen, as they are now.
struct TelemetryFields {
  /// Stand for what is not known.
  static constexpr std::string_view STR_NOT_AVAILABLE = "n/a";
  static constexpr std::int32_t INT_NOT_AVAILABLE = std::numeric_limits<std::int32_t>::min();
  static constexpr float FLOAT_NOT_AVAILABLE = std::numeric_limits<float>::lowest();

  static inline LoginFacts (*login)() = [] { return LoginFacts(); };

  /// Null for an unknown name.
  static JsonValue GetFieldValueForFieldName(std::string_view fieldName);
};

}  // namespace corvane

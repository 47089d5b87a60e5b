#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "foundation/Json.h"
#include "net/ProtocolOptions.h"

namespace corvane {

class GameLaunchData;

/// Values that only the login knows.
struct LoginFacts {
  const GameLaunchData* launch = nullptr;  ///< last launch
  std::int32_t attempts = 0;               ///< since the program started
  bool hasSucceeded = false;
  std::string serverRegion = {};
  ProtocolType networkProtocol = ProtocolType::TCP;
};

/// Current values for the fields of events: player, device, session and screen.
struct TelemetryFields {
  /// Values for unknown fields.
  static constexpr std::string_view STR_NOT_AVAILABLE = "n/a";
  static constexpr std::int32_t INT_NOT_AVAILABLE = std::numeric_limits<std::int32_t>::min();
  static constexpr float FLOAT_NOT_AVAILABLE = std::numeric_limits<float>::lowest();

  static inline LoginFacts (*login)() = [] { return LoginFacts(); };

  /// Returns null for unknown names.
  static JsonValue GetFieldValueForFieldName(std::string_view fieldName);
};

}  // namespace corvane

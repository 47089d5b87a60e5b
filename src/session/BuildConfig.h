#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Json.h"

namespace corvane {

/// Settings of this build: service addresses, keys and switches. Later sources override earlier ones:
///
///   the defaults in BuildConfig.cpp, which list all keys
///   content/builtin/GameData/build_config_overrides.json, the services of this game
///   the environment:   CORVANE_FORCE_SERVER_IP=127.0.0.1
///   the command line:  corvane --set FORCE_SERVER_IP=127.0.0.1
///
/// Loaded on first use. Main thread only.
class BuildConfig {
 public:
  static constexpr double DEFAULT_SERVER_REQUEST_TIMEOUT = 10;
  static constexpr double LOGIN_REQUEST_TIMEOUT = 40;
  static constexpr double LOAD_PLAYER_COMPONENT_DATA_TIMEOUT = 30;
  static constexpr double LOAD_PLAYER_ITEMS_TIMEOUT = 45;

  static constexpr const char* TELEMETRY_STREAM = "corvane-telemetry";
  static constexpr const char* TELEMETRY_FUNNEL_STREAM = "corvane-funnel";
  static constexpr const char* TELEMETRY_STREAM_PREFIX = "corvane-prod-";

  static constexpr bool IS_PRODUCTION_BUILD = true;

  /// Settings without a value return false, 0 or an empty text.
  static bool GetBoolConfigValue(std::string_view key);
  static float GetFloatConfigValue(std::string_view key);
  static std::int32_t GetIntConfigValue(std::string_view key);
  static std::string GetStrConfigValue(std::string_view key);

  static void Set(std::string_view key, JsonValue value);
  /// Takes "KEY=value" from the command line. Throws ArgumentError for unknown keys.
  static void Set(std::string_view assignment);
  static void DisableTutorial() { Set("FORCE_NO_TUTORIAL", true); }

  /// Loads the settings again and discards changes made by Set.
  static void Load();
  /// True if the file of overrides is invalid. The client must then not start.
  static bool OVERRIDE_PARSE_FAILURE();

  /// The file for battles recorded with debug tools.
  static std::string LOCAL_RECORD_SAVE_PATH();
};

}  // namespace corvane

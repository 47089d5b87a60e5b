#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Json.h"

namespace corvane {

/// What a build of the client is set to, by key: addresses, keys of services and switches. Later ones win:
///
///   the defaults in BuildConfig.cpp, which name every key
///   content/builtin/GameData/build_config_overrides.json: where this game's services are
///   the environment:   CORVANE_FORCE_SERVER_IP=127.0.0.1
///   the command line:  corvane --set FORCE_SERVER_IP=127.0.0.1
///
/// Main thread only. They are loaded when the first is read.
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

  /// Without a value: false, 0 and the empty text.
  static bool GetBoolConfigValue(std::string_view key);
  static float GetFloatConfigValue(std::string_view key);
  static std::int32_t GetIntConfigValue(std::string_view key);
  static std::string GetStrConfigValue(std::string_view key);

  static void Set(std::string_view key, JsonValue value);
  /// "KEY=value" from the command line; throws ArgumentError when there is no such key.
  static void Set(std::string_view assignment);
  static void DisableTutorial() { Set("FORCE_NO_TUTORIAL", true); }

  /// Loads them again; what was set since is forgotten.
  static void Load();
  /// The file of overrides cannot be read: the client must not go on with half of it.
  static bool OVERRIDE_PARSE_FAILURE();

  /// Where the debug tools save a battle's record.
  static std::string LOCAL_RECORD_SAVE_PATH();
};

}  // namespace corvane

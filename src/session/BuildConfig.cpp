#include "session/BuildConfig.h"

#include <cstdlib>
#include <optional>

#include "assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

struct Settings {
  JsonObject values{
      // Addresses of services. They must use https, except on this machine.
      {"PLATFORM_CANVAS_URL", nullptr},     // the platform service, which provides the launch data
      {"PLATFORM_GAME_GUKEY", nullptr},     // the game's key for the platform service
      {"TELEMETRY_ENDPOINT_URL", nullptr},  // the telemetry service
      {"LOGGLY_CLIENT_URL", nullptr},       // the log service
      {"LOGGLY_CUSTOMER_TOKEN", nullptr},   // our key for the log service
      {"SUPPORT_URL", nullptr},             // the help page, unless the launch data names another
      {"DOVRIN_TRACKER_URL", nullptr},      // the publisher's install tracker, unless the launch data names another
      {"CLIENT_ADDRESS_URL", nullptr},      // returns the caller's IP address
      {"PLAYER_SERVICES_FOLDER", nullptr},  // shared by all devices of a player
      {"ADDRESS_BOOK", nullptr},            // a vCard file that replaces a phone's address book
      {"FORCE_SERVER_IP", nullptr},         // overrides the game server of the launch data
      {"FORCE_SERVER_PORT", 9001},          // port for FORCE_SERVER_IP
      {"LOCALHOST_SERVER_DEVELOPMENT", false},

      {"BATTLE_SPEED_MULTIPLIER", 1.0},
      {"ENABLE_SUMMON_OFFERS", true},
      {"ENABLE_TIMED_DIALOGS", engine::Preferences::GetInt("ENABLE_TIMED_DIALOGS", 1) == 1},
      {"REPLAY_ENABLED", true},
      {"SYSTEM_MESSAGE_DIALOG", false},  // the next system message also opens a dialog

      // Settings for developers and testers.
      {"AI_DEBUG", false},
      {"CAMERA_DEBUG", false},
      {"COMBAT_DEBUG", false},
      {"COMBAT_TEST", nullptr},  // the mission and heroes of the screen CombatTest, with blanks between them
      {"ENABLE_PLAYER_AI_TOOLS", false},
      {"DEBUG_GUKEYS", nullptr},  // players whose start is reported in more detail, with commas between them
      {"FORCE_DEVICE_IDENTITY", nullptr},
      {"FORCE_NO_TUTORIAL", false},
      {"FORCE_SYSTEM_LOCALE", nullptr},
      {"INSTANT_EXPLORES", engine::Preferences::GetInt("InstantExplore") > 0},
      {"LOW_QUALITY_DEVICE", false},  // reduces effects in battles for weak phones
      {"SERVER_DEBUG", false},        // lets testers choose a game server on the login screen
      {"VISUALSCRIPT_DEBUG", false},
  };
  bool fileFailed = false;

  Settings() {
    if (const AssetData file = Assets::ReadBuiltIn("GameData/build_config_overrides")) {
      try {
        for (const auto& [key, value] : JsonObject::Parse(file.Text())) values.Put(key, value);
      } catch (const FormatError& error) {
        fileFailed = true;
        Logger::Exception(error, "Unable to process build_config_overrides.json");
      }
    }
    for (const auto& [key, value] : JsonObject(values))
      if (const char* given = std::getenv(("CORVANE_" + key).c_str())) values.Put(key, given);
  }
};

std::optional<Settings> settings;

Settings& Current() {
  if (!settings) settings.emplace();
  return *settings;
}

}  // namespace

bool BuildConfig::GetBoolConfigValue(std::string_view key) { return Current().values.GetOr(key, false); }
float BuildConfig::GetFloatConfigValue(std::string_view key) { return Current().values.GetOr(key, 0.0f); }
std::int32_t BuildConfig::GetIntConfigValue(std::string_view key) { return Current().values.GetOr(key, 0); }
std::string BuildConfig::GetStrConfigValue(std::string_view key) { return Current().values.GetOr(key, ""); }

void BuildConfig::Set(std::string_view key, JsonValue value) { Current().values.Put(key, std::move(value)); }

void BuildConfig::Set(std::string_view assignment) {
  const std::string_view key = assignment.substr(0, assignment.find('='));
  if (key == assignment || !Current().values.Has(key))
    throw ArgumentError("Unknown setting '" + std::string(key) + "'; give it as KEY=value.");
  Set(key, assignment.substr(key.size() + 1));
}

void BuildConfig::Load() { settings.emplace(); }
bool BuildConfig::OVERRIDE_PARSE_FAILURE() { return Current().fileFailed; }

std::string BuildConfig::LOCAL_RECORD_SAVE_PATH() { return engine::Files::DataFolder() / "save.txt"; }

}  // namespace corvane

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
      // Services. The addresses are https; plain http serves only towards this machine itself.
      {"PLATFORM_CANVAS_URL", nullptr},     // of the platform service, which says where and as whom to play
      {"PLATFORM_GAME_GUKEY", nullptr},     // the game's key there
      {"TELEMETRY_ENDPOINT_URL", nullptr},  // of the telemetry service
      {"LOGGLY_CLIENT_URL", nullptr},       // where the log service takes records
      {"LOGGLY_CUSTOMER_TOKEN", nullptr},   // our key there
      {"SUPPORT_URL", nullptr},             // the page that helps players, unless the platform service names another
      {"DOVRIN_TRACKER_URL", nullptr},      // of the publisher's tracking, the same
      {"CLIENT_ADDRESS_URL", nullptr},      // answers with the address from which it is asked
      {"PLAYER_SERVICES_FOLDER", nullptr},  // shared by all devices of a player; none: there are no such services
      {"ADDRESS_BOOK", nullptr},            // a file of vCards in place of a phone's address book
      {"FORCE_SERVER_IP", nullptr},         // a game server to use whatever the platform service says
      {"FORCE_SERVER_PORT", 9001},          // its port
      {"LOCALHOST_SERVER_DEVELOPMENT", false},

      {"BATTLE_SPEED_MULTIPLIER", 1.0},
      {"ENABLE_SUMMON_OFFERS", true},
      {"ENABLE_TIMED_DIALOGS", engine::Preferences::GetInt("ENABLE_TIMED_DIALOGS", 1) == 1},
      {"REPLAY_ENABLED", true},
      {"SYSTEM_MESSAGE_DIALOG", false},  // the next system message also opens a dialog

      // For those who work on the game.
      {"AI_DEBUG", false},
      {"CAMERA_DEBUG", false},
      {"COMBAT_DEBUG", false},
      {"COMBAT_TEST", nullptr},  // what the screen CombatTest shows: a mission and heroes, with blanks between them
      {"ENABLE_PLAYER_AI_TOOLS", false},
      {"DEBUG_GUKEYS", nullptr},  // players whose start is reported in more detail, between commas
      {"FORCE_DEVICE_IDENTITY", nullptr},
      {"FORCE_NO_TUTORIAL", false},
      {"FORCE_SYSTEM_LOCALE", nullptr},
      {"INSTANT_EXPLORES", engine::Preferences::GetInt("InstantExplore") > 0},
      {"LOW_QUALITY_DEVICE", false},  // battles leave out what weak phones cannot show
      {"SERVER_DEBUG", false},        // the login screen leads to the choice of another game server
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
    throw ArgumentError("There is no setting '" + std::string(key) + "'; give it as KEY=value.");
  Set(key, assignment.substr(key.size() + 1));
}

void BuildConfig::Load() { settings.emplace(); }
bool BuildConfig::OVERRIDE_PARSE_FAILURE() { return Current().fileFailed; }

std::string BuildConfig::LOCAL_RECORD_SAVE_PATH() { return engine::Files::DataFolder() / "save.txt"; }

}  // namespace corvane

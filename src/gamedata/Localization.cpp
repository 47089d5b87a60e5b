/*
 * Connects the LocalizationService with its languages and texts. LoadResourcesLocalization
 * registers the languages, requests one, and installs the built-in texts as a fallback for keys
 * the service cannot resolve. UseTextsOf later adds the texts of a database, and InitLocale
 * requests the player's choice once more. Texts from plain tables pass through TextForPlayers
 * before they are stored.
 */
#include "gamedata/Localization.h"

#include <algorithm>
#include <set>

#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Table.h"
#include "foundation/TextTools.h"
#include "gamedata/BuiltInTable.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDatabase.h"
#include "session/BuildConfig.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

using BuiltInTexts = std::map<std::string, TextTable, std::less<>>;  // by locale

void SetLocales(LocalizationService& service) {
  std::vector<LocaleInfo> locales;
  for (const Row row : ReadBuiltInTable("GameData/locales"))
    locales.push_back({std::string(row.Key()), row.GetOr("nativeName", ""), row.GetOr("culture", "")});
  service.SetLocales(locales);

  // The player's choice comes first, then a locale forced by the build configuration, then that of
  // the device.
  std::string locale = engine::Preferences::GetString("user_locale");
  if (locale.empty()) locale = BuildConfig::GetStrConfigValue("FORCE_SYSTEM_LOCALE");
  service.RequestSetLocale(locale.empty() ? engine::Device::Current().locale : locale);
  Logger::Log("LoadResourcesLocalization locale '" + service.GetCurrentLocale() + "'");
}

/// File names contain topic and language, such as "login[en_us]".
BuiltInTexts ReadBuiltInTexts() {
  BuiltInTexts texts;
  for (const std::string& path : Assets::BuiltInNames("GameData/localization")) {
    // If there is no bracket, npos + 1 wraps to 0. For "login[en_us]", begin is 6 and end is 11,
    // which gives "en_us". Files of the same language share one table.
    const std::size_t begin = path.find('[') + 1;
    const std::size_t end = path.find(']', begin);
    if (begin == 0 || end == path.npos)
      throw FormatError("The built-in file '" + path + "' does not contain its language.");
    TextTable& language = texts[path.substr(begin, end - begin)];
    for (const Row row : ReadBuiltInTable(path, Table::Cells::Plain))
      if (row.Has("text")) language.Add(row.Key(), TextForPlayers(row, "text"));
  }
  if (!texts.contains(LocalizationService::DEFAULT_LOCALE))
    throw FormatError("There are no built-in texts in English.");
  return texts;
}

/// Reports each key once. Names and numbers that are shown unchanged do not look like "a_key".
void ReportMissing(std::string_view key) {
  static std::set<std::string, std::less<>> reported;
  const bool looksLikeKey = key.find('_') != key.npos && key.find(' ') == key.npos;
  // The key is stored last, so one that is requested before the game data is loaded can still be
  // reported later.
  if (looksLikeKey && GameData::IsLoaded() && reported.emplace(key).second)
    Logger::Log("There is no text for the key '" + std::string(key) + "'");
}

}  // namespace

void LoadResourcesLocalization() {
  auto& service = Services::Get<LocalizationService>();
  SetLocales(service);
  // Tries the current language, then English, and finally shows the key itself. The locale is read
  // on each call, so a change of language takes effect. The service is captured by reference and
  // must outlive the function.
  service.SetLocalizationFallback([&service, texts = ReadBuiltInTexts()](std::string_view key) {
    for (const std::string_view locale : {std::string_view(service.GetCurrentLocale()), std::string_view("en_us")})
      if (const auto language = texts.find(locale); language != texts.end())
        if (const auto text = language->second.Find(key)) return std::string(*text);
    ReportMissing(key);
    return std::string(key);
  });
}

void InitLocale(const GameLaunchData& launch) {
  const std::string chosen = engine::Preferences::GetString("user_locale");
  const std::string report =
      "InitLocale  systemLanguage '" + engine::Device::Current().locale + "'  user language '" + chosen + "'";
  Logger::Log(report);
  if (!chosen.empty()) Services::Get<LocalizationService>().RequestSetLocale(chosen);

  const std::string watched = BuildConfig::GetStrConfigValue("DEBUG_GUKEYS");
  if (std::ranges::count(Split(watched, ','), launch.KesplayerGukey) > 0)
    Logger::Warning(report, Logger::LocalAndRemote);
}

void UseTextsOf(const std::shared_ptr<const GameDatabase>& database) {
  auto& service = Services::Get<LocalizationService>();
  service.Init();
  // Each function shares ownership of the database, which therefore lives as long as the service
  // keeps them.
  for (const std::string language : GameDatabase::languages)
    service.AddLang(language, [database, language] { return database->GetTexts(language); });
}

std::string TextForPlayers(const Row& row, const Column& column) {
  std::string text = row.GetOr(column, "");
  // Moving past the remaining quote keeps pairs separate: four quotes become two. Without it they
  // would shrink to one.
  for (std::size_t at = 0; (at = text.find("\"\"", at)) != text.npos; ++at) text.erase(at, 1);
  return WithLineFeeds(text);
}

}  // namespace corvane

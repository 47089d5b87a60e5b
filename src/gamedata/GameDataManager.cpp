/*
 * Loads the data in two stages: first the tables built into the app, then the content of the
 * bundles. `LoadAllGameData` fetches the bundles and compares their hashes and the language with
 * those of the last load. If they differ, it builds a new `GameData` and opens its database in the
 * background. Texts and word filters are added after that, and only then does the object become
 * the current one. The flags in this file decide whether a call has to load at all.
 */
#include "gamedata/GameDataManager.h"

#include "assets/AssetBundleManager.h"
#include "assets/events.h"
#include "engine/Background.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/BuiltInTable.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDatabase.h"
#include "gamedata/Localization.h"
#include "gamedata/events.h"

namespace corvane {
namespace {

using engine::Files;
using engine::Preferences;

struct {
  CSVRowByKey telemetryFieldNames;
  std::vector<std::string> initialDownloadBundles;
  bool loaded = false;
} resources;
bool dataLoaded = false;
bool contentMayDiffer = false;  // content may have changed since the last load
std::string loadedContent;      // hashes of the loaded content; empty if unknown

constexpr const char* bundlesOfData[] = {"gamedata_json", "gamedatabase", "gamedata_xmldata", "gamedata"};
constexpr const char* databaseKey = "GAME_DATABASE_KEY";

/// Downloads the bundles with game data if there is a content server.
engine::Routine FetchBundles(AssetBundleManager& manager) {
  // All downloads are started before the first wait, so one slow bundle doesn't delay the start of
  // the others. An empty text means success.
  std::vector<std::pair<const char*, engine::Answer<std::string>>> errors;
  for (const char* bundle : bundlesOfData) {
    // A bundle that the catalogue doesn't list is skipped without an error.
    if (!manager.IsInCatalogue(bundle)) continue;
    errors.emplace_back(bundle, engine::Answer<std::string>());
    manager.LoadAssetBundle(
        bundle, [error = errors.back().second](const BundlePtr&, const std::string& text) mutable { error.Set(text); });
  }
  for (const auto& [bundle, error] : errors) {
    const std::string text = co_await error.Arrived();
    if (!text.empty()) throw Error("The bundle '" + std::string(bundle) + "' is not available: " + text);
    manager.UnloadAssetBundle(bundle);  // the file is read directly
  }
}

// Without a manager the result is empty, which callers treat as unknown content.
std::string ContentOf(const AssetBundleManager* manager) {
  std::string hashes;
  for (const char* bundle : bundlesOfData)
    if (manager) hashes += manager->GetAssetBundleHash(bundle);
  return hashes;
}

/// Replaces a damaged copy once. Any thread.
std::shared_ptr<const GameDatabase> OpenDatabase(const std::filesystem::path& file, bool copyIsCurrent) {
  // A FormatError leads to a new copy below; other exceptions go to the caller.
  if (copyIsCurrent) {
    try {
      return std::make_shared<GameDatabase>(file);
    } catch (const FormatError& error) {
      Logger::Exception(error, "Replaced the local copy of the game database");
    }
  }
  // Reached if the copy is outdated or damaged. The second attempt to open has no handler, so a
  // database that is bad in the bundle too makes the load fail.
  const AssetData data = Assets::Read("gamedatabase", "db");
  if (!data) throw FormatError("The bundle 'gamedatabase' contains no game database.");
  Files::Write(file, data.Text(), Files::Flush::No);
  return std::make_shared<GameDatabase>(file);
}

}  // namespace

void GameDataManager::LoadAllResourcesData() {
  if (resources.loaded) return;
  LoadResourcesLocalization();
  resources.telemetryFieldNames = ReadBuiltInTable<CSVRowByKey>("GameData/telemetry_events");
  // After `DataReloadRequired` this function runs again, and without clearing the names would be
  // added twice.
  resources.initialDownloadBundles.clear();
  for (const Row row : ReadBuiltInTable("GameData/initial_download_bundles"))
    resources.initialDownloadBundles.push_back(row.Get<std::string>("bundleName"));
  // Set after all reads, so a load that throws is tried again by the next call.
  resources.loaded = true;
  EventManager::Fire(LocaleChanged());
}

const CSVRowByKey& GameDataManager::telemetryFieldNames() { return resources.telemetryFieldNames; }
const std::vector<std::string>& GameDataManager::initialDownloadBundles() { return resources.initialDownloadBundles; }

engine::Routine GameDataManager::LoadAllGameData() {
  // A repeated login may find new content.
  static const Subscription onReset =
      EventManager::Listen<AssetBundlesReset>([](const AssetBundlesReset&) { contentMayDiffer = true; });
  if (dataLoaded && !contentMayDiffer) co_return;
  auto* manager = Services::Find<AssetBundleManager>();
  if (manager) co_await FetchBundles(*manager);
  // The word filters depend on the language.
  const std::string content = ContentOf(manager);
  const std::string& locale = Services::Get<LocalizationService>().GetCurrentLocale();
  // If the last load stored "h1h2en", the hashes "h1h2" with "en" end here, while "de" loads
  // again. Unknown content doesn't count as equal, so it is loaded again.
  if (dataLoaded && !content.empty() && loadedContent == content + locale) {
    contentMayDiffer = false;
    co_return;
  }
  // If a later step throws, the flag stays false and the next call loads again. An older object
  // remains current until `SetCurrent`.
  dataLoaded = false;
  const std::string hash = manager ? manager->GetAssetBundleHash("gamedatabase") : "";
  // Without a hash nothing shows which content the copy has, so it is written again.
  const bool copyIsCurrent = !hash.empty() && hash == Preferences::GetString(databaseKey);
  // Returns a pointer to a mutable object, because the word filters are still to be set. After
  // `SetCurrent` it is shared as const.
  const auto read = [file = Files::DataFolder() / "game.db", copyIsCurrent] {
    const auto data = std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); });
    data->database = OpenDatabase(file, copyIsCurrent);
    return data;
  };
  const std::shared_ptr<GameData> data = co_await engine::InBackground(read);
  // Stored after the database was opened, so a failed load doesn't mark its file as current.
  Preferences::SetString(databaseKey, hash);

  // Must come before the filters: their word lists are themselves localised texts, which come from
  // this database.
  UseTextsOf(data->database);
  auto& texts = Services::Get<LocalizationService>();
  data->badWordFilter = WordFilter(texts.GetLocalizedString("bad_word_filter"));
  data->aggressiveBadWordFilter = WordFilter(texts.GetLocalizedString("aggressive_filter"));
  Definitions::ClearCache();
  GameData::SetCurrent(data);
  dataLoaded = true;
  contentMayDiffer = false;
  loadedContent = content.empty() ? "" : content + texts.GetCurrentLocale();
  EventManager::Fire(LocaleChanged());  // all texts may have changed
  // Looked up again, because the pointer from above dates from before the waits.
  if (auto* bundles = Services::Find<AssetBundleManager>()) bundles->UnloadUnusedAssets();
}

bool GameDataManager::IsDataLoaded() { return dataLoaded; }
// Clears just the flags; the loaded data stays readable until it is replaced. With `dataLoaded`
// false, the next `LoadAllGameData` passes both early exits, even if the content is the same.
void GameDataManager::DataReloadRequired() { resources.loaded = dataLoaded = false; }

}  // namespace corvane

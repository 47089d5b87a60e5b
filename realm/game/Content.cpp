#include "realm/game/Content.h"

#include "assets/BundleCatalogue.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/Sqlite.h"

namespace corvane::realm {
namespace {

std::vector<DB_quest_Entry> ReadQuests(const AssetData& database) {
  const engine::TemporaryFolder folder;
  const std::filesystem::path file = folder / "game.db";
  engine::Files::Write(file, database.Text(), engine::Files::Flush::No);
  const GameDatabase quests(file);
  const SqliteDatabase keys(file.string());
  std::vector<DB_quest_Entry> all;
  for (SqliteStatement key = keys.Prepare("SELECT questKey FROM quest ORDER BY rowNumber"); key.Next();)
    if (auto quest = quests.FindQuest(key.Text(0))) all.push_back(std::move(*quest));
  return all;
}

/// Returns null if there is no valid catalogue.
std::shared_ptr<BundleCatalogue> CatalogueOf(const std::filesystem::path& folder) {
  try {
    return BundleCatalogue::OfFolder(folder);
  } catch (const FormatError& error) {
    Logger::Exception(error, "Cannot read the realm's tables from " + folder.string());
    return nullptr;
  }
}

}  // namespace

Content::Content(const std::filesystem::path& folder) {
  for (const auto& place : {folder, engine::Files::BuiltInFolder().parent_path() / "bundles"})
    if (auto catalogue = CatalogueOf(place)) catalogues_.push_back(std::move(catalogue));
  data_ = std::make_unique<const GameData>([this](std::string_view name) { return Read("gamedata", name); });
  quests_ = ReadQuests(Read("gamedatabase", "db"));
}

Content::~Content() = default;

std::string Content::Mission(std::string_view name) const {
  if (name == missionOfRealm) name = "mission_war_3";
  return std::string(Read("gamedata_xmldata", name).Text());
}

AssetData Content::Read(std::string_view bundle, std::string_view asset) const {
  for (const auto& catalogue : catalogues_)
    if (AssetData data = catalogue->Read(bundle, asset)) return data;
  return {};
}

}  // namespace corvane::realm

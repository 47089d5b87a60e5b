#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"
#include "gamedata/GameDatabase.h"

namespace corvane {
class BundleCatalogue;
class GameData;
}  // namespace corvane

namespace corvane::realm {

/// Tables, quests and missions of the bundles that a realm serves. The realm must not use `GameData::Current()`, which
/// belongs to the client and, in tests, to another thread.
class Content {
 public:
  /// Missing bundles are read from the content next to the program.
  explicit Content(const std::filesystem::path& folder);
  ~Content();

  const GameData& Data() const { return *data_; }
  /// Returns all quests in their order.
  const std::vector<DB_quest_Entry>& Quests() const { return quests_; }
  /// Returns the text of a mission file, or an empty text if the mission does not exist.
  std::string Mission(std::string_view name) const;
  /// A mission that is not in the clients' bundles, so that they must request it from the realm.
  static constexpr std::string_view missionOfRealm = "mission_war_watch";

 private:
  AssetData Read(std::string_view bundle, std::string_view asset) const;

  std::vector<std::shared_ptr<BundleCatalogue>> catalogues_;
  std::unique_ptr<const GameData> data_;
  std::vector<DB_quest_Entry> quests_;
};

}  // namespace corvane::realm

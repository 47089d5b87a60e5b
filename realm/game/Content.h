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
}

namespace corvane::realm {

/// The tables, quests and missions of the bundles that a realm serves. Never ask `GameData::Current()` here: that is
/// the client's, which in tests lives on another thread.
class Content {
 public:
  /// What the folder lacks is taken from beside the program.
  explicit Content(const std::filesystem::path& folder);
  ~Content();

  const GameData& Data() const { return *data_; }
  /// All there are, in their order.
  const std::vector<DB_quest_Entry>& Quests() const { return quests_; }
  /// The text of a mission's file. Empty if there is no such mission.
  std::string Mission(std::string_view name) const;
  /// A mission that clients don't have in their bundles, so that they must ask the realm for it.
  static constexpr std::string_view missionOfRealm = "mission_war_watch";

 private:
  AssetData Read(std::string_view bundle, std::string_view asset) const;

  std::vector<std::shared_ptr<BundleCatalogue>> catalogues_;
  std::unique_ptr<const GameData> data_;
  std::vector<DB_quest_Entry> quests_;
};

}  // namespace corvane::realm

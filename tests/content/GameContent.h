#pragma once

#include <memory>

#include "assets/BundleCatalogue.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "gamedata/GameData.h"
#include "gamedata/Sqlite.h"

namespace corvane {

/// The content that this build has packed.
class GameContent {
 public:
  static BundleCatalogue& Catalogue() {
    static const auto catalogue = BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles");
    return *catalogue;
  }
  static BundlePtr Open(std::string_view bundle) { return Catalogue().Open(bundle); }
  static const GameData& Data() {
    static const GameData data([bundle = Open("gamedata")](std::string_view name) { return bundle->Read(name); });
    return data;
  }
  /// Texts and quests.
  static const SqliteDatabase& Database() {
    static const engine::TemporaryFolder folder;
    static const SqliteDatabase database = [] {
      const auto file = folder / "game.db";
      engine::Files::Write(file, Open("gamedatabase")->Read("db").Text());
      return SqliteDatabase(file.string());
    }();
    return database;
  }
};

}  // namespace corvane

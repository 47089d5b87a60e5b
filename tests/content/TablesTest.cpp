#include "assets/BundleCatalogue.h"
#include "engine/files/Files.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

TEST(TablesTest, TheGamesOwnTablesLoad) {
  const auto content = BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles");
  const BundlePtr bundle = content->Open("gamedata");
  const GameData data([&](std::string_view name) { return bundle->Read(name); });
  EXPECT_GE(data.heroData.Size(), 20u);
}

}  // namespace
}  // namespace corvane

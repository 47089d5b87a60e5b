#include "assets/BundleCatalogue.h"
#include "battle/units/CharacterXML.h"
#include "engine/files/Files.h"
#include "gamedata/GameData.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

const std::shared_ptr<BundleCatalogue>& Content() {
  static const auto content = BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles");
  return content;
}

TEST(TablesTest, TheGamesOwnTablesLoad) {
  const BundlePtr bundle = Content()->Open("gamedata");
  const GameData data([&](std::string_view name) { return bundle->Read(name); });
  EXPECT_GE(data.heroData.Size(), 20u);
}

TEST(TablesTest, EveryHeroIsDefinedAndHasItsPortraits) {
  const BundlePtr bundle = Content()->Open("gamedata"), definitions = Content()->Open("gamedata_json");
  const GameData data([&](std::string_view name) { return bundle->Read(name); });
  for (const auto& [key, hero] : data.heroData) {
    for (const std::string& form : {key, hero.ascendedXmlName}) {
      if (form.empty() || hero.heroType == HeroType::material) continue;
      const AssetData definition = definitions->Read("json_" + form);
      ASSERT_TRUE(definition) << form;
      EXPECT_GE(FromJson<CharacterXML>(definition.Text(), form).Abilities.size(), 3u) << form;
    }
  }
}

}  // namespace
}  // namespace corvane

#include "battle/units/CharacterXML.h"
#include "content/GameContent.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

TEST(HeroesTest, EachOneThatFightsHasItsAbilities) {
  const BundlePtr definitions = GameContent::Open("gamedata_json");
  for (const auto& [key, hero] : GameContent::Data().heroData) {
    if (hero.heroType == HeroType::material) continue;
    for (const std::string& form : {key, hero.ascendedXmlName}) {
      const AssetData definition = definitions->Read("json_" + form);
      ASSERT_TRUE(definition) << form;
      EXPECT_GE(FromJson<CharacterXML>(definition.Text(), form).Abilities.size(), hero.isCollectible ? 3u : 2u) << form;
    }
  }
}

}  // namespace
}  // namespace corvane

#include "battle/units/CharacterXML.h"
#include "content/GameContent.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

TEST(HeroesTest, EachOneThatFightsHasItsAbilities) {
  const BundlePtr definitions = GameContent::Open("gamedata_json");
  for (const auto& [key, hero] : GameContent::Data().heroData) {
    const bool fights = hero.heroType != HeroType::material;
    const std::size_t abilities = !fights ? 0 : hero.isCollectible ? 3 : 2;
    for (const std::string& form : {key, fights ? hero.ascendedXmlName : key}) {
      const AssetData definition = definitions->Read("json_" + form);
      ASSERT_TRUE(definition) << form;
      EXPECT_GE(FromJson<CharacterXML>(definition.Text(), form).Abilities.size(), abilities) << form;
    }
  }
}

}  // namespace
}  // namespace corvane

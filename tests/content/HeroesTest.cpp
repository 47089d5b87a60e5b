#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "battle/units/HeroTables.h"
#include "content/GameContent.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

TEST(HeroesTest, EveryFighterHasItsAbilities) {
  const BundlePtr definitions = GameContent::Open("gamedata_json");
  for (const auto& [key, hero] : GameContent::Data().heroData) {
    const bool fights = hero.heroType != HeroType::material;
    const std::size_t abilities = !fights ? 0 : hero.isCollectible ? 4 : 2;  // one of them needs an artifact
    for (const std::string& form : {key, fights ? hero.ascendedXmlName : key}) {
      const AssetData definition = definitions->Read("json_" + form);
      ASSERT_TRUE(definition) << form;
      EXPECT_GE(FromJson<CharacterXML>(definition.Text(), form).Abilities.size(), abilities) << form;
    }
  }
}

TEST(HeroesTest, ExperienceEndsAtTheHighestLevel) {
  const HeroTables tables(GameContent::Data());
  for (std::int32_t stars = 1; stars <= tables.GetMaxStars(); ++stars)
    EXPECT_EQ(tables.LevelForXP(1'000'000'000, stars), tables.AtStars(stars).maxLevel) << stars;
}

TEST(HeroesTest, EveryHeroHasItsNames) {
  GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()});
  SqliteStatement text = GameContent::Database().Prepare("SELECT text FROM localization_default WHERE id = ?");
  for (const auto& [key, kind] : GameContent::Data().heroData) {
    const auto hero = Character::FromHeroKey(key);
    for (const std::string& name : {hero->GetName(), hero->GetName(hero->IsAscendable()), kind.classNameKey})
      EXPECT_TRUE(text.Ask(name).Next()) << key << " lacks the text " << name;
  }
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(CommanderSkillsJourney, ASkillIsBoughtAndTheNextLevelIsTooExpensive) {
  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(),
       .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "currencies": {"corvane_raid_skill": 10}})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("commanderSkillsButton"));
  game.driver.RunFor(1);
  const auto level = [&] { return game.Front().Find("skill1")->Find("levelText")->Get<engine::Text>()->GetText(); };
  EXPECT_EQ(level(), "0/20");
  ASSERT_TRUE(game.Tap("skill2/image"));
  EXPECT_TRUE(game.Reads("skillDescriptionLabel").ends_with("First learn \"Power\" up to level 5."))
      << game.Reads("skillDescriptionLabel");
  EXPECT_FALSE(game.Front().Find("upgradeBtn")->Get<engine::Button>()->Interactable());
  ASSERT_TRUE(game.Tap("skill1/image"));
  ASSERT_TRUE(game.Tap("upgradeBtn"));
  EXPECT_TRUE(game.Until([&] { return level() == "1/20"; })) << log.Text();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("corvane_raid_skill"), 2);

  const engine::SceneObject& badge = *game.Front().Find("skill1")->Find("badgeImg");
  EXPECT_FALSE(badge.ActiveSelf());
  const auto earn = [&](std::int64_t feathers) {
    realm.WithPlayers([=](realm::Players& players) {
      players.Find(LocalPlayer().KesplayerGukey())->Earn("corvane_raid_skill", feathers);
    });
  };
  earn(100);
  EXPECT_TRUE(game.Until([&] { return badge.ActiveSelf(); }));
  earn(-100);
  EXPECT_TRUE(game.Until([&] { return !badge.ActiveSelf(); }));

  ASSERT_TRUE(game.Tap("upgradeBtn"));
  EXPECT_TRUE(game.SeesDialog());

  // The new skill counts in battle.
  const auto hero = LocalPlayer().getAllHeroes().front();
  std::vector<StatType> better;
  for (const StatType stat : {StatType::Power, StatType::HP, StatType::Armor, StatType::Crit, StatType::Speed})
    for (const StatPart& part : hero->ExplainStat(stat))
      if (part.source == StatPart::Source::CommanderSkill && (part.value > 0 || part.mult > 0)) better.push_back(stat);
  EXPECT_EQ(better.size(), 1U);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("corvane_raid_skill"), 2);
}

}  // namespace
}  // namespace corvane

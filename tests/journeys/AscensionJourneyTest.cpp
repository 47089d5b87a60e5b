#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "features/fusion/CurrencyFusionScreenController2.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "realm/game/NewItems.h"
#include "support/LogLines.h"
#include "support/Weekday.h"

namespace corvane {
namespace {

class AscensionJourney : public testing::Test {
 protected:
  void Open(const char* screen) {
    ScreenDirector::Director().PushScreenWithKey(screen);
    game.driver.RunFor(1);
  }
  void Tap(const char* part, engine::SceneObject* within = nullptr) {
    engine::SceneObject* found = (within ? *within : game.Front()).Find(part);
    ASSERT_TRUE(found && engine::Touch::ClickOn(*found)) << part << '\n' << log.Text();
    game.driver.RunFor(1.5);
  }
  /// The cell of the first stat that can ascend.
  engine::SceneObject& Power() {
    return game.Front().Find("scrollView")->Get<ScrollViewContentController>()->GetCells().front()->Object();
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "accountXp": 42000, "guild": {"name": "Lamplighters"},
    "perks": {"MaxAscensionLevel": 2, "MaxEnergy": 60, "EnergyPerMin": 1},
    "currencies": {"energy": 30, "essence_fire_small": 30, "essence_fire_medium": 20, "soft_currency": 90000},
    "heroes": [{"key": "knight_fire"}]})"}};
  Game game{realm.LaunchRoot()};
};

TEST_F(AscensionJourney, AHeroAscendsAndItsStatsRiseAsFarAsTheGuildAllows) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  const auto hero = LocalPlayer().getAllHeroes().front();
  Open("Barracks");
  Tap("ascendTab");
  EXPECT_FALSE(game.Front().Find("awakenButton")->Get<engine::Button>()->Interactable()) << "one essence is missing";

  Open("CurrencyFusion2");
  game.Front().Get<CurrencyFusionScreenController2>()->SetCurrencyID("essence_fire_medium");
  Tap("FusionElement/actions/ActionButton");
  game.Front().Find("amountSlider")->Get<engine::Slider>()->SetValue(1);
  Tap("ConfirmButton");
  game.driver.RunFor(1);
  ScreenDirector::Director().PopScreen();
  game.driver.RunFor(1);

  Tap("awakenButton");
  EXPECT_TRUE(hero->IsAscended);
  ASSERT_TRUE(ScreenDirector::Director().IsScreenActive("HeroAscend"));
  const float power = hero->getStatValue(StatType::Power);
  EXPECT_FALSE(Power().Find("ascendButton")->ActiveInTree());
  Tap("statNameText", &Power());
  Tap("ascendButton", &Power());
  EXPECT_EQ(hero->getAscensionLevelForStat(StatType::Power), 1);
  EXPECT_GT(hero->getStatValue(StatType::Power), power);
  const std::string shown = game.Reads("powerText");
  Tap("ascendButton", &Power());  // its panel is still open
  EXPECT_EQ(hero->getAscensionLevelForStat(StatType::Power), 2);
  EXPECT_NE(game.Reads("powerText"), shown);
  EXPECT_FALSE(Power().Find("ascendButton")->ActiveInTree()) << "the guild's level limits ascension";
  Tap("undeadAscendButton", &Power());
  ASSERT_TRUE(ScreenDirector::Director().CurrentDialog()) << "the player is told why";
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(1);

  ScreenDirector::Director().PopScreen();
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Front().Find("statAscensionPanel")->ActiveInTree()) << "the tab now offers to ascend stats";
  EXPECT_TRUE(SeeInBattle(game, hero->uniqueID, [&](const Character& unit) {
    EXPECT_TRUE(unit.IsAscended);
    EXPECT_EQ(unit.getAscensionLevelForStat(StatType::Power), 2);
  })) << log.Text();
}

TEST_F(AscensionJourney, PricesRiseWhenTheSaleEnds) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    QxItem_HeroItem ascended = realm::NewHero(player.Data(), "knight_light");
    ascended.isAscended = true;
    player.Add(std::move(ascended));
    player.Earn("essence_fire_small", 7 - 30);  // enough during the sale only
    player.Earn("essence_fire_large", 1);
  });
  game.driver.RunFor(1);
  Open("Barracks");
  engine::SceneObject& barracks = game.Front();
  const engine::SceneObject& badge = *barracks.Find("ascendAvailableBadge");
  Tap("ascendTab");
  for (const auto& [hero, panel] :
       {std::pair{"knight_fire", "ascensionPanel"}, {"knight_light", "statAscensionPanel"}}) {
    SkipTo(DayOfWeek::Sunday);
    game.driver.RunFor(3);
    barracks.GetInChildren<CharacterChooserScrollViewController>()->SelectCharacter(
        *std::ranges::find(LocalPlayer().getAllHeroes(), hero, &Character::BaseXMLName), true);
    game.driver.RunFor(1);
    const auto price = [&, panel = panel] {
      return barracks.Find(panel)->Find("cost")->Get<engine::Text>()->GetText();
    };
    const std::string before = price();
    EXPECT_EQ(badge.ActiveSelf(), hero == std::string_view("knight_fire"));
    Clock::Skip(TimeSpan::FromHours(12));
    EXPECT_TRUE(game.Until([&] { return price() != before; })) << panel << ": " << before;
    EXPECT_FALSE(badge.ActiveSelf()) << hero;
  }
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/Toggle.h"
#include "features/heroes/BarracksManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

std::string Cell(int index) { return "CharacterChooserScrollViewContentCell-" + std::to_string(index); }

engine::Toggle& Lock(Game& game) { return *game.Front().Find("lockedToggle")->Get<engine::Toggle>(); }

int LockedHeroes() {
  return static_cast<int>(
      std::ranges::count_if(LocalPlayer().getAllHeroes(), [](const auto& hero) { return hero->IsLocked; }));
}

TEST(BarracksJourney, AHeroIsLockedAndStillIsAfterANewLogin) {
  const LogLines log;
  const engine::TemporaryFolder data;
  realm::Realm realm{{.content = Game::Content()}};
  std::string name;
  {
    Game game(realm.LaunchRoot(), data.Path());
    ASSERT_TRUE(game.SeesHeroes()) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap(Cell(1).c_str()));
    ASSERT_TRUE(game.Tap(Cell(2).c_str()));  // the last one tapped is shown
    game.driver.RunFor(1);
    name = game.Reads("characterNameText");

    realm.Disturb(realm::Fault::Parse("refuse:QxHero_LockHeroRequest"));
    ASSERT_TRUE(game.Tap("lockedToggle"));
    game.driver.RunFor(1);
    EXPECT_FALSE(Lock(game).IsOn()) << "a refused lock is seen to have failed";
    ASSERT_TRUE(game.Tap("lockedToggle"));
    game.driver.RunFor(1);
    EXPECT_TRUE(Lock(game).IsOn());
    EXPECT_EQ(LockedHeroes(), 1);
  }
  Game game(realm.LaunchRoot(), data.Path());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(LockedHeroes(), 1);
  EXPECT_FALSE(Lock(game).IsOn());
  ASSERT_TRUE(game.Tap(Cell(2).c_str()));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("characterNameText"), name);
  EXPECT_TRUE(Lock(game).IsOn());
}

TEST(BarracksJourney, SomebodyElsesBarracksAreLookedAtAboveAnOpenScreenOfHeroes) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  const QxGukey neighbour =
      realm.WithPlayers([](realm::Players& players) { return players.Inhabitants().front()->id; });
  for (const char* below : {"Barracks", "Fusion"}) {
    SCOPED_TRACE(below);
    if (!ScreenDirector::Director().IsScreenActive(below)) {
      ASSERT_TRUE(game.Tap("powerUpButton"));
    }
    game.driver.RunFor(1);
    const auto& chooser = *game.Front().GetInChildren<CharacterChooserScrollViewController>();
    const std::size_t count = chooser.GetDisplayedCharacters().size();
    EXPECT_GT(count, 5u);
    const ScreenController* own = ScreenDirector::Director().CurrentScreen();

    Services::Get<BarracksManager>().ShowBarracks(neighbour);
    ASSERT_TRUE(game.Until([&] { return ScreenDirector::Director().CurrentScreen() != own; })) << log.Text();
    game.driver.RunFor(1);
    EXPECT_TRUE(game.Reads("dialogTitleText").ends_with("'s heroes")) << game.Reads("dialogTitleText");
    for (const char* part : {"lockedToggle", "powerUpButton", "goldCurrency", "reserveButton"})
      EXPECT_FALSE(game.Front().Find(part)->ActiveInTree()) << part;
    ASSERT_TRUE(game.Tap("backButton"));
    game.driver.RunFor(1);
    EXPECT_EQ(ScreenDirector::Director().CurrentScreen(), own);
    EXPECT_TRUE(Services::Get<BarracksManager>().ViewingLocalPlayer());
    EXPECT_EQ(chooser.GetDisplayedCharacters().size(), count);
    EXPECT_TRUE(game.Tap(Cell(1).c_str()));
    game.driver.RunFor(0.5);
  }
}

TEST(BarracksJourney, HeroesRestInTheReserveButNeverAll) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  const std::size_t count = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Tap("reserveButton"));
  game.driver.RunFor(1);
  EXPECT_FALSE(game.Tap("deactivateButton")) << "nobody is chosen yet";
  engine::SceneObject& active = *game.Front().Find("activeChooser");
  // Those of a team cannot be chosen.
  for (int i = 0; i < static_cast<int>(count); ++i)
    if (engine::SceneObject* cell = active.Find(Cell(i))) engine::Touch::ClickOn(*cell);
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("deactivateButton"));
  game.driver.RunFor(1);
  if (ScreenDirector::Director().CurrentDialog()) {  // all were chosen
    EXPECT_EQ(LocalPlayer().getAllHeroes().size(), count);
    ASSERT_TRUE(game.Tap("ConfirmButton"));
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*active.Find(Cell(0))));
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("deactivateButton"));
    game.driver.RunFor(1);
  }
  EXPECT_LT(LocalPlayer().getAllHeroes().size(), count) << log.Text();
  EXPECT_EQ(LocalPlayer().getAllHeroes().size() + LocalPlayer().getAllInactiveHeroes().size(), count);
  ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("inactiveChooser")->Find(Cell(0))));
  game.driver.RunFor(0.5);
  const std::size_t left = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Tap("activateButton"));
  game.driver.RunFor(1);
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), left + 1);
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/files/TemporaryFolder.h"
#include "features/crafting/HeroCraftingRecipeCell.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "support/Weekday.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

struct HeroCraftingJourney : testing::Test {
  void Tap(const char* part) {
    ASSERT_TRUE(game->Tap(part)) << part << '\n' << log.Text();
    game->driver.RunFor(1);
  }
  void OpenRecipes() {
    game.reset();
    game.emplace(realm.LaunchRoot(), data.Path());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    ScreenDirector::Director().PushScreenWithKey("HeroCraftingRecipes");
    game->driver.RunFor(2);
    Tap("Shadow");
  }
  std::size_t Recipes() {
    std::size_t shown = 0;
    for (auto* cell : game->Front().Find("scrollView")->Get<ScrollViewContentController>()->GetCells())
      shown += cell->Object().ActiveInTree();
    return shown;
  }
  bool Has(const char* part) { return game->Front().Find(part)->ActiveInTree(); }

  const LogLines log;
  const engine::TemporaryFolder data;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"accountXp": 42000,
    "currencies": {"soft_currency": 600000}, "heroes": [{"key": "bellringer_light"},
      {"key": "mossback_shadow", "stars": 5, "level": 50}, {"key": "kitewing_shadow", "stars": 6, "level": 1},
      {"key": "kitewing_shadow", "stars": 6, "level": 1},
      {"key": "inkwitch_dark", "stars": 5, "level": 50, "ascended": true},
      {"key": "knight_fire", "stars": 5, "level": 50, "ascended": true}, {"key": "knight_fire", "stars": 5, "level": 50}]})"}};
  std::optional<Game> game;
};

TEST_F(HeroCraftingJourney, FourHeroesBecomeOneAndItsRecipeIsUsedUp) {
  OpenRecipes();
  ASSERT_EQ(Recipes(), 1u);
  // One of the heroes rests in the reserve.
  QxHero_ActivateRequest rest;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->BaseXMLName == "inkwitch_dark") rest.heroIds.push_back(hero->uniqueID);
  CommsManager::Instance().Request(std::move(rest), {}, [](ResponseResult, auto*) {});
  game->driver.RunFor(1);
  std::shared_ptr<const Character> told;
  const auto news = EventManager::Listen<HeroNews>([&](const HeroNews& its) { told = its.hero; });

  Tap("craftHeroButton");
  Tap("evolvePanelUndeadEvolveButton");
  EXPECT_EQ(game->Reads("DialogMessage"), "Fill all places first.");
  Tap("ConfirmButton");
  auto* chooser = game->Front().Find("characterChooser")->Get<CharacterChooserScrollViewController>();
  ASSERT_EQ(chooser->GetDisplayedCharacters().size(), 6u);
  for (const auto& hero : chooser->GetDisplayedCharacters()) {
    if (hero->BaseXMLName != "knight_fire" || hero->IsAscended) continue;
    chooser->SelectCharacter(hero, true);
    game->driver.RunFor(1);
    EXPECT_EQ(game->Reads("DialogMessage"), "Must ascend. ");
    Tap("ConfirmButton");
  }
  const auto all = chooser->GetDisplayedCharacters();
  for (const auto& hero : all)
    if (hero->BaseXMLName != "knight_fire" || hero->IsAscended) chooser->SelectCharacter(hero, true);
  game->driver.RunFor(1);
  EXPECT_TRUE(FloatyTextManagerReward::Instance()->Shows()) << "only one of two equal heroes is needed";

  Tap("evolvePanelEvolveButton");
  EXPECT_TRUE(game->Reads("DialogMessage").ends_with("- has more stars")) << game->Reads("DialogMessage");
  const auto lock = [&](bool isLocked) {  // as another device can do during the question
    realm.WithPlayers([&](realm::Players& players) {
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      QxItem_HeroItem& hero = player.Hero(all.front()->uniqueID);
      hero.isLocked = isLocked;
      player.Changed(hero);
    });
    game->driver.RunFor(1);
  };
  lock(true);
  Tap("ConfirmButton");
  EXPECT_TRUE(Has("evolvePanelUndeadEvolveButton")) << "a hero is missing";
  chooser->SelectCharacter(all.front(), true);
  ASSERT_TRUE(game->SeesDialog("BasicDialog"));
  EXPECT_EQ(game->Reads("DialogMessage"), all.front()->LocalizedName() + " is locked.");
  Tap("CancelButton");
  lock(false);
  chooser->SelectCharacter(all.front(), true);

  ScreenDirector::Director().PushScreenWithKey("Fusion");  // a screen that may change or remove heroes
  game->driver.RunFor(1);
  ScreenDirector::Director().PopScreen();
  game->driver.RunFor(1);
  realm.Disturb({.request = &QxInventory_CraftHeroRequest::Class, .reason = "Not today"});
  Tap("evolvePanelEvolveButton");
  Tap("ConfirmButton");
  EXPECT_EQ(game->Reads("DialogMessage"), "Not today");
  Tap("ConfirmButton");
  EXPECT_FALSE(Has("fusion_loop"));
  Tap("evolvePanelEvolveButton");  // the selected heroes are kept
  Tap("ConfirmButton");
  ASSERT_TRUE(game->Until([&] { return Has("heroInfoRoot"); })) << log.Text();
  ASSERT_TRUE(told);
  EXPECT_EQ(told->BaseXMLName, "mothseer_shadow");
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), 4u);
  EXPECT_TRUE(LocalPlayer().getAllInactiveHeroes().empty());
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 100000);

  Tap("collectButton");
  EXPECT_EQ(Recipes(), 0u);
  OpenRecipes();
  EXPECT_EQ(Recipes(), 0u) << "it must not return at the next login";
}

TEST_F(HeroCraftingJourney, AHeroCanBeChosenAsSoonAsFriendsReturnIt) {
  OpenRecipes();
  const auto lend = [&](const auto& hero) {
    LocalPlayer().Get<FriendsManager>().RequestSetRepresentative(*hero);
    game->driver.RunFor(1);
  };
  Tap("craftHeroButton");
  auto* chooser = game->Front().Find("characterChooser")->Get<CharacterChooserScrollViewController>();
  const auto heroes = chooser->GetDisplayedCharacters();
  lend(heroes[0]);
  chooser->SelectCharacter(heroes[0], true);
  ASSERT_TRUE(game->SeesDialog("BasicDialog"));
  EXPECT_TRUE(game->Reads("DialogMessage").ends_with("is helping your friends.")) << game->Reads("DialogMessage");
  Tap("ConfirmButton");  // leads to the friends
  lend(heroes[1]);
  ScreenDirector::Director().PopScreen();
  game->driver.RunFor(1);
  chooser->SelectCharacter(heroes[0], true);
  EXPECT_EQ(chooser->SelectedCharacterIDs().size(), 1u);
  lend(heroes[0]);
  EXPECT_TRUE(chooser->SelectedCharacterIDs().empty());
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "nobody has tapped on the hero";
}

TEST_F(HeroCraftingJourney, LimitedRecipesEndWithTheDay) {
  for (const bool isOffline : {false, true}) {
    SCOPED_TRACE(isOffline ? "the connection is lost at midnight" : "");
    SkipTo(DayOfWeek::Saturday);
    OpenRecipes();
    Tap("Limited");
    ASSERT_EQ(Recipes(), 1u);
    if (isOffline) realm.HangUp();
    Clock::Skip(TimeSpan::FromHours(12));
    EXPECT_TRUE(game->Until([&] { return !Has("Limited"); })) << log.Text();
    EXPECT_FALSE(Has("limitedTimeRemaining"));
    EXPECT_EQ(Recipes(), 1u) << "the first tab is shown instead";
  }
}

}  // namespace
}  // namespace corvane

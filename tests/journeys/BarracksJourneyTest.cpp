/*
 * Plays the game against a realm within the test and checks what players see of their heroes:
 * locks, visits to others, the reserve, equipment, ratings and the count of new heroes. Each test
 * makes the realm before the game that launches from it, so the realm outlives the game. A fault
 * is set with Disturb before the step that sends the request it names, and WithPlayers changes an
 * account behind the client's back. Time passes only through RunFor and Until, which is why they
 * stand between a tap and the check of its result.
 */
#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "features/heroes/BarracksManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Game.h"
#include "journeys/News.h"
#include "realm/Realm.h"
#include "realm/game/NewItems.h"
#include "support/LogLines.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

// The number is a place in the list, counted from 0, and not a hero: after heroes come or go, the
// same name can mean another hero. On the reserve screen two lists use the same names, so there a
// cell is looked up within its list.
std::string Cell(int index) { return "CharacterChooserScrollViewContentCell-" + std::to_string(index); }

// The toggle is looked up at each call, because the front screen changes and a second game has
// objects of its own. The screen in front must have a lockedToggle, as the result is used without
// a check.
engine::Toggle& Lock(Game& game) { return *game.Front().Find("lockedToggle")->Get<engine::Toggle>(); }

// Counts in the client's account, so it shows whether a lock reached the data and not just the
// toggle. Heroes in reserve are in another list and are not counted.
int LockedHeroes() {
  return static_cast<int>(
      std::ranges::count_if(LocalPlayer().getAllHeroes(), [](const auto& hero) { return hero->IsLocked; }));
}

TEST(BarracksJourney, ALockedHeroStaysLockedAfterANewLogin) {
  const LogLines log;
  // The folder and the realm live outside the block below, so the second game starts on the same
  // device and with the same account as the first.
  const engine::TemporaryFolder data;
  realm::Realm realm{{.content = Game::Content()}};
  std::string name;
  {
    // The block ends this game before the next one starts, so what the second shows must come from
    // the realm or the device and not from memory.
    Game game(realm.LaunchRoot(), data.Path());
    ASSERT_TRUE(game.SeesHeroes()) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap(Cell(1).c_str()));
    ASSERT_TRUE(game.Tap(Cell(2).c_str()));  // the last one tapped is shown
    game.driver.RunFor(1);
    // This is the hero of Cell(2), whose name is compared after the new login.
    name = game.Reads("characterNameText");

    // The refusal meets one request: the first tap on the toggle fails and the same tap repeated
    // below succeeds.
    realm.Disturb(realm::Fault::Parse("refuse:QxHero_LockHeroRequest"));
    ASSERT_TRUE(game.Tap("lockedToggle"));
    game.driver.RunFor(1);
    EXPECT_FALSE(Lock(game).IsOn()) << "the toggle must go back after a refusal";
    ASSERT_TRUE(game.Tap("lockedToggle"));
    game.driver.RunFor(1);
    EXPECT_TRUE(Lock(game).IsOn());
    EXPECT_EQ(LockedHeroes(), 1);
  }
  Game game(realm.LaunchRoot(), data.Path());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(LockedHeroes(), 1);
  // The hero shown first is not the locked one. The toggle must follow the hero on the screen,
  // although the account already holds one lock.
  EXPECT_FALSE(Lock(game).IsOn());
  ASSERT_TRUE(game.Tap(Cell(2).c_str()));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("characterNameText"), name);
  EXPECT_TRUE(Lock(game).IsOn());
}

TEST(BarracksJourney, VisitingAnotherPlayersHeroesKeepsTheOpenScreen) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  // The key is copied out, so nothing of the realm's players is used outside WithPlayers.
  const QxGukey neighbour =
      realm.WithPlayers([](realm::Players& players) { return players.Inhabitants().front()->id; });
  // A visit can start from either screen and must lead back to it. The first round finds the
  // barracks already open; the second goes on to the fusion screen by powerUpButton.
  for (const char* below : {"Barracks", "Fusion"}) {
    SCOPED_TRACE(below);
    if (!ScreenDirector::Director().IsScreenActive(below)) {
      ASSERT_TRUE(game.Tap("powerUpButton"));
    }
    game.driver.RunFor(1);
    // The list belongs to the player's own screen and is used again after the visit, so this also
    // relies on that screen being kept and not built anew.
    const auto& chooser = *game.Front().GetInChildren<CharacterChooserScrollViewController>();
    const std::size_t count = chooser.GetDisplayedCharacters().size();
    EXPECT_GT(count, 5u);
    const ScreenController* own = ScreenDirector::Director().CurrentScreen();

    Services::Get<BarracksManager>().ShowBarracks(neighbour);
    // The visited heroes come from the server, so the test waits for the screen to change and not
    // for a fixed time.
    ASSERT_TRUE(game.Until([&] { return ScreenDirector::Director().CurrentScreen() != own; })) << log.Text();
    game.driver.RunFor(1);
    EXPECT_TRUE(game.Reads("dialogTitleText").ends_with("'s heroes")) << game.Reads("dialogTitleText");
    // These parts exist on the visited screen too, but must be hidden, since they act on the
    // player's own account.
    for (const char* part : {"lockedToggle", "powerUpButton", "goldCurrency", "reserveButton"})
      EXPECT_FALSE(game.Front().Find(part)->ActiveInTree()) << part;
    ASSERT_TRUE(game.Tap("abilitiesTab"));
    ASSERT_TRUE(game.Tap("ability3"));
    EXPECT_EQ(game.Reads("unlockHelper"), "An artifact awakens this ability.");
    EXPECT_FALSE(game.Tap("unlockButton"));
    ASSERT_TRUE(game.Tap("backButton"));
    game.driver.RunFor(1);
    EXPECT_EQ(ScreenDirector::Director().CurrentScreen(), own);
    // Going back must also reset whose heroes the manager is showing, not just the screen. The
    // unchanged count and the tap on a cell then show that the player's own list still works.
    EXPECT_TRUE(Services::Get<BarracksManager>().ViewingLocalPlayer());
    EXPECT_EQ(chooser.GetDisplayedCharacters().size(), count);
    EXPECT_TRUE(game.Tap(Cell(1).c_str()));
    game.driver.RunFor(0.5);
  }
}

TEST(BarracksJourney, AFailedVisitIsForgotten) {
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(1);
  // The text after "=" is what the refusal says, and the dialog must show it to the player
  // unchanged.
  realm.Disturb(realm::Fault::Parse("refuse=Not today:QxHero_GetHeroListRequest"));
  Services::Get<BarracksManager>().ShowBarracks(
      realm.WithPlayers([](realm::Players& players) { return players.Inhabitants().front()->id; }));
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "Not today");
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(1);
  // The next way into the barracks must lead to the player's own heroes. A visit still remembered
  // after its failure would show in the title or hide the lock.
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("dialogTitleText"), "Your heroes");
  EXPECT_TRUE(game.Front().Find("lockedToggle")->ActiveInTree());
}

TEST(BarracksJourney, HeroesRestInTheReserveButNeverAll) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(1);
  // Heroes only move between the team and the reserve here, so both lists together must keep this
  // size.
  const std::size_t count = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Tap("reserveButton"));
  game.driver.RunFor(1);
  EXPECT_FALSE(game.Tap("deactivateButton")) << "no hero is selected yet";
  // Both lists have cells with the same names, so heroes are tapped through their own list and not
  // by a name sought on the whole screen.
  engine::SceneObject& active = *game.Front().Find("activeChooser");
  std::string refusals;
  // Taps a hero and, if a dialog refuses the choice, gathers its text and closes it, so that the
  // next tap reaches the list again. A place without a cell is passed over.
  const auto select = [&](int hero) {
    if (engine::SceneObject* cell = active.Find(Cell(hero))) engine::Touch::ClickOn(*cell);
    game.driver.RunFor(0.6);
    if (!ScreenDirector::Director().CurrentDialog()) return;
    refusals += game.Reads("DialogMessage");
    game.Tap("ConfirmButton");
    game.driver.RunFor(0.6);
  };
  for (int i = 0; i < static_cast<int>(count); ++i) select(i);
  EXPECT_NE(refusals.find(" is needed in your team \"1\"."), std::string::npos) << refusals;
  ASSERT_TRUE(game.Tap("deactivateButton"));
  game.driver.RunFor(1);
  // How many heroes were selected depends on how many the teams need, so both outcomes are
  // allowed. After a refusal, a tap on the first cell takes that hero out of the selection, and
  // the second attempt leaves one hero behind.
  if (ScreenDirector::Director().CurrentDialog()) {  // all heroes were selected, which is refused
    EXPECT_EQ(LocalPlayer().getAllHeroes().size(), count);
    ASSERT_TRUE(game.Tap("ConfirmButton"));
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*active.Find(Cell(0))));
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("deactivateButton"));
    game.driver.RunFor(1);
  }
  EXPECT_LT(LocalPlayer().getAllHeroes().size(), count) << log.Text();
  // A hero must be in exactly one list: one lost or doubled on the way would change the sum.
  EXPECT_EQ(LocalPlayer().getAllHeroes().size() + LocalPlayer().getAllInactiveHeroes().size(), count);
  ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("inactiveChooser")->Find(Cell(0))));
  game.driver.RunFor(0.5);
  const std::size_t left = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Tap("activateButton"));
  game.driver.RunFor(1);
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), left + 1);

  // This refers to the live selection, so the loop sees a hero as soon as one is accepted and
  // stops. One hero has just come back, so there are left + 1 heroes and the last place is `left`:
  // with 3 before, places 0 to 3 are tried.
  const auto& chosen = active.Get<CharacterChooserScrollViewController>()->SelectedCharacterIDs();
  for (int i = 0; i <= static_cast<int>(left) && chosen.empty(); ++i) select(i);
  ASSERT_FALSE(chosen.empty());
  // A selected hero can vanish while the screen is open. The selection must drop it, or the button
  // would send a hero who no longer exists.
  LocalPlayer().removeCharacterByID(chosen.front());  // used up on another device
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Tap("deactivateButton"));
}

TEST(BarracksJourney, HeroesComeBackFromTheReserveWithTheirEquipment) {
  const LogLines log;
  // One hero is active and three rest. Two of those wear equipment, which has to follow them out
  // of the reserve.
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"heroes": [
      {"key": "knight_fire"}, {"key": "knight_light", "reserve": true},
      {"key": "reedbow_nature", "stars": 3, "wears": "power", "reserve": true},
      {"key": "stoker_dark", "stars": 3, "wears": "hp", "reserve": true}]})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  // The first load is refused. An empty list alone would tell the player that nobody rests there,
  // so a dialog must appear.
  realm.Disturb(realm::Fault::Parse("refuse:QxHero_LoadReserveBarracksRequest"));
  const ClientAccountData& account = LocalPlayer();
  ScreenDirector::Director().PushScreenWithKey("ReserveBarracks");
  ASSERT_TRUE(game.SeesDialog()) << "the reserve only looks empty";
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ScreenDirector::Director().PopScreen();
  game.driver.RunFor(1);
  // This time the connection breaks at the request. All three heroes must still arrive without
  // another tap, so the screen has to get its answer after the game has reconnected.
  realm.Disturb(realm::Fault::Parse("hangup:QxHero_LoadReserveBarracksRequest"));
  ScreenDirector::Director().PushScreenWithKey("ReserveBarracks");
  ASSERT_TRUE(game.Until([&] { return account.getAllInactiveHeroes().size() == 3; })) << log.Text();
  game.driver.RunFor(1);
  PresentCharacterSummaryDialogForCharacter(account.getAllInactiveHeroes()[0]);
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Front().Find("lockedToggle")->ActiveInTree());
  EXPECT_FALSE(game.Tap("powerUpButton")) << "heroes in reserve cannot be improved";
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(1);

  for (const char* hero : {"-0", "-1", "-2"})
    ASSERT_TRUE(engine::Touch::ClickOn(
        *game.Front().Find("inactiveChooser")->Find(std::string("CharacterChooserScrollViewContentCell") + hero)));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("activateButton"));
  game.driver.RunFor(1);
  // The one active hero and the three from the reserve make four.
  ASSERT_EQ(account.getAllHeroes().size(), 4u);
  // The hero must be in the active list, as the result of the search is used without a check. The
  // list is searched at each call, so a hero asked for after the new login is the one the account
  // holds then.
  const auto byKey = [&](const char* key) {
    return *std::ranges::find(account.getAllHeroes(), key, &Character::BaseXMLName);
  };
  const std::size_t pieces = account.getAllEquipment().size();
  realm.WithPlayers([&](realm::Players& players) {
    players.Find(account.KesplayerGukey())->Remove({byKey("stoker_dark")->uniqueID});
  });
  game.driver.RunFor(1);
  // The realm removes the hero but not what it wore. Its six pieces were not yet in the account's
  // list when `pieces` was counted, so they appear as six more.
  EXPECT_EQ(account.getAllEquipment().size(), pieces + 6) << "the pieces of the removed hero are kept";

  realm.HangUp();
  // The loss is awaited first: right after HangUp the session can still count as logged in, and
  // the second wait would then end before the game has reconnected.
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); }));
  ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
  game.driver.RunFor(3);
  const auto archer = byKey("reedbow_nature");
  Character::LoadEquipmentIfNeeded({archer}, {});
  game.driver.RunFor(1);
  // The hero's six pieces must be found again after a login that began with the hero outside the
  // reserve.
  EXPECT_EQ(archer->GetEquipmentCount(), 6);
}

TEST(BarracksJourney, TheReserveStaysScrolledWhenAHeroChanges) {
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = engine::Files::Read("realm/players/experienced.json").value()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  ScreenDirector::Director().PushScreenWithKey("ReserveBarracks");
  game.driver.RunFor(1);
  auto& list = *game.Front().Find("activeChooser")->GetInChildren<engine::ScrollView>();
  list.ScrollTo({0, 200});
  game.driver.RunFor(0.5);
  bool isTold = false;
  // The test waits until the client has announced the change. Checked earlier, the position would
  // be right merely because the list had not been refreshed yet.
  const auto news = EventManager::Listen<CharacterRosterChangeMessage>([&](const auto&) { isTold = true; });
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    // No field of the hero is altered. The news alone makes the client refresh, so nothing but the
    // refresh could move the list.
    player.Changed(player.heroes.front());
  });
  ASSERT_TRUE(game.Until([&] { return isTold; }));
  game.driver.RunFor(0.5);
  EXPECT_EQ(list.Scrolled().y, 200);
}

// A hero's equipment is loaded when the player first looks at the hero, and answers may come in any order.
TEST(BarracksJourney, TheHeroTappedLastIsShownHoweverLongTheServerTakes) {
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = engine::Files::Read("realm/players/experienced.json").value()}};
  Game game(realm.LaunchRoot());
  CloseNews(game);
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  const auto& chooser = *game.Front().GetInChildren<CharacterChooserScrollViewController>();
  // Holds back the equipment of the first hero tapped, so that its answer can arrive after the
  // second hero is already shown.
  realm.Disturb(realm::Fault::Parse("delay=3:QxHero_LoadBarracksEquipmentRequest"));
  ASSERT_TRUE(game.Tap(Cell(4).c_str()));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap(Cell(5).c_str()));
  const std::string last = chooser.GetCharacterDisplayedAtIndex(5)->LocalizedName();
  ASSERT_TRUE(game.Until([&] { return game.Reads("characterNameText") == last; }));
  // Four seconds outlast the delay of three, so the late answer has come by now. The name must
  // still be that of the last hero tapped.
  game.driver.RunFor(4);
  EXPECT_EQ(game.Reads("characterNameText"), last);

  // Locked abilities say what unlocks them, and a button leads there.
  ASSERT_TRUE(game.Tap("abilitiesTab"));
  ASSERT_TRUE(game.Tap("ability5"));
  EXPECT_EQ(game.Reads("unlockHelper"), "A higher rank awakens this ability.");
  EXPECT_FALSE(game.Tap("unlockButton"));
  ASSERT_TRUE(game.Tap("ability3"));
  EXPECT_EQ(game.Reads("unlockHelper"), "An artifact awakens this ability.");
  // Of the locked abilities tried here, this one has a button that leads on: it opens the
  // ascension, which takes the place of the hint.
  ASSERT_TRUE(game.Tap("ability4"));
  ASSERT_TRUE(game.Tap("unlockButton"));
  EXPECT_FALSE(game.Front().Find("unlockHelper")->ActiveInTree()) << "the ascension is shown in its place";

  // Heroes who cannot wear equipment show another tab.
  ASSERT_TRUE(game.Tap("equipmentTab"));
  EXPECT_TRUE(game.Front().Find("equipmentPanel")->ActiveInTree());
  // Finds the first hero who cannot fight. The loop has no other end, so the account in
  // experienced.json must contain such a hero.
  int fodder = 0;
  while (chooser.GetCharacterDisplayedAtIndex(fodder)->IsUsableInCombat()) ++fodder;
  ASSERT_TRUE(game.Tap(Cell(fodder).c_str()));
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Front().Find("equipmentPanel")->ActiveInTree());
  EXPECT_TRUE(game.Front().Find("lockedToggle")->ActiveInTree());

  // A hero's equipment also shows in dialogs.
  Examples::Open("CharacterSummaryDialog");
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("equipmentTab"));
  game.driver.RunFor(0.5);
  EXPECT_TRUE(game.Front().Find("weapon/equipmentImage")->ActiveInTree());
}

TEST(BarracksJourney, APlayerRatesAHeroAndBrowsesAllKinds) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  // The order is the player's path: open the dialog, choose low, change to high, then vote. The
  // later choice must count, which highOn confirms when the dialog is opened again.
  for (const char* part : {"rateButton", "lowRatingButton", "highRatingButton", "rateHeroButton"}) {
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap(part)) << part;
  }
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "voting closes the dialog";
  ASSERT_TRUE(game.Tap("rateButton"));
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Front().Find("highOn")->ActiveSelf());
  EXPECT_TRUE(game.Front().Find("currentRatingContainer")->ActiveInTree()) << "others have voted, too";
  EXPECT_FALSE(game.Front().Find("rateHeroButton")->Get<engine::Button>()->Interactable())
      << "the vote has not changed";
  // Another rating makes the vote differ from the stored one, so the button that was just disabled
  // must now take a tap.
  ASSERT_TRUE(game.Tap("midRatingButton"));
  EXPECT_TRUE(game.Tap("rateHeroButton"));
  game.driver.RunFor(1);

  ASSERT_TRUE(game.Tap("heroCollectionButton"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("HeroCollectionContentCell-0"));
  game.driver.RunFor(1);
  const std::string first = game.Reads("characterNameText");
  EXPECT_EQ(game.Reads("levelText"), "Level 1");
  ASSERT_TRUE(game.Tap("showMaxButton"));
  game.driver.RunFor(0.5);
  EXPECT_EQ(game.Reads("levelText"), "Level 60");
  // The collection was opened at its first hero, so there is nothing further to the left.
  EXPECT_FALSE(game.Tap("leftButton"));
  ASSERT_TRUE(game.Tap("rightButton"));
  game.driver.RunFor(0.5);
  EXPECT_NE(game.Reads("characterNameText"), first);
  // The choice to show the highest level must stay when the player moves on to the next hero.
  EXPECT_EQ(game.Reads("levelText"), "Level 60");
}

TEST(BarracksJourney, TheBarracksButtonCountsNewHeroes) {
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(3);
  // Dialogs that open by themselves are closed first, so that the map is in front when its button
  // is looked up.
  ScreenDirector::Director().PopAllDialogs();
  engine::SceneObject& badge = *game.Front().Find("HudHeroes")->Find("countObjectParent");
  EXPECT_FALSE(badge.ActiveInTree());
  Services::Get<BarracksManager>().LoadBarracks();  // as launch screens do
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    for (const char* hero : {"stoker_fire", "inkwitch_dark", "mossback_shadow"})
      player.Add(realm::NewHero(player.Data(), hero, 0, 1));
    // Takes away the hero added last, so three come and one goes before the client looks: 3 - 1 =
    // 2. Counting arrivals alone would show 3.
    player.Remove({player.heroes.back().uniqueID});
  });
  game.driver.RunFor(1.5);
  EXPECT_TRUE(badge.ActiveInTree());
  EXPECT_EQ(badge.Find("countText")->Get<engine::Text>()->GetText(), "2") << "one of them has gone";
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  // The new heroes arrived while the barracks were closed, so the list must include them when it
  // opens, not just the badge.
  EXPECT_EQ(game.Front().GetInChildren<CharacterChooserScrollViewController>()->GetDisplayedCharacters().size(),
            LocalPlayer().getAllHeroes().size());
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/Scene.h"
#include "engine/ui/InputField.h"
#include "features/friends/FriendsManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/TeamSlots.h"
#include "foundation/Localized.h"
#include "gamedata/Definitions.h"
#include "journeys/Game.h"
#include "protocol/friends.h"
#include "protocol/pvp.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

/// Prepares battles of the story on the launch screen.
class LaunchJourney : public testing::Test {
 protected:
  ~LaunchJourney() override { Leave(); }

  void Begin(std::string newPlayer = {}) {
    realm.emplace(realm::Realm::Options{.content = Game::Content(), .newPlayer = std::move(newPlayer)});
    Return();
  }
  void Return() {
    Leave();
    game.emplace(realm->LaunchRoot(), device.Path());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    BattleHost::SetCurrent(screen);
  }
  void Leave() {
    if (game) BattleHost::SetCurrent(nullptr);
    game.reset();
  }

  void OpenNode() {
    game->TapOnMap("story_1");  // does nothing if the island is still open
    game->driver.RunFor(1);
    Tap(game->Front().Find("battleButton")->ActiveSelf() ? "battleButton" : "againButton");
    ASSERT_TRUE(ScreenDirector::Director().IsScreenActive("MissionLaunch")) << log.Text();
  }
  void Tap(const char* part) {
    ASSERT_TRUE(game->Tap(part)) << part << '\n' << log.Text();
    game->driver.RunFor(0.6);
  }
  /// Taps a cell in a list of heroes or teams.
  void TapIn(const char* list, const char* cell) {
    engine::SceneObject* found = game->Front().Find(list)->Find(cell);
    ASSERT_TRUE(found && engine::Touch::ClickOn(*found)) << cell << '\n' << log.Text();
    game->driver.RunFor(0.6);
  }
  std::string Hero(int place) { return "CharacterChooserScrollViewContentCell-" + std::to_string(place); }
  void ChooseHeroes(int count) {
    for (int i = 0; i < count; ++i) TapIn("characterChooser", Hero(i).c_str());
  }
  std::vector<QxGukey> Team() {
    std::vector<QxGukey> ids;
    for (const auto& hero : game->Front().Find("teamSlots")->Get<TeamSlots>()->Heroes()) ids.push_back(hero->uniqueID);
    return ids;
  }
  static void EndFriendshipWithOwnerOf(const QxGukey& hero) {
    QxFriends_DeleteFriendshipRequest part;  // the friend can send it, too
    part.friendAccountGukey = QxGukey(LocalPlayer().Get<FriendsManager>().GetFriendSummaryForHeroID(hero)->playerID);
    CommsManager::Instance().Request(part, {.shield = TapShieldType::None}, [](ResponseResult, auto*) {});
  }
  /// The message of the dialog in front.
  std::string Says() { return game->SeesDialog() ? game->Reads("DialogMessage") : "nothing"; }
  bool Fights() {
    return game->Until([] { return Services::Get<MissionManager>().currentVisibleInstance() != nullptr; });
  }
  void EndBattle() {
    Services::Get<MissionManager>().Stop();
    MissionLoadingScreen::Cancel();
    game->driver.RunFor(1);
  }
  static std::int64_t Has(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }

  const LogLines log;
  const engine::TemporaryFolder device;
  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
  std::optional<realm::Realm> realm;
  std::optional<Game> game;
};

constexpr const char* sixHeroes =
    R"("heroes": [{"key": "pistoleer_fire"}, {"key": "mossback_nature"}, {"key": "lampwright_water"},
                  {"key": "reedbow_nature"}, {"key": "knight_fire"}, {"key": "stoker_fire"}])";
const std::string whoCanBorrowHeroes =
    R"({"currencies": {"energy": 60},
        "storyRegions": [{"key": "story_1", "highestNode": 8, "completedDifficulties": ["story_diff01"]}], )" +
    std::string(sixHeroes) + '}';

TEST_F(LaunchJourney, TheTeamAndItsAttackOrderAreOfferedAgain) {
  Begin(std::string("{\"currencies\": {\"energy\": 60}, ") + sixHeroes + "}");
  OpenNode();
  Tap("confirmButton");
  EXPECT_EQ(Says(), "Choose at least one hero.");
  Tap("ConfirmButton");
  ChooseHeroes(5);
  Tap("slot2");
  EXPECT_EQ(Team().size(), 4u);
  Tap("confirmButton");
  EXPECT_EQ(Says(), "Your team still has room. Tap a hero to add one. Go anyway?");
  Tap("CancelButton");
  TapIn("characterChooser", Hero(5).c_str());
  const std::vector<QxGukey> team = Team();
  EXPECT_EQ(team.size(), 5u);

  Tap("changeAttackOrderButton");
  Tap("enemy2");
  Tap("enemy1");
  Tap("ConfirmButton");
  const std::int64_t energy = Has("energy");
  ASSERT_TRUE(game->Tap("confirmButton"));
  game->Tap("confirmButton");  // an impatient player taps twice
  ASSERT_TRUE(Fights()) << log.Text();
  const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
  EXPECT_EQ(battle->lastStageAttackOrder.front(), (std::vector{1, 0}));
  EXPECT_EQ(Has("energy"), energy - 4);

  EndBattle();
  OpenNode();
  EXPECT_EQ(Team(), team);
  Tap("changeAttackOrderButton");
  EXPECT_EQ(game->Front().Find("enemy1")->Find("attackOrderText")->Get<engine::Text>()->GetText(), "2");
}

TEST_F(LaunchJourney, MissingEnergyCanBeBought) {
  Begin(std::string("{\"currencies\": {\"energy\": 1, \"hard_currency\": 31}, ") + sixHeroes + "}");
  OpenNode();
  ChooseHeroes(5);
  Tap("confirmButton");
  EXPECT_EQ(Says(), "Fill up for 30 Starglass?");  // 29.5, rounded to the even neighbour
  Tap("ConfirmButton");
  ASSERT_TRUE(Fights()) << log.Text();
  EXPECT_EQ(Has("energy"), 56);
  EXPECT_EQ(Has("hard_currency"), 1);
}

TEST_F(LaunchJourney, TheTeamStaysSelectedIfEnergyIsTooExpensive) {
  Begin(std::string("{\"currencies\": {\"hard_currency\": 2}, ") + sixHeroes + "}");
  OpenNode();
  ChooseHeroes(5);
  LocalPlayer().currency.alterCurrency("energy", INT64_MIN);  // a debt that is too expensive to settle
  Tap("confirmButton");
  Tap("ConfirmButton");
  EXPECT_NE(Says(), "nothing");
  EXPECT_EQ(game->Reads("DialogTitleText"), "That did not work");
  Tap("ConfirmButton");
  EXPECT_EQ(Team().size(), 5u);
  EXPECT_EQ(Has("hard_currency"), 2);
}

TEST_F(LaunchJourney, TeamsAreDeletedWhenThePlayerLeavesTheScreen) {
  Begin();
  const auto teams = [] {
    std::string names;
    for (const auto& team : LocalPlayer().getAllTeams()) names += team->getName() + ' ';
    return names;
  };
  const auto type = [&](const char* name) {
    game->Front().Find("inputTextField")->Get<engine::InputField>()->SetText(name);
    Tap("ConfirmButton");
  };
  OpenNode();
  ChooseHeroes(3);
  Tap("saveTeamsButton");
  type("Dusk");
  EXPECT_EQ(game->Reads("selectedTeamLabel"), "Dusk");
  constexpr const char* row = "TeamPortraitContentCell-1";  // after the team that everybody has
  const auto tap = [&](const char* button) {
    engine::SceneObject* found = game->Front().Find(row)->Find(button);
    ASSERT_TRUE(found && engine::Touch::ClickOn(*found)) << button << '\n' << log.Text();
    game->driver.RunFor(0.6);
  };
  tap("teamContextMenuButton");
  tap("renameButton");
  type("Dawn");
  EXPECT_EQ(teams(), "1 Dawn ");
  EXPECT_EQ(game->Reads("selectedTeamLabel"), "Dawn");

  tap("teamContextMenuButton");
  Tap("teams");
  EXPECT_FALSE(game->Front().Find(row)->Find("teamContextMenu")->ActiveSelf()) << "a tap elsewhere closes the menu";
  tap("teamContextMenuButton");
  tap("deleteButton");
  tap("undoDeleteTeamButton");
  tap("teamContextMenuButton");
  tap("deleteButton");
  EXPECT_EQ(teams(), "1 Dawn ");
  Tap("backButton");
  EXPECT_TRUE(game->Until([&] { return teams() == "1 "; })) << teams();
  Return();
  EXPECT_EQ(teams(), "1 ");
}

TEST_F(LaunchJourney, RefusedChangesOfATeamAreUndone) {
  Begin();
  const auto size = [] { return LocalPlayer().getAllTeams().front()->getAllEntities().size(); };
  OpenNode();
  Tap("teams");
  Tap("editTeamsButton");
  const std::size_t before = size();
  TapIn("characterChooser", Hero(0).c_str());
  EXPECT_NE(size(), before);
  realm->Disturb(realm::Fault::Parse("refuse:QxTeam_UpdateTeamRequest"));
  Tap("close");
  EXPECT_EQ(size(), before);
}

TEST_F(LaunchJourney, TheLastEditedTeamIsSavedToo) {
  Begin();
  const auto size = [] { return LocalPlayer().getAllTeams().front()->getAllEntities().size(); };
  OpenNode();
  Tap("teams");
  Tap("TeamPortraitContentCell-0/nameLabel");
  ASSERT_EQ(Team().size(), 5u);
  Tap("editTeamsButton");
  EXPECT_EQ(size(), 5u);
  for (const char* button : {"teamContextMenuButton", "renameButton"})
    ASSERT_TRUE(engine::Touch::ClickOn(*game->Front().Find("TeamPortraitContentCell-1")->Find(button))) << log.Text();
  game->driver.RunFor(1);
  game->Front().Find("inputTextField")->Get<engine::InputField>()->SetText("Dusk");
  Tap("ConfirmButton");
  const QxGukey leaves = LocalPlayer().getAllTeams().front()->getAllEntities().front()->uniqueID;
  auto& heroes = *game->Front().Find("characterChooser")->Get<CharacterChooserScrollViewController>();
  const auto at =
      std::ranges::find(heroes.GetDisplayedCharacters(), leaves, [](const auto& it) { return it->uniqueID; });
  TapIn("characterChooser", Hero(static_cast<int>(at - heroes.GetDisplayedCharacters().begin())).c_str());
  EXPECT_EQ(size(), 4u);
  Tap("close");
  EXPECT_EQ(Team().size(), 4u) << "the team was chosen for this battle";
  Return();
  EXPECT_EQ(size(), 4u);
  EXPECT_EQ(LocalPlayer().getAllTeams().front()->getName(), "Dusk");
}

TEST_F(LaunchJourney, RecommendedHeroesAreEvolvedAndNamed) {
  Begin();
  ScreenDirector::Director().PushDialogWithKey(
      "MissionHelp", [](MissionHelpDialogController& dialog) { dialog.Init("mission_story_1_8"); });
  ASSERT_TRUE(game->SeesDialog("MissionHelp")) << log.Text();
  EXPECT_EQ(game->Reads("heroName"), Localized("hero_displayname_lampwright_water"));
  EXPECT_TRUE(game->Front().Find("portrait")->Get<CharacterPortraitContainer>()->GetCharacter()->IsAscended);
}

TEST_F(LaunchJourney, HeroesUsedUpOnAnotherScreenLeaveTheTeam) {
  Begin(whoCanBorrowHeroes);
  OpenNode();
  ChooseHeroes(3);
  Tap("friendsTab");
  TapIn("friendChooser", Hero(0).c_str());
  std::vector<QxGukey> team = Team();
  ASSERT_EQ(team.size(), 4u);
  for (const bool isCovered : {true, false}) {
    SCOPED_TRACE(isCovered);
    if (isCovered) ScreenDirector::Director().PushScreenWithKey("Barracks");
    game->driver.RunFor(1);
    LocalPlayer().removeCharacterByID(team[1]);
    if (isCovered) ScreenDirector::Director().PopScreen();
    game->driver.RunFor(1);
    team.erase(team.begin() + 1);
    EXPECT_EQ(Team(), team);
  }
}

TEST_F(LaunchJourney, PlayersAreToldThatTheTeamIsFull) {
  Begin(whoCanBorrowHeroes);
  OpenNode();
  const FloatyTextManagerReward& messages = *FloatyTextManagerReward::Instance();
  ChooseHeroes(5);
  EXPECT_FALSE(messages.Shows());
  TapIn("characterChooser", Hero(5).c_str());
  EXPECT_TRUE(messages.Shows());

  Tap("slot2");
  Tap("friendsTab");
  TapIn("friendChooser", Hero(0).c_str());
  Tap("normalHeroes");
  game->driver.RunFor(4);
  EXPECT_FALSE(messages.Shows());
  TapIn("characterChooser", Hero(5).c_str());
  EXPECT_TRUE(messages.Shows()) << "a friend's hero has the last place";
}

TEST_F(LaunchJourney, AFriendsHeroHelpsOnceADay) {
  Begin(whoCanBorrowHeroes);
  OpenNode();
  ChooseHeroes(4);
  Tap("friendsTab");
  TapIn("friendChooser", Hero(0).c_str());
  EXPECT_EQ(Team().size(), 5u);
  TapIn("friendChooser", Hero(1).c_str());
  EXPECT_EQ(Team().size(), 5u) << "one friend's hero at a time";
  Tap("raidAllButton");
  EXPECT_EQ(Says(), "Borrowed heroes do not go on raids.");
  Tap("ConfirmButton");
  Tap("confirmButton");
  ASSERT_TRUE(Fights()) << log.Text();
  const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
  EXPECT_EQ(battle->missionInfo->ticket().allyIDs.size(), 1u);

  EndBattle();
  OpenNode();
  EXPECT_EQ(Team().size(), 4u);
  Tap("friendsTab");
  EXPECT_EQ(game->Reads("friendsUsedText"), "Borrowed today: 1/5");
  TapIn("friendChooser", Hero(1).c_str());
  EXPECT_TRUE(Says().starts_with("Again at ")) << Says();
  Tap("ConfirmButton");
  EXPECT_EQ(Team().size(), 4u) << "this one has helped today";
  Clock::Skip(TimeSpan::FromDays(1));
  game->driver.RunFor(2);
  EXPECT_EQ(game->Reads("friendsUsedText"), "Borrowed today: 0/5");
}

TEST_F(LaunchJourney, AFriendsHeroHelpsOnlyWhileTheyAreFriends) {
  Begin(whoCanBorrowHeroes);
  realm->Disturb(realm::Fault::Parse("garble:QxFriends_ListFriendsRequest"));
  OpenNode();
  ChooseHeroes(2);
  Tap("friendsTab");
  TapIn("friendChooser", Hero(0).c_str());
  ASSERT_EQ(Team().size(), 3u) << "the friends are known from the login";
  game->driver.RunFor(12);  // until the client stops waiting for the answer
  EndFriendshipWithOwnerOf(Team().back());
  EXPECT_TRUE(game->Until([this] { return Team().size() == 2; })) << log.Text();
}

TEST_F(LaunchJourney, ABattleDoesNotBeginWithoutItsBorrowedHero) {
  Begin(whoCanBorrowHeroes);
  OpenNode();
  ChooseHeroes(4);
  Tap("friendsTab");
  TapIn("friendChooser", Hero(0).c_str());
  const std::int64_t energy = Has("energy");
  EndFriendshipWithOwnerOf(Team().back());
  Tap("confirmButton");  // before the news arrives
  EXPECT_EQ(Says(), "This hero's owner is no longer your friend.");
  EXPECT_EQ(Has("energy"), energy);
}

TEST_F(LaunchJourney, PlayersMayLeaveIfTheConnectionDoesNotComeBackForTheirBattle) {
  Begin(whoCanBorrowHeroes);
  OpenNode();
  ChooseHeroes(5);
  realm->DelayWeb("/launch/", 1e6);
  realm->HangUp();
  ASSERT_TRUE(game->Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  Tap("confirmButton");
  game->driver.RunFor(20);
  engine::SceneObject& leave = *engine::Scene::Current().Find("NetworkNotice")->Find("leaveButton");
  ASSERT_TRUE(leave.ActiveInTree()) << log.Text();
  realm->DelayWeb("/launch/");
  EXPECT_TRUE(engine::Touch::ClickOn(leave)) << "the loading screen covers it";
  EXPECT_TRUE(game->SeesMap()) << log.Text();
}

TEST_F(LaunchJourney, RequiredHeroesAreRedOnlyWhileTheyAreMissing) {
  Begin(R"({"heroes": [{"key": "knight_fire", "level": 9}, {"key": "reedbow_nature"}]})");
  MissionLaunchSetup setup;
  setup.mission = Definitions::Load<MissionXML>("mission_story_1_1");
  setup.heroRequirements = HeroRequirements("reedbow_nature");
  ScreenDirector::Director().PushScreenWithKey(
      "MissionLaunch", [&](MissionLaunchScreenController& launch) { launch.Initialize(std::move(setup)); });
  game->driver.RunFor(1);
  const auto isRed = [&] { return game->Reads("requiredHeroesPanel").starts_with("<color"); };
  ChooseHeroes(1);
  Tap("confirmButton");
  Tap("ConfirmButton");
  EXPECT_TRUE(isRed());
  TapIn("characterChooser", Hero(1).c_str());
  EXPECT_FALSE(isRed());
}

TEST_F(LaunchJourney, ADuelWithAFriendCostsNoEnergy) {
  Begin();
  auto& friends = LocalPlayer().Get<FriendsManager>();
  bool isListed = false;
  friends.RequestListFriends([&] { isListed = true; }, TapShieldType::None);
  ASSERT_TRUE(game->Until([&] { return isListed; }));
  const QxFriends_FriendInfo& opponent = friends.GetFriends().front();
  QxPVP_FullTeam team;
  team.heroes = {opponent.platformHero};
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch", [&](MissionLaunchScreenController& launch) {
    launch.InitializeFromFriendlyPVPTeam(opponent.accountSummary.playerID, team);
  });
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("playerNameText"), opponent.accountSummary.accountName);
  ChooseHeroes(5);
  const std::int64_t energy = Has("energy");
  Tap("confirmButton");
  ASSERT_TRUE(Fights()) << log.Text();
  const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
  EXPECT_EQ(battle->missionInfo->missionDescription,
            "Duel: " + LocalPlayer().AccountName() + " vs " + opponent.accountSummary.accountName);
  EXPECT_EQ(Has("energy"), energy);
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("MissionLaunch"));
}

}  // namespace
}  // namespace corvane

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "app/LoginManager.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/results/GameOverWindow.h"
#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "features/outpost/BuildingController.h"
#include "features/outpost/OutpostScreenController.h"
#include "features/rewards/RewardItemPanel.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "protocol/leaderboard.h"
#include "protocol/login.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/Examples.h"
#include "ui/texts/ToolTipXManager.h"

namespace corvane {
namespace {

class VictoryJourney : public testing::Test {
 protected:
  VictoryJourney() { Random::Seed(1); }

  /// Chooses a team for the first battle of the story and taps "Fight".
  void SetOut() {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.TapOnMap("story_1")) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
    game.driver.RunFor(1);
    for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
      EXPECT_TRUE(game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  }
  bool SeesBattle() {
    return game.Until([this] { return game.Front().Find("autoplayButton"); });
  }
  void Begin() {
    SetOut();
    ASSERT_TRUE(SeesBattle()) << log.Text();
    game.driver.RunFor(8);  // until the figures have run in and the banner has gone
  }
  /// Loses the connection during a battle and taps "Send again" after it.
  void SendResultWithoutConnection() {
    Begin();
    realm.DelayWeb("/launch/", 1e6);
    realm.HangUp();
    ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
    ASSERT_TRUE(Sees("BasicDialog")) << log.Text();
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
    game.driver.RunFor(17);
    EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "it waits for the connection";
  }
  bool VisitsOutpost() {
    const auto isThere = [] { return ScreenDirector::Director().IsScreenActive("Outpost"); };
    return game.SeesMap() && game.Until([&] { return isThere() || (game.Tap("HudOutpost") && isThere()); }) &&
           game.Until([] {
             const auto* pier = OutpostScreenController::findBuildingControllerForBuildingKey("summon");
             return pier && pier->ActiveAndEnabled();
           });
  }
  void GiveUp() {
    engine::Touch::Press(engine::Key::Back);
    ASSERT_TRUE(Sees("WarningDialog")) << log.Text();
    const std::int32_t turns = Battle()->characterTurnsTaken;
    game.driver.RunFor(6);
    EXPECT_LE(Battle()->characterTurnsTaken, turns + 1) << "the battle waits for the answer";
    EXPECT_TRUE(Battle()->IsRunning()) << "the battle goes on until the player confirms";
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
    ASSERT_TRUE(Sees("Defeat")) << log.Text();
  }
  /// Lets the player's heroes die in the running battle, which the player may continue.
  bool Loses() {
    Battle()->missionInfo->allowContinue = true;
    if (Battle()->autoPlayState == AutoplayState::Off) game.Tap("autoplayButton");
    for (const auto& hero : Battle()->playerTeam->getAllEntities()) {
      hero->SetStatBaseValue(StatType::Power, 0.001f);
      hero->SetCurrentHP(1);
    }
    return Sees("Defeat");
  }
  static std::int64_t Starglass() { return LocalPlayer().currency.getCurrency("hard_currency"); }
  bool Sees(const char* dialog) { return game.SeesDialog(dialog); }
  static std::shared_ptr<MissionInstance> Battle() { return Services::Get<MissionManager>().currentVisibleInstance(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(VictoryJourney, WinningGivesRewardsAndLeadsBackToTheMap) {
  ASSERT_TRUE(VisitsOutpost()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("backButton")) << log.Text();
  Begin();
  EXPECT_FALSE(OutpostScreenController::Kept().Get()) << "the outpost is unloaded to save memory";
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  EXPECT_EQ(Battle()->autoPlayState, AutoplayState::Active);
  ASSERT_TRUE(Sees("RewardDialog")) << log.Text();
  EXPECT_EQ(game.Reads("missionResultText"), "Victory");

  // A screen above the battle would close this dialog for good.
  PresentCharacterSummaryDialogForCharacter(LocalPlayer().getAllHeroes().front());
  ASSERT_TRUE(game.SeesDialog("CharacterSummaryDialog"));
  for (const char* part : {"powerUpButton", "equipmentTab", "weapon", "abilitiesTab", "ability3", "unlockButton"}) {
    game.Tap(part);
    game.driver.RunFor(0.5);
    ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("CharacterSummaryDialog")) << part;
  }
  EXPECT_EQ(game.Reads("unlockHelper"), "An artifact awakens this ability.");
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(1);

  ASSERT_TRUE(game.Tap("continuePromptText")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("confirm")) << log.Text();
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Combat"); })) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(Battle());
  ASSERT_TRUE(Sees("StoryQuestSummary")) << "the battle has completed a quest" << log.Text();
  ASSERT_TRUE(game.Tap("claimRewardsButton")) << log.Text();
  EXPECT_TRUE(VisitsOutpost()) << log.Text();
}

TEST_F(VictoryJourney, AResultCanBeSentAgainIfItsAnswerIsLate) {
  Begin();
  // The client waits 15 seconds, but on a busy machine the realm's time passes faster than the game's.
  realm.Disturb(realm::Fault::Parse("delay=90:QxMission_MissionResultsRequest"));
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("RewardDialog"));
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "to send it again";
  ASSERT_TRUE(Sees("RewardDialog")) << log.Text();
  EXPECT_EQ(game.Reads("missionResultText"), "Victory");
  EXPECT_TRUE(Session::Current().LoggedIn());
}

TEST_F(VictoryJourney, PlayersReturnToTheMapIfTheServerRefusesAResult) {
  Begin();
  realm.Disturb({.request = &QxMission_MissionResultsRequest::Class, .reason = "missionend_unknown_battle"});
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(Sees("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "This battle no longer counts.");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game.SeesScreen("WorldMap")) << log.Text();
  EXPECT_FALSE(Battle());
}

TEST_F(VictoryJourney, TouchingARewardShowsItsName) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  Examples::Open("ItemRewardDialog");
  game.driver.RunFor(1);
  std::vector<std::string> names;
  game.Front().ForEachInChildren<RewardItemPanel>([&](RewardItemPanel& won) {
    const engine::Vec2 at = won.Object().CanvasRect().Center();
    engine::Input::Current().Add({.kind = engine::InputEvent::Kind::PointerDown, .position = at});
    game.driver.Step();
    engine::SceneObject& tooltip = *ToolTipXManager::Instance()->Object().Find("tooltip");
    if (tooltip.ActiveSelf()) names.push_back(tooltip.Find("caption")->Get<engine::Text>()->GetText());
    engine::Input::Current().Add({.kind = engine::InputEvent::Kind::PointerUp, .position = at});
    game.driver.Step();
  });
  EXPECT_EQ(names, (std::vector<std::string>{"Ember Weapon", "Marks", "Starglass"}));  // heroes open a dialog instead
}

TEST_F(VictoryJourney, DefeatedPlayersPayToContinueOrGiveUp) {
  Begin();
  const auto battle = Battle();
  ASSERT_TRUE(Loses()) << log.Text();
  const std::int64_t before = Starglass();
  realm.Disturb(realm::Fault::Parse("refuse=Not today:QxStore_PurchaseOfferRequest"));
  ASSERT_TRUE(game.Tap("continueButton")) << log.Text();
  game.driver.RunFor(2);
  EXPECT_EQ(game.Reads("DialogMessage"), "Not today");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(Sees("Defeat")) << log.Text();
  game.driver.RunFor(1);
  realm.Disturb(realm::Fault::Parse("garble:QxStore_PurchaseOfferRequest"));
  ASSERT_TRUE(game.Tap("continueButton")) << log.Text();
  game.driver.RunFor(14);  // until the client stops waiting for the answer
  EXPECT_EQ(Starglass(), before - 50);
  EXPECT_TRUE(battle->IsRunning());

  GiveUp();
  EXPECT_FALSE(game.Tap("continueButton")) << "players who quit cannot pay to continue";
  realm.Disturb(realm::Fault::Parse("hangup:QxMission_MissionResultsRequest"));
  ASSERT_TRUE(game.Tap("endButton")) << log.Text();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << "nobody asks for the result on the map";
}

TEST_F(VictoryJourney, ALostConnectionDelaysDefeatedPlayersOnlyBrieflyAndCostsNothing) {
  Begin();
  const auto battle = Battle();
  // The connection is lost before or after the payment, for a moment, for longer than the player has to wait, or until
  // all attempts to restore it have failed.
  const std::string noticed, unnoticed = "hangup:QxAccount_CurrencyLoginDataRequest",
                             paid = "hangup=done:QxStore_PurchaseOfferRequest";
  struct Outage {
    std::string fault;
    int failedLogins;
  };
  for (const auto& [fault, failedLogins] :
       {Outage{noticed, 1}, {noticed, 4}, {noticed, 5}, {unnoticed, 1}, {paid, 0}, {paid, 4}}) {
    SCOPED_TRACE(fault + ' ' + std::to_string(failedLogins));
    const bool isPaid = fault == paid;
    ASSERT_TRUE(Loses()) << log.Text();
    game.driver.RunFor(10);                          // connections that are soon lost again are given up earlier
    realm.WithPlayers([](realm::Players& players) {  // now the player can pay once
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      player.Pay("hard_currency", player.Balance("hard_currency") - 50);
    });
    game.driver.RunFor(1);
    if (failedLogins > 0)
      realm.Disturb(
          {.kind = realm::Fault::Kind::HangUp, .request = &QxLogin_LoginPlayerRequest::Class, .times = failedLogins});
    if (fault != noticed) {
      realm.Disturb(realm::Fault::Parse(fault));
    } else {
      realm.HangUp();
      ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); }));
      const auto hasGivenUp = [] { return Services::Get<MissionManager>().NeedsReconnectToSendMissionResults; };
      ASSERT_TRUE(failedLogins <= LoginManager::MAXIMUM_RETRIES || game.Until(hasGivenUp)) << log.Text();
    }
    const double tapped = game.driver.UnscaledTime();
    ASSERT_TRUE(game.Tap("continueButton")) << log.Text();
    ASSERT_TRUE(game.Until([&] { return battle->IsRunning() || ScreenDirector::Director().CurrentDialog(); }));
    EXPECT_LT(game.driver.UnscaledTime() - tapped, 21);
    EXPECT_EQ(battle->IsRunning(), failedLogins != 4) << log.Text();
    if (!battle->IsRunning()) {
      game.driver.RunFor(1);
      EXPECT_EQ(game.Reads("DialogMessage"), "The server did not answer.");
      ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
      ASSERT_TRUE(Sees("Defeat")) << log.Text();
      ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
      game.driver.RunFor(3);
      EXPECT_EQ(Starglass(), isPaid ? 0 : 50);
      EXPECT_EQ(game.Reads("continueButtonPriceText") == "Go on (paid)", isPaid);
      ASSERT_TRUE(game.Tap("continueButton")) << log.Text();
      ASSERT_TRUE(game.Until([&] { return battle->IsRunning(); })) << log.Text();
    }
    EXPECT_EQ(Starglass(), 0);
  }
}

TEST_F(VictoryJourney, GivingUpAfterTheLastHeroFellChangesNothing) {
  Begin();
  const auto battle = Battle();
  bool hasEnded = false;
  const auto ending = EventManager::Listen<ClearAnimationGroupCallbacksMessage>([&](const auto&) {
    if (std::exchange(hasEnded, true)) return;
    engine::Driver::Post([battle] { battle->quitMission(); });
  });
  ASSERT_TRUE(Loses()) << log.Text();
  ASSERT_TRUE(hasEnded);
  game.driver.RunFor(3);
  EXPECT_EQ(ScreenDirector::Director().DialogsOnStack().size(), 1u);
  ASSERT_TRUE(game.Tap("continueButton")) << log.Text();
  const std::int32_t turns = battle->characterTurnsTaken;
  EXPECT_TRUE(game.Until([&] { return battle->characterTurnsTaken > turns; })) << log.Text();
}

TEST_F(VictoryJourney, ADefeatWithoutEquipmentLeadsToTheEquipmentScreen) {
  Begin();
  const auto bare = GameOverWindow::HeroWhoCouldWearMore(*Battle()->missionInfo);
  GiveUp();
  ASSERT_TRUE(game.Tap("equipNowButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Equipment"); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("characterNameText"), LocalPlayer().getHeroByID(bare->uniqueID)->LocalizedName());
  EXPECT_FALSE(Battle());
}

TEST_F(VictoryJourney, ABattleTakesTapsDuringAndAfterASlowReconnect) {
  Begin();
  realm.Disturb(realm::Fault::Parse("drop:QxAccount_CommanderSkillsWalletRequest"));
  realm.Disturb({.kind = realm::Fault::Kind::Delay, .times = realm::Fault::Always, .seconds = 2});
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  const auto isIn = [] {
    EXPECT_FALSE(ScreenDirector::Director().IsWaitingShieldActive() || ScreenDirector::Director().CurrentDialog());
    return Session::Current().LoggedIn();
  };
  EXPECT_TRUE(game.Until(isIn)) << log.Text();
  for (int i = 0; i < 120; ++i, game.driver.RunFor(0.1)) isIn();
}

TEST_F(VictoryJourney, ABattleSurvivesALostConnection) {
  Begin();
  // One failure more than the client's automatic attempts.
  const int tries = LoginManager::MAXIMUM_RETRIES + 2;
  realm.Disturb({.kind = realm::Fault::Kind::Drop, .request = &QxLogin_LoginPlayerRequest::Class, .times = tries});
  realm.HangUp();
  game.driver.RunFor(20);
  EXPECT_FALSE(ScreenDirector::Director().IsWaitingShieldActive()) << "the battle goes on meanwhile";
  game.driver.RunFor(240);
  EXPECT_TRUE(Services::Get<MissionManager>().NeedsReconnectToSendMissionResults) << log.Text();
  ASSERT_TRUE(ScreenDirector::Director().IsScreenActive("Combat")) << log.Text();
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog("connectedElsewhere", true, "Another device");
  const auto dialogs = [] { return ScreenDirector::Director().DialogsOnStack().size(); };
  ASSERT_TRUE(game.Until([&] { return dialogs() == 2; })) << log.Text();
  game.driver.RunFor(1);
  const std::string question = game.Reads("DialogMessage");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "it asks whether to connect again\n" << log.Text();
  game.driver.RunFor(50);
  ASSERT_TRUE(game.Reads("DialogMessage").starts_with(question + "\n\n")) << "the dialog also gives the reason\n"
                                                                          << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(Sees("RewardDialog")) << log.Text();
  EXPECT_EQ(dialogs(), 1u) << "the connection works again";
  {
    const ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
    EXPECT_FALSE(game.Tap("continuePromptText")) << "the shield blocks taps again";
  }
  // The result has been sent, so that nothing is left to do before the next reconnect.
  realm.Disturb(
      {.kind = realm::Fault::Kind::Refuse, .request = &QxLogin_LoginPlayerRequest::Class, .times = tries - 1});
  realm.HangUp();
  game.driver.RunFor(60);
  EXPECT_FALSE(Session::Current().LoggedIn());
  for (const char* part : {"continuePromptText", "confirm"}) {
    ASSERT_TRUE(game.Tap(part)) << log.Text();
    game.driver.RunFor(1);
  }
  EXPECT_TRUE(game.SeesMap());
  EXPECT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << "the connection is restored on the map";
}

TEST_F(VictoryJourney, ABattleBeginsSoonAlthoughTheConnectionIsLostWhileItLoads) {
  SetOut();
  ASSERT_TRUE(game.Until([] { return Battle() != nullptr; })) << log.Text();
  const double began = game.driver.UnscaledTime();
  realm.DelayWeb("/", 1e6);
  game.driver.RunFor(5);  // until the game notices a silent network
  realm.HangUp();
  ASSERT_TRUE(SeesBattle()) << log.Text();
  EXPECT_LT(game.driver.UnscaledTime(), began + 15);
}

TEST_F(VictoryJourney, AResultIsSentAfterTheReconnect) {
  SendResultWithoutConnection();
  realm.DelayWeb("/launch/");
  EXPECT_TRUE(Sees("RewardDialog")) << log.Text();
}

TEST_F(VictoryJourney, AResultCanBeSentWhileAReconnectWaitsForTheLogin) {
  Begin();
  realm.Disturb(realm::Fault::Parse("drop:QxLogin_LoginPlayerRequest:2"));
  realm.HangUp();
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(Sees("BasicDialog")) << log.Text();
  game.driver.RunFor(40);  // until the second attempt
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(Sees("RewardDialog")) << log.Text();
}

TEST_F(VictoryJourney, PlayersMayLeaveIfTheConnectionDoesNotComeBackForTheirResult) {
  SendResultWithoutConnection();
  engine::SceneObject& leave = *engine::Scene::Current().Find("NetworkNotice")->Find("leaveButton");
  ASSERT_TRUE(leave.ActiveInTree());
  realm.DelayWeb("/launch/");
  EXPECT_TRUE(engine::Touch::ClickOn(leave));
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(Battle());
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << "nothing asks for the result any more";
}

TEST_F(VictoryJourney, AResultCanBeSentAgainIfTheConnectionIsLostWhileTheGuildsConquestLoads) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), *players.guilds.Find("Lamplighters"),
                        QxGuild_Grade::member);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  ASSERT_TRUE(Sees("BasicDialog") && game.Tap("ConfirmButton")) << "the guild welcomes the player";
  Begin();
  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxLeaderboard_GetStatsRequest::Class});
  realm.Disturb({.kind = realm::Fault::Kind::Refuse,
                 .request = &QxLogin_LoginPlayerRequest::Class,
                 .times = LoginManager::MAXIMUM_RETRIES + 1});
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  const auto hasGivenUp = [] { return Services::Get<MissionManager>().NeedsReconnectToSendMissionResults; };
  ASSERT_TRUE(game.Until(hasGivenUp)) << log.Text();
  ASSERT_TRUE(Sees("BasicDialog")) << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "to send it again";
  EXPECT_TRUE(Sees("RewardDialog")) << log.Text();
}

TEST_F(VictoryJourney, AVictoryCountsEvenIfNewContentIsPublishedDuringTheBattle) {
  Begin();
  realm.EditLaunch([](JsonObject& reply) {
    JsonObject variables = reply.GetObject("clientvars");
    variables.Put(engine::Device::Current().buildNumber + ":assetBundleVersion", 2);
    reply.Put("clientvars", variables);
  });
  realm.HangUp();
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(Sees("RewardDialog")) << log.Text();
  for (const char* part : {"continuePromptText", "confirm"}) {
    ASSERT_TRUE(game.Tap(part)) << log.Text();
    game.driver.RunFor(1);
  }
  ASSERT_TRUE(game.SeesMap());
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "There is new content. The game starts anew.");
}

}  // namespace
}  // namespace corvane

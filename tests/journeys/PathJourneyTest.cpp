#include "engine/ui/ScrollView.h"
#include "features/pathoftheancients/POTAController.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/pathoftheancients/PathOfTheAncientsNodeVis.h"
#include "foundation/Clock.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct PathJourney : testing::Test {
  PathJourney() { BattleHost::SetCurrent(screen); }
  ~PathJourney() override { BattleHost::SetCurrent(nullptr); }

  static PathOfTheAncientsData& Path() { return LocalPlayer().Get<PathOfTheAncientsData>(); }
  static std::string Phase() { return Path().GetCurrentPhaseID(); }
  static std::size_t Spent() {
    return LocalPlayer().getOccupiedItemIDsByContext(BusyContext::PathOfTheAncients).size();
  }
  static bool Shows(const char* part) {
    return ScreenDirector::Director().CurrentScreen()->Object().Find(part)->ActiveInTree();
  }

  static POTAController& PlaceOnMap() {
    return *WorldMapBoard::Kept().Get()->Find("potaController")->Get<POTAController>();
  }

  bool SeesPath() { return game.SeesScreen("PathOfTheAncients"); }
  bool Agrees() {
    const bool asked = game.SeesDialog();
    game.driver.RunFor(1);
    return asked && game.Tap("ConfirmButton");
  }
  /// Fights a battle without showing it.
  void Fight(const char* node, std::size_t hero, bool isWon) {
    QxMission_BeginPathOfTheAncientsBattleRequest begin;
    begin.nodeID = node;
    begin.characterIDs = {LocalPlayer().getAllHeroes().at(hero)->uniqueID};
    CommsManager::Instance().Request(begin, {}, [=](ResponseResult, const auto* granted) {
      ASSERT_TRUE(granted && granted->success) << node << ' ' << (granted ? granted->failReasonStr : "");
      QxMission_PathOfTheAncientsBattleResultsRequest end;
      end.ticket = granted->missionInfo.ticket.ticket;
      end.result = isWon ? QxMission_MissionResult::Victory : QxMission_MissionResult::Defeat;
      CommsManager::Instance().Request(end, {}, [](ResponseResult, const auto*) {});
    });
    game.driver.RunFor(0.5);
  }
  bool TapOpenNode() {
    engine::SceneObject* open = nullptr;
    game.Front().ForEachInChildren<PathOfTheAncientsNodeVis>([&](PathOfTheAncientsNodeVis& node) {
      engine::SceneObject* button = node.Object().Find("button");
      if (!open && button->ActiveInTree()) open = button;
    });
    return open && engine::Touch::ClickOn(*open);
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
};

TEST_F(PathJourney, WoundsStayUntilTheCampAndTheSummitLeadsToTheNextRank) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  realm.WithPlayers([](realm::Players& players) { players.Find(LocalPlayer().KesplayerGukey())->Earn("energy", 100); });
  const std::int64_t gems = LocalPlayer().currency.getCurrency("hard_currency");
  for (const char* node : {"phase1|node1", "phase2|node1", "phase4|node1"}) Fight(node, 0, true);
  EXPECT_EQ(Spent(), 1u) << "at a fork a hero fights once";
  Fight("phase4|node2", 1, true);
  EXPECT_EQ(Phase(), "phase6");
  EXPECT_EQ(PlaceOnMap().Object().Find("potaProgessText")->Get<engine::Text>()->GetText(), "3") << "the next camp";
  PlaceOnMap().OnClick();
  ASSERT_TRUE(SeesPath()) << log.Text();
  game.driver.RunFor(3);  // until the rewards of the camps have been shown
  EXPECT_EQ(LocalPlayer().currency.getCurrency("hard_currency") - gems, 200);

  ASSERT_TRUE(TapOpenNode()) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  const auto won = PlayToTheEnd(game, *screen);
  ASSERT_TRUE(won) << log.Text();
  ASSERT_TRUE(SeesPath()) << log.Text();
  EXPECT_EQ(Path().HealthFractions().size(), 5u);
  Fight("phase6|node2", 20, false);
  EXPECT_GE(Spent(), 1u) << "fallen heroes cannot fight";

  ASSERT_TRUE(game.Tap("resetLastCheckpointButton")) << log.Text();
  ASSERT_TRUE(Agrees()) << log.Text();
  ASSERT_TRUE(game.Until([] { return Path().HealthFractions().empty(); })) << log.Text();
  EXPECT_EQ(Spent(), 0u);
  EXPECT_EQ(Phase(), "phase6");

  for (const char* node : {"phase6|node1", "phase6|node2", "phase7|node1"}) Fight(node, 0, true);
  EXPECT_EQ(Phase(), "complete");
  EXPECT_FALSE(Shows("resetLastCheckpointButton"));
  EXPECT_EQ(game.Reads("resetButtonLabel"), "Again, at rank 2");
  ASSERT_TRUE(game.Tap("resetButton")) << log.Text();
  ASSERT_TRUE(Agrees()) << log.Text();
  ASSERT_TRUE(game.Until([] { return Path().GetCurrentRank() == 2; })) << log.Text();
  EXPECT_EQ(Phase(), "phase1");
}

TEST_F(PathJourney, RestartsEveryWeekWithoutANewLogin) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  Fight("phase1|node1", 0, true);
  ASSERT_EQ(Phase(), "phase2");
  Clock::Skip(TimeSpan::FromDays(7));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PlaceOnMap().OnClick();
  ASSERT_TRUE(SeesPath()) << log.Text();
  EXPECT_EQ(Phase(), "phase1") << log.Text();

  // The open screen follows, too, even if another one covers it meanwhile.
  const auto scrolled = [&] {
    return game.Front().Find("scrollview")->Get<engine::ScrollView>()->NormalizedPosition().x;
  };
  ScreenDirector::Director().PushScreenWithKey("Equipment");
  for (const char* node : {"phase1|node1", "phase2|node1"}) Fight(node, 0, true);
  ScreenDirector::Director().PopScreen();
  ASSERT_TRUE(SeesPath()) << log.Text();
  EXPECT_GT(scrolled(), 0) << "the camp just reached is in view";
  game.driver.RunFor(2);
  ScreenDirector::Director().PopAllDialogs();
  Clock::Skip(TimeSpan::FromDays(7));
  EXPECT_TRUE(game.Until([] { return Phase() == "phase1"; })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(scrolled(), 0);
}

}  // namespace
}  // namespace corvane

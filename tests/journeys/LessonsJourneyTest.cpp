#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "features/quests/QuestManager.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "journeys/Lessons.h"
#include "realm/Realm.h"
#include "realm/game/Rewards.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// A player who has won the first battles.
constexpr const char* beginner = R"({
  "accountXp": 250, "storyRegions": [{"key": "story_1", "highestNode": 5}],
  "heroes": [{"key": "pistoleer_fire", "level": 5}, {"key": "mossback_nature", "level": 5},
             {"key": "lampwright_water", "level": 5}, {"key": "reedbow_nature"}, {"key": "reedbow_nature"},
             {"key": "knight_fire"}],
  "equipment": [{"key": "hp_helm", "wornBy": 1}, {"key": "speed_boots"}, {"key": "crit_ring", "rarity": "Rare"}],
  "currencies": {"soft_currency": 20000, "energy": 60},
  "quests": {"rewarded": ["intro_battle_1", "intro_battle_2"], "completed": ["first_steps"]}
})";

struct LessonsJourney : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(3);
    ScreenDirector::Director().PopAllDialogs();
    BuildConfig::Set("FORCE_NO_TUTORIAL", false);
  }
  void Take(const char* lesson) {
    TutorialManager::Instance().PlayTutorial(lesson);
    DoWhatIsAsked();
  }
  /// Following the instructions must be enough to finish the lesson.
  void DoWhatIsAsked() {
    ASSERT_TRUE(TutorialManager::Instance().ScriptIsActive()) << log.Text();
    const auto isOver = [] { return !TutorialManager::Instance().ScriptIsActive(); };
    EXPECT_TRUE(Obey(game, isOver)) << game.Front().Path() << log.Text();
  }
  static bool HasHero(const std::function<bool(const Character&)>& which) {
    return std::ranges::any_of(LocalPlayer().getAllHeroes(), [&](const auto& hero) { return which(*hero); });
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = beginner}};
  Game game{realm.LaunchRoot()};
};

TEST_F(LessonsJourney, ALanternFromAQuestSummonsAHeroAtOnce) {
  auto& quests = LocalPlayer().Get<QuestManager>();
  quests.ClaimQuestRewards(quests.GetQuestInstanceForKey("first_steps"));
  const auto isTaught = [] { return TutorialManager::Instance().ScriptIsActive(); };
  ASSERT_TRUE(game.Until(isTaught)) << log.Text();
  // The lesson is repeated after the next login.
  Session::Current().ForceLogout("the player closes the game");
  ASSERT_FALSE(isTaught());
  ASSERT_TRUE(game.Until(isTaught)) << log.Text();
  const auto isLit = [this](const char* part) {
    const TutorialOverlay* overlay = TutorialOverlay::Find();
    const engine::SceneObject* found = overlay ? game.Front().Find(part) : nullptr;
    return found && std::ranges::any_of(engine::Lift::Above(*overlay->Object().Find("spotlight_root")),
                                        [&](const auto* lit) { return found->IsInside(*lit); });
  };
  ASSERT_TRUE(Obey(game, [&] { return isLit("okButton"); })) << log.Text();
  EXPECT_TRUE(isLit("heroViewer"));
  EXPECT_FALSE(isLit("summon1Button")) << "it cannot be tapped now";
  DoWhatIsAsked();
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), 7u);
}

TEST_F(LessonsJourney, TheTrainingLessonProvidesAWisp) {
  Take("tutorial_train");
  EXPECT_TRUE(HasHero([](const Character& hero) { return hero.Level() > 5; }));
  EXPECT_FALSE(HasHero([](const Character& hero) { return hero.BaseXMLName == "xpmat_fire"; }));
}

TEST_F(LessonsJourney, TheTrainingLessonGoesOnIfTheYardWasBuiltDuringAReconnect) {
  TutorialManager::Instance().PlayTutorial("tutorial_train");
  ASSERT_TRUE(Obey(game, [] { return ScreenDirector::Director().IsScreenActive("Outpost"); })) << log.Text();
  game.driver.RunFor(1);
  realm.DelayWeb("/launch/", 5);
  realm.HangUp();
  ASSERT_TRUE(Obey(game, [] { return ScreenDirector::Director().IsDialogActive("UpgradeBuilding"); })) << log.Text();
  ASSERT_FALSE(Session::Current().LoggedIn());
  DoWhatIsAsked();
}

TEST_F(LessonsJourney, ASecondTapDuringAReconnectDoesNotTakeTheChosenHeroBack) {
  TutorialManager::Instance().PlayTutorial("tutorial_train");
  ASSERT_TRUE(Obey(game, [] { return ScreenDirector::Director().IsScreenActive("Fusion"); })) << log.Text();
  const auto taps = [&] {
    game.driver.RunFor(1);
    if (const auto tap = NextStepOfTutorial()) tap();
  };
  taps();  // the hero who learns
  game.driver.RunFor(1);
  realm.DelayWeb("/launch/", 5);
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  taps();  // the wisp
  taps();
  ASSERT_FALSE(Session::Current().LoggedIn());
  DoWhatIsAsked();
}

TEST_F(LessonsJourney, TheTrainingLessonLeadsToTheRewardOnlyIfTheHeroWasTrained) {
  realm.DelayWeb("/launch/", 5);
  for (const bool isTrained : {false, true}) {
    TutorialManager::Instance().PlayTutorial("tutorial_train");
    realm.Disturb(realm::Fault::Parse(isTrained ? "hangup=done:QxHero_FusionRequest" : "hangup:QxHero_FusionRequest"));
    ASSERT_TRUE(Obey(game, [] { return !Session::Current().LoggedIn(); })) << log.Text();
    ASSERT_TRUE(game.SeesDialog("BasicDialog") && game.Tap("ConfirmButton")) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("backButton")) << log.Text();
    game.driver.RunFor(3);
    EXPECT_EQ(TutorialManager::Instance().ScriptIsActive(), isTrained);
    EXPECT_TRUE(isTrained || game.Tap("backButton")) << log.Text();
  }
  DoWhatIsAsked();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap"));
}

TEST_F(LessonsJourney, TheEquipmentLessonEquipsAndUpgradesBoots) {
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_1");
  const std::vector<QxGukey> team{LocalPlayer().getAllHeroes()[3]->uniqueID, LocalPlayer().getAllHeroes()[0]->uniqueID};
  region->UpdateLastUsedTeam(team);
  TutorialManager::Instance().PlayTutorial("tutorial_equip");
  const auto proposesPieces = [] {
    return ScreenDirector::Director().IsDialogActive("AutoEquip") && TutorialManager::Instance().SpotlightIsShowing();
  };
  ASSERT_TRUE(Obey(game, proposesPieces)) << log.Text();
  ScreenDirector::Director().PopAllDialogs();  // as a lost connection does
  DoWhatIsAsked();
  EXPECT_TRUE(std::ranges::any_of(LocalPlayer().getAllEquipment(),
                                  [](const auto& piece) { return piece->level > 1 && piece->IsEquipped(); }));
  EXPECT_EQ(region->lastUsedTeam(), team) << "the lesson's battle must not change the team for the next one";
}

TEST_F(LessonsJourney, TheEquipmentLessonLeadsBackToTheMapWithoutLampOil) {
  realm.WithPlayers([id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
    realm::Player& player = *players.Find(id);
    player.Earn("energy", -player.Balance("energy"));
  });
  Take("tutorial_equip");
  EXPECT_EQ(ScreenDirector::Director().CurrentScreen()->ScreenKey(), "WorldMap");
}

TEST_F(LessonsJourney, TheFirstExplorationLeavesTheLastTeamTogether) {
  std::vector<QxGukey> team;
  for (const auto& hero : LocalPlayer().getAllHeroes()) team.push_back(hero->uniqueID);
  const QxGukey spare = team.front();  // the first in the list, too
  team.erase(team.begin());
  LocalPlayer().Get<WorldMap>().ActiveStoryRegions().back()->UpdateLastUsedTeam(team);
  engine::Preferences::SetInt("BaseMissionLaunchTab", 1);  // the player looked at the spirits last
  Take("tutorial_first_rift");
  const auto isAway = [](const QxGukey& hero) {
    return LocalPlayer().IsItemWithIDBusyInContext(hero, BusyContext::RiftExploreMission);
  };
  EXPECT_TRUE(isAway(spare));
  EXPECT_TRUE(std::ranges::none_of(team, isAway));
}

TEST_F(LessonsJourney, TheLessonOnExplorationsEndsIfThePlayerKnowsTheIsland) {
  Take("tutorial_first_rift");
  Take("tutorial_first_rift");  // the heroes are still there
  for (const auto& rift : LocalPlayer().Get<WorldMap>().GetExploreRegions())
    if (rift->IsExploring()) {
      rift->EnterExploredState();
      rift->ClaimExplorationRewards(1, {});
    }
  Take("tutorial_first_rift");  // the island stays for a minute after the rewards
}

TEST_F(LessonsJourney, ABellCallsTheFirstRiftEvenForFiveHeroes) {
  const QxGukey sixth = LocalPlayer().getAllHeroes().back()->uniqueID;
  realm.WithPlayers([id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
    Grant(*players.Find(id), {{"xpmat_fire"}});  // wisps cannot explore
  });
  ASSERT_TRUE(game.Until([] { return LocalPlayer().getAllHeroes().size() == 7; })) << log.Text();
  LocalPlayer().removeCharacterByID(sixth);
  std::vector<QxGukey> team;
  for (const auto& hero : LocalPlayer().getAllHeroes()) team.push_back(hero->uniqueID);
  LocalPlayer().Get<WorldMap>().ActiveStoryRegions().back()->UpdateLastUsedTeam(team);
  Take("tutorial_first_rift");
  const auto rifts = LocalPlayer().Get<WorldMap>().GetExploreRegions();
  EXPECT_TRUE(std::ranges::any_of(rifts, [](const auto& rift) { return rift->IsExploring(); }));
}

TEST_F(LessonsJourney, ALessonEndsWhenThePlayerLeavesItsScreen) {
  auto& lessons = TutorialManager::Instance();
  lessons.PlayTutorial("tutorial_first_rift");
  ASSERT_TRUE(Obey(game, [] { return ScreenDirector::Director().IsScreenActive("MissionLaunch"); })) << log.Text();
  ASSERT_TRUE(lessons.ClearsProposedHeroes());
  game.driver.RunFor(0.3);  // between two steps
  engine::Touch::Press(engine::Key::Back);
  game.driver.RunFor(1);
  EXPECT_FALSE(lessons.ScriptIsActive());
  EXPECT_FALSE(lessons.ClearsProposedHeroes()) << "the next battle proposes a team again";
}

}  // namespace
}  // namespace corvane

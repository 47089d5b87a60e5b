#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "features/tutorial/TutorialBattle.h"
#include "journeys/Lessons.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// A new player who only does what the game proposes.
struct Newcomer : testing::Test {
  static std::string Dialog() {
    const auto* dialog = ScreenDirector::Director().CurrentDialog();
    return dialog ? dialog->ScreenKey() : "";
  }
  bool TapsAny(std::initializer_list<const char*> parts) {
    return std::ranges::any_of(parts, [&](const char* part) { return game.Tap(part); });
  }
  bool KnowsWhatToDo() {
    const std::string screen = ScreenDirector::Director().CurrentScreen()->ScreenKey();
    if (Dialog() == "StoryQuestSummary") return TapsAny({"claimRewardsButton", "goButton"});
    if (const auto step = NextStepOfTutorial()) return step(), true;
    if (screen == "LoginScreen") return game.Tap("PlayButton");
    if (screen == "MissionLaunch") {
      if (!std::exchange(hasFullTeam, true))
        for (const char* hero : {"-3", "-4"})
          game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str());
      return game.Tap("confirmButton");
    }
    if (Dialog() == "Defeat") return game.Tap("endButton");
    return screen == "WorldMap" &&
           TapsAny({"StoryNodeCell-4/battleButton", "StoryNodeCell-3/battleButton", "StoryNodeCell-2/battleButton"});
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot(), {}, Lessons::On};
  bool hasFullTeam = false;
};

TEST_F(Newcomer, AlwaysSeesWhatComesNext) {
  const auto mayPlay = [this] {
    return game.Front().Find("PlayButton") && game.Front().Find("PlayButton")->ActiveInTree();
  };
  ASSERT_TRUE(game.Until(mayPlay)) << log.Text();
  realm.HangUp();  // the next login makes another account
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  const auto state = [](const char* quest) {
    return Session::Current().HasLocalPlayer() ? LocalPlayer().Get<QuestManager>().GetStateForQuest(quest)
                                               : QuestInstanceState::Invalid;
  };
  int idle = 0, fighting = 0;  // in half seconds
  while (state("equip_hero") != QuestInstanceState::Rewarded && idle < 120 && fighting < 1000) {
    fighting = BattleOnScreen() ? fighting + 1 : 0;
    idle = KnowsWhatToDo() || fighting > 0 ? 0 : idle + 1;
    game.driver.RunFor(0.5);
    engine::OutsideWork::AwaitOne(0.01);
  }
  EXPECT_EQ(state("equip_hero"), QuestInstanceState::Rewarded) << game.Front().Path() << log.Text();
  // The next quest is offered at once.
  ASSERT_TRUE(game.Until([] { return Dialog() == "StoryQuestSummary"; })) << log.Text();
  EXPECT_EQ(game.Reads("titleText"), "Lost Cargo");
}

}  // namespace
}  // namespace corvane

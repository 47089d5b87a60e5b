/*
 * Plays through the reward dialogs after a victory, from the first click on the card to the
 * callback that leaves the battle. Experience reaches the heroes through pushed messages,
 * separately from the mission results that the dialog gets, so a test sends the messages first and
 * then opens the dialog. Time has to be advanced by the driver after a click, because the dialogs
 * go on and close over several frames.
 */
#include "battleview/results/RewardDialogController.h"

#include "account/Player.h"
#include "app/Screens.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/events.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/regions/WorldMap.h"
#include "gamedata/FromGameData.h"
#include "protocol/hero.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

// Logs in with two heroes of six stars whose experience is chosen by level: hero 10 stands at
// level 59 and hero 11 at level 30. One more level brings only the first of them to 60.
class RewardDialogControllerTest : public PlayerTest {
 protected:
  RewardDialogControllerTest() {
    features = {FeatureManager::Make<QuestManager>, FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    screens.emplace("StyleSheet");
    Session::SetCurrent(session);  // replaces the session that the screens have set
    LoginAccountData login;
    for (const std::uint64_t id : {10, 11}) {
      login.heroes.push_back(Hero(id));
      login.heroes.back().stars = 6;
      login.heroes.back().xp = XpOf(id == 10 ? 59 : 30);
    }
    LogIn(std::move(login));
  }
  // The experience a level needs depends on the stars, so the 6 here must match the stars given to
  // the heroes in the constructor.
  static std::int64_t XpOf(std::int32_t level) {
    return FromGameData<HeroTables>()->xpRequiredForLevelAtStars(level, 6);
  }
  // Delivers the hero's new total as a pushed message. The value replaces the old total and is not
  // an amount to add, which is why callers pass XpOf(60) and not a difference.
  static void Learn(std::uint64_t hero, std::int64_t xp) {
    QxHero_XpUpdateMessage message;
    message.heroID = Key(hero);
    message.newXp = xp;
    Push(message);
  }
  std::optional<Screens> screens;
};

TEST_F(RewardDialogControllerTest, ReportsHeroesAtTheHighestLevelOnceAndCloses) {
  const std::vector<std::shared_ptr<BattleEntity>> team = {account().getHeroByID(Key(10)),
                                                           account().getHeroByID(Key(11))};
  const auto battle = std::make_shared<MissionInfo>(team, "mission_story_1_1", MissionType::StoryBattle);
  // The mission already holds both heroes at this point, so their levels rise from 59 to 60 and
  // from 30 to 31 after it was created.
  Learn(10, XpOf(60));
  Learn(11, XpOf(31));
  QxMission_MissionResultsResponse results;
  results.result = QxMission_MissionResult::Victory;
  results.rewards.heroXPReward = 100;
  results.rewards.heroXpUpdatedHeroIDs = {Key(10), Key(11)};

  std::vector<QxGukey> told;
  const auto heard = EventManager::Listen<HeroNews>([&](const auto& event) { told.push_back(event.hero->uniqueID); });
  bool left = false;
  ScreenDirector::Director().PushDialogWithKey("RewardDialog", [&](RewardDialogController& dialog) {
    dialog.Show(battle, results, nullptr, false, [&] { left = true; });
  });
  engine::SceneObject& dialog = ScreenDirector::Director().CurrentDialog()->Object();
  // The card is clicked twice, but the news about a hero must still be fired once.
  for (int i = 0; i < 2; ++i) dialog.Find("card")->Get<engine::Button>()->onClick();
  driver.RunFor(1);
  // Comparing the whole list catches a second report of hero 10 as well as a wrong one for hero
  // 11, who only reached level 31.
  EXPECT_EQ(told, std::vector{Key(10)});
  EXPECT_TRUE(left);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("RewardDialog"));
  EXPECT_TRUE(ScreenDirector::Director().CurrentScreen());
}

TEST_F(RewardDialogControllerTest, ClosesEvenIfTheRewardsAreSkipped) {
  const std::vector<std::shared_ptr<BattleEntity>> team = {account().getHeroByID(Key(10))};
  const auto battle = std::make_shared<MissionInfo>(team, "mission_story_1_1", MissionType::StoryBattle);
  QxMission_MissionResultsResponse results;
  results.result = QxMission_MissionResult::Victory;
  QxCurrency_Pair& blades = results.rewards.currencyAwarded.emplace_back();
  blades.currencyKey = "pvpblades";
  blades.currencyAmount = 10;

  bool left = false;
  // This variant gets no experience in its results, only a currency, which is presented in a
  // further dialog of its own.
  ScreenDirector::Director().PushDialogWithKey("RewardDialogNoXP", [&](RewardDialogController& dialog) {
    dialog.Show(battle, results, nullptr, true, [&] { left = true; });
  });
  ScreenDirector::Director().CurrentDialog()->Object().Find("card")->Get<engine::Button>()->onClick();
  driver.RunFor(0.5);
  ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("ItemRewardDialog"));
  // Cancelling the inner dialog instead of confirming it must not break the chain: the callback
  // given to the first dialog still has to run, or the player would be stuck after the battle.
  ScreenDirector::Director().CurrentDialog()->DialogDidCancel();
  driver.RunFor(1);
  EXPECT_TRUE(left);
}

}  // namespace
}  // namespace corvane

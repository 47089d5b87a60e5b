#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/quests/QuestManager.h"
#include "journeys/Game.h"
#include "protocol/quest.h"
#include "realm/Realm.h"
#include "realm/game/QuestLog.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using State = QuestInstanceState;

class ProgressJourney : public testing::Test {
 protected:
  template <class Action>
  void OnServer(Action action) {
    realm.WithPlayers([&, id = LocalPlayer().KesplayerGukey()](realm::Players& players) { action(*players.Find(id)); });
  }

  LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
};

TEST_F(ProgressJourney, QuestsAreDoneAndClaimed) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  auto& quests = LocalPlayer().Get<QuestManager>();
  const auto reaches = [&](const char* key, State state) {
    return game.Until([&] { return quests.GetStateForQuest(key) == state; });
  };
  ASSERT_TRUE(quests.IsReady());
  const auto gold = [] { return LocalPlayer().currency.getCurrency("soft_currency"); };
  const auto before = gold();
  OnServer([](realm::Player& player) { Score(player, QxQuest_ObjectiveType::NodeDefeat, "story_1_1"); });
  ASSERT_TRUE(reaches("intro_battle_1", State::Completed));

  bool claimed = false;
  quests.ClaimQuestRewards(quests.GetQuestInstanceForKey("intro_battle_1"),
                           [&](const auto&, const auto* rewards) { claimed = rewards != nullptr; });
  ASSERT_TRUE(game.Until([&] { return claimed; }));
  EXPECT_EQ(gold(), before + 2000);
  EXPECT_EQ(quests.GetStateForQuest("intro_battle_1"), State::Rewarded);
  EXPECT_TRUE(quests.GetQuestInstanceForKey("intro_battle_2")->IsActive());

  // The client reports objectives that the server cannot see.
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "exploredialog"));
  EXPECT_TRUE(reaches("client_explore", State::Completed));
  realm.HangUp();  // progress must survive a reconnect
  game.driver.RunFor(5);
  EXPECT_EQ(quests.GetStateForQuest("client_explore"), State::Completed);
}

TEST_F(ProgressJourney, CommanderSkillsAreBought) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  auto& wallets = Services::Get<CommanderSkillsWalletManager>();
  ASSERT_TRUE(game.Until([&] { return wallets.GetWalletForLocalPlayer() != nullptr; }));
  const auto hero = LocalPlayer().getAllHeroes().at(0);
  const float power = hero->getStatValue(StatType::Power);
  OnServer([](realm::Player& player) { player.Earn("corvane_raid_skill", 10); });

  QxCommanderSkills_Requirement requirement;
  requirement.element = convertToString(hero->Element, elementNames);
  std::string told;
  for (int i = 0; i < 2; ++i) {  // the second level is too expensive
    wallets.RequestSkillUpgrade("power", requirement, [&](bool success, const auto&) { told += success ? '+' : '-'; });
    ASSERT_TRUE(game.Until([&] { return told.size() > static_cast<std::size_t>(i); }));
  }
  EXPECT_EQ(told, "+-");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("corvane_raid_skill"), 2);
  EXPECT_GT(hero->getStatValue(StatType::Power), power);
}

}  // namespace
}  // namespace corvane

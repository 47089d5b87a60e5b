/*
 * Checks what the player sees after a defeat: the buttons for continuing and the advice for the
 * next attempt. The first test builds the window from a template, answers its request for store
 * offers like a server and then changes the balance, since the buttons depend on both price and
 * currency. The second calls the static helpers directly, so it needs an account and a team but no
 * window.
 */
#include "battleview/results/GameOverWindow.h"

#include <set>

#include "account/ServerTest.h"
#include "account/Team.h"
#include "account/items/Equipment.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/quests/QuestManager.h"
#include "features/store/StoreManager.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class GameOverWindowTest : public ServerTest {
 protected:
  // The feature list must be filled before the account is built from it, because the tests fetch
  // StoreManager from that account.
  GameOverWindowTest() {
    features = {FeatureManager::Make<StoreManager>, FeatureManager::Make<QuestManager>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
  }
};

TEST_F(GameOverWindowTest, OffersToContinueIfThePlayerCanPay) {
  RegisterWidgets();
  engine::Templates::Register<GameOverWindow>("Defeat");
  engine::SceneObject& object = engine::Templates::Build("Defeat", nullptr);
  object.SetActive(true);
  auto& window = *object.Get<GameOverWindow>();
  // Lists the active buttons in a fixed order, each followed by a space. An empty string therefore
  // means that neither button is visible.
  const auto shown = [&] {
    std::string buttons;
    for (const char* name : {"continueButton", "undeadContinueButton"})
      if (object.Find(name)->ActiveSelf()) buttons += std::string(name) + ' ';
    return buttons;
  };
  EXPECT_FALSE(account().Get<StoreManager>().IsUpdating());  // offers are loaded only if continuing is allowed
  const auto battle = std::make_shared<MissionInfo>(std::vector<std::shared_ptr<BattleEntity>>(), "mission_story_1_1",
                                                    MissionType::StoryBattle);
  window.Show(battle, true, nullptr);
  EXPECT_EQ(shown(), "");
  ASSERT_TRUE(account().Get<StoreManager>().IsUpdating());
  driver.Step();
  QxStore_AvailableOffersResponse catalogue;
  QxStore_OfferItem& offer = catalogue.offers.emplace_back();
  offer.offerID = "mission_continue";
  QxCurrency_Pair& price = offer.price.currencyPairs.emplace_back();
  price.currencyKey = "hard_currency";
  price.currencyAmount = 50;
  Answer<QxStore_AvailableOffersRequest>(catalogue);
  // The answer takes effect some frames later, so the test waits for a button to appear instead of
  // checking at once.
  StepUntil([&] { return shown() != ""; });
  EXPECT_EQ(shown(), "undeadContinueButton ");

  // Adding exactly the price of 50 is enough. The event is fired by hand because the window has to
  // hear of the new balance to swap its buttons.
  account().currency.alterCurrency("hard_currency", 50);
  EventManager::Fire(AccountCurrencyData::Updated());
  EXPECT_EQ(shown(), "continueButton ");
  // The player could still pay here, so only the second argument can be what removes the offer.
  window.Show(battle, false, nullptr);
  EXPECT_EQ(shown(), "");
}

TEST_F(GameOverWindowTest, SuggestsWhatWouldHelp) {
  std::set<std::string> tips;
  // The tip is random. With three equally likely tips, 200 draws miss one of them with a chance
  // far below one in a billion, so the comparison with the full set is stable.
  for (int i = 0; i < 200; ++i) tips.insert(GameOverWindow::RandomTip().Get<std::string>("string_id"));
  EXPECT_EQ(tips, (std::set<std::string>{"defeat_tip_1", "defeat_tip_2", "defeat_tip_3"}));

  const std::vector<std::shared_ptr<BattleEntity>> team = {Character::FromHeroKey(HeroOf(ElementType::Fire)),
                                                           Character::FromHeroKey(HeroOf(ElementType::Water))};
  team[0]->uniqueID = Key(10);
  team[1]->uniqueID = Key(11);
  const MissionInfo mission(team, "mission_story_1_1", MissionType::StoryBattle);
  EXPECT_FALSE(GameOverWindow::HeroWhoCouldWearMore(mission)) << "there is nothing to wear";
  const auto helm = Equipment::FromEquipmentKey("power_helm", 1);
  helm->uniqueID = Key(12);
  // The helm now belongs to the account but nobody wears it. Both heroes could use it, and the
  // first one in team order is expected.
  account().AddItem(helm);
  const auto bare = GameOverWindow::HeroWhoCouldWearMore(mission);
  ASSERT_TRUE(bare);
  EXPECT_EQ(bare->uniqueID, Key(10));
  // The same helm is put on both heroes, which fills this slot for each of them while the account
  // still holds the item.
  for (const auto& hero : mission.primaryTeam->getAllEntities())
    static_cast<Character&>(*hero).equipEquipment(helm, helm->slot, false);
  EXPECT_FALSE(GameOverWindow::HeroWhoCouldWearMore(mission)) << "nobody needs another helm";
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "engine/ui/Slider.h"
#include "features/fusion/CurrencyFusionScreenController2.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class MaterialLabJourney : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(1);
    ScreenDirector::Director().PushScreenWithKey("CurrencyFusion2");
    game.driver.RunFor(1);
  }
  void Choose(std::string_view currency) {
    auto& lab = *game.Front().Get<CurrencyFusionScreenController2>();
    const auto place = std::ranges::find(lab.Items(), currency) - lab.Items().begin();
    game.Front().Find("scrollController")->Get<ScrollViewContentController>()->SelectCell(static_cast<int>(place));
    game.driver.RunFor(0.5);
  }
  void Tap(const char* part) {
    ASSERT_TRUE(game.Tap(part)) << part << '\n' << log.Text();
    game.driver.RunFor(0.3);
  }
  static std::int64_t Held(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }
  bool Shows(const char* part) { return game.Front().Find(part)->ActiveInTree(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "currencies": {"essence_fire_small": 39, "essence_fire_medium": 1, "soft_currency": 5000, "essence_guild_large": 1},
    "heroes": [{"key": "knight_fire"}]})"}};
  Game game{realm.LaunchRoot()};
};

TEST_F(MaterialLabJourney, SmallEssencesBecomeLargerOnes) {
  Choose("essence_fire_small");
  EXPECT_FALSE(Shows("FissionElement")) << "there are no smaller essences";
  Tap("FusionElement/actions/ActionButton");
  EXPECT_EQ(game.Reads("currencyText"), "3") << "as often as the essences allow";
  Tap("ConfirmButton");
  Tap("FusionElement/actions/CancelButton");
  EXPECT_TRUE(Shows("CanceledText"));
  game.driver.RunFor(2);
  EXPECT_EQ(Held("essence_fire_small"), 39);

  Tap("FusionElement/actions/ActionButton");
  Tap("ConfirmButton");
  EventManager::Fire(AccountCurrencyData::Updated());  // this can happen at any time
  EXPECT_FALSE(Shows("FusionElement/actions/ActionButton")) << "the fusion must not be interrupted";
  game.driver.RunFor(2);
  EXPECT_TRUE(Shows("ResultsText"));
  EXPECT_EQ(Held("essence_fire_small"), 9);
  EXPECT_EQ(Held("essence_fire_medium"), 4);
  EXPECT_EQ(Held("soft_currency"), 2000);

  Choose("essence_fire_medium");
  realm.Disturb({.request = &QxCurrency_CurrencyFusionRequest::Class, .reason = "Not today"});
  Tap("FissionElement/actions/ActionButton");
  Tap("ConfirmButton");
  game.driver.RunFor(2);
  EXPECT_EQ(game.Reads("DialogMessage"), "Not today");
  Tap("ConfirmButton");
  EXPECT_TRUE(Shows("FissionElement/actions/ActionButton")) << "it can be tried again";
  EXPECT_EQ(Held("essence_fire_medium"), 4);
}

TEST_F(MaterialLabJourney, SomeRecipesWaitForAQuest) {
  Choose("essence_guild_large");
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("BasicDialog"));
  EXPECT_FALSE(ScreenDirector::Director().CurrentScreen()->Object().Find("FissionElement")->ActiveInTree());
}

}  // namespace
}  // namespace corvane

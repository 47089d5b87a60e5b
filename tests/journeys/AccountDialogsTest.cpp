#include "account/ClientAccountData.h"
#include "app/UserAccountsManager.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/InputField.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(UserAccountsManager, KnowsWhatIsAnAddress) {
  const std::string longest = std::string(64, 'a') + "@b.cc";
  for (const std::string& good :
       {std::string("cassa@lamps.example"), std::string("C.a-s+s_1@a-b.lamps.example"), longest})
    EXPECT_TRUE(UserAccountsManager::IsValidEmail(good)) << good;
  for (const std::string& bad :
       {std::string(), std::string("cassa"), std::string("@lamps.example"), std::string("a@b@c.de"),
        std::string("a@b.c"), std::string("a@b"), std::string(".a@b.cc"), std::string("a.@b.cc"),
        std::string("a..b@c.de"), std::string("a@-b.cc"), std::string("a b@c.de"), std::string("\u00e4@b.cc"),
        'a' + longest, "a@" + std::string(250, 'b') + ".cc"})
    EXPECT_FALSE(UserAccountsManager::IsValidEmail(bad)) << bad;
}

TEST(UserAccountsManager, ShowsOnlyTheEndsOfAnAddress) {
  const std::pair<std::string, const char*> cases[] = {{"abcdefghijklmnopqrst@b.cc", "a**********t@b.cc"},
                                                       {"abc@b.cc", "a*c@b.cc"},
                                                       {"ab@b.cc", "ab@b.cc"},
                                                       {"a@b.cc", "a@b.cc"}};
  for (const auto& [address, masked] : cases) EXPECT_EQ(UserAccountsManager::MaskEmail(address), masked);
}

class AccountJourney : public testing::Test {
 protected:
  void Type(Game& game, const std::string& text) {
    game.driver.RunFor(1);
    game.Front().Find("InputField")->Get<engine::InputField>()->SetText(text);
  }
  void Confirm(Game& game) {
    game.driver.RunFor(1);
    EXPECT_TRUE(game.Tap("ConfirmButton"));
    game.driver.RunFor(1);
  }

  const LogLines log;
  const realm::Realm realm{{.content = Game::Content()}};
};

TEST_F(AccountJourney, ANamedAndRegisteredAccountIsFoundOnAnotherDevice) {
  {
    Game game(realm.LaunchRoot());
    ASSERT_TRUE(game.SeesHeroes());
    UserAccountsManager::ShowEditPlayerName();
    Type(game, "Cassa");
    Confirm(game);
    Confirm(game);
    EXPECT_EQ(LocalPlayer().AccountName(), "Cassa");
    EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());

    UserAccountsManager::ShowRegisterEmail();
    Type(game, "nobody");
    Confirm(game);
    EXPECT_EQ(game.Reads("DialogMessage"), "This is no e-mail address.");
    Confirm(game);
    Type(game, "cassa@lamps.example");
    Confirm(game);
    EXPECT_EQ(game.Reads("DialogTitleText"), "On its way");
    Confirm(game);
    ASSERT_TRUE(game.SeesHeroes());
    UserAccountsManager::ShowRegisterEmail();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogMessage"), "Your account is saved with c***a@lamps.example.");
  }
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_NE(LocalPlayer().AccountName(), "Cassa");
  for (const char* code : {"wrong", "1234"}) {
    UserAccountsManager::ShowRecoverAccount();
    Type(game, "cassa@lamps.example");
    Confirm(game);
    Type(game, code);
    Confirm(game);
    if (code[0] != 'w') continue;
    EXPECT_EQ(game.Reads("DialogTitleText"), "Not found");
    Confirm(game);
  }
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_EQ(LocalPlayer().AccountName(), "Cassa");
}

}  // namespace
}  // namespace corvane

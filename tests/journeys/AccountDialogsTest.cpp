#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/InputField.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/profile/UserAccountsManager.h"
#include "journeys/Game.h"
#include "protocol/item.h"
#include "realm/Realm.h"
#include "realm/game/Rewards.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(UserAccountsManager, RecognisesValidAddresses) {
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

TEST(UserAccountsManager, MasksAddresses) {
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
  realm::Realm realm{{.content = Game::Content()}};
};

TEST_F(AccountJourney, ARegisteredAccountIsRecoveredOnAnotherDevice) {
  {
    Game game(realm.LaunchRoot());
    ASSERT_TRUE(game.SeesMap());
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
    ASSERT_TRUE(game.SeesMap());
    UserAccountsManager::ShowRegisterEmail();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogMessage"), "Your account is saved with c***a@lamps.example.");
  }
  for (const char* fault :
       {"", "hangup=done:QxAccount_RecoverAccountRequest", "garble:QxAccount_RecoverAccountRequest"}) {
    SCOPED_TRACE(fault);
    Game game(realm.LaunchRoot());
    ASSERT_TRUE(game.SeesMap());
    EXPECT_NE(LocalPlayer().AccountName(), "Cassa");
    UserAccountsManager::ShowRegisterEmail();
    Type(game, "Cassa@lamps.example");
    Confirm(game);
    EXPECT_EQ(game.Reads("DialogMessage"),
              "This address belongs to another account. \"Get an account back\" opens it.");
    Confirm(game);
    for (const char* code : {"wrong", "1234"}) {
      UserAccountsManager::ShowRecoverAccount();
      Type(game, "cassa@lamps.example");
      Confirm(game);
      Type(game, code);
      if (code[0] != 'w' && *fault) realm.Disturb(realm::Fault::Parse(fault));
      Confirm(game);
      if (code[0] != 'w') continue;
      EXPECT_EQ(game.Reads("DialogTitleText"), "Not found");
      EXPECT_EQ(game.Reads("DialogMessage"), "Is the code right?");
      Confirm(game);
    }
    const auto restarts = [&] {
      game.Tap("ConfirmButton");
      return ScreenDirector::Director().IsScreenActive("LoginScreen");
    };
    EXPECT_TRUE(!*fault || game.Until(restarts)) << "the lost answer requires a new login";
    ASSERT_TRUE(game.SeesMap());
    EXPECT_EQ(LocalPlayer().AccountName(), "Cassa");
  }
}

TEST_F(AccountJourney, ThePlayerChangesNameAvatarAndLanguage) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(1);
  const auto openProfile = [&] {
    ASSERT_TRUE(game.Tap("account"));
    game.driver.RunFor(1);
  };
  const std::string id = LocalPlayer().KesplayerGukey().ToString();
  GlobalDataCache::getPlayerData({id}, {}, TapShieldType::None);
  openProfile();
  EXPECT_EQ(game.Reads("nameEditButtonText"), "Rename");  // only the first name is free
  realm.Disturb(realm::Fault::Parse("garble:QxAccount_UpdateAccountNameRequest"));
  ASSERT_TRUE(game.Tap("nameEditButton"));
  Type(game, "Cassa");
  Confirm(game);
  Confirm(game);
  EXPECT_TRUE(game.Until([&] { return game.Reads("DialogTitleText") == "Something went wrong"; })) << log.Text();
  Confirm(game);
  EXPECT_EQ(game.Reads("nameLabel"), "Cassa");
  EXPECT_EQ(GlobalDataCache::getPlayerData(id)->accountName, "Cassa") << "rankings show this name";
  EXPECT_TRUE(game.Reads("nameEditButtonText").ends_with("100")) << game.Reads("nameEditButtonText");

  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    player.Earn("hard_currency", 500);
    realm::Grant(player, {}, 10);
  });
  ASSERT_TRUE(game.Tap("nameEditButton"));
  Type(game, "Ilva");
  Confirm(game);
  Confirm(game);
  EXPECT_EQ(game.Reads("nameLabel"), "Ilva");
  EXPECT_EQ(GlobalDataCache::getPlayerData(id)->accountXP, 10) << "rooms of several players show the level";

  // The emblem also follows the server if the answer is lost.
  for (const auto& [fault, emblem] : {std::pair("garble", 2), {"hangup=done", 1}, {"", 0}}) {
    SCOPED_TRACE(fault);
    const std::string before = LocalPlayer().AccountEmblemID;
    if (*fault) realm.Disturb(realm::Fault::Parse(std::string(fault) + ":QxAccount_SetAccountImageRequest"));
    ASSERT_TRUE(game.Tap("editAvatarButton"));
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("content")->Children().at(emblem)));
    ASSERT_TRUE(game.Tap("choose"));
    EXPECT_TRUE(game.Until([&] { return LocalPlayer().AccountEmblemID != before; })) << log.Text();
    game.driver.RunFor(1);
    if (ScreenDirector::Director().IsDialogActive("BasicDialog")) Confirm(game);
    EXPECT_EQ(GlobalDataCache::getPlayerData(id)->accountEmblemID, LocalPlayer().AccountEmblemID);
  }
  EXPECT_EQ(LocalPlayer().AccountEmblemID, "portrait_lantern");

  // Locked portraits name their hero.
  ASSERT_TRUE(game.Tap("editAvatarButton"));
  for (const char* way :
       {"You get this portrait together with this hero: ", "Ascend this hero to get the portrait: "}) {
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("5"));
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("content")->Children().front()));
    game.driver.RunFor(1);
    const std::string message = game.Reads("DialogMessage");
    EXPECT_TRUE(message.starts_with(way) && message.size() > std::string_view(way).size()) << message;
    Confirm(game);
    ASSERT_TRUE(game.Tap("BaseAscendedToggleButton"));
  }
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(1);

  ASSERT_TRUE(game.Tap("nextLanguage"));
  EXPECT_EQ(game.Reads("languageText"), "Deutsch");
  ASSERT_TRUE(game.Tap("close"));
  Confirm(game);
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  openProfile();
  EXPECT_TRUE(game.Reads("nameEditButtonText").starts_with("Umbenennen"));
  EXPECT_EQ(LocalPlayer().AccountEmblemID, "portrait_lantern");
}

TEST_F(AccountJourney, MoreInventorySpaceCanBeBought) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  const auto type = QxItem_InventoryType::Jewel;
  const std::int32_t limit = LocalPlayer().GetInventoryData().GetInventoryLimit(type);
  int gained = 0;
  const auto gain = [&] {
    const std::int32_t wanted = limit + 1 - LocalPlayer().GetInventoryData().GetCurrentNumItems(type);
    BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(type, wanted, [&] { ++gained; });
    game.driver.RunFor(1);
  };
  const auto have = [&](std::int64_t gems) {
    realm.WithPlayers([gems](realm::Players& players) {
      for (auto& [id, player] : players)
        if (player->Online()) player->Earn("hard_currency", gems - player->Balance("hard_currency"));
    });
    return game.Until([gems] { return LocalPlayer().currency.getCurrency("hard_currency") == gems; });
  };
  ASSERT_TRUE(have(0));
  gain();
  EXPECT_EQ(game.Reads("undeadBuy0Text"), game.Reads("buy0Text"));
  EXPECT_FALSE(game.Tap("buy0Button")) << "there is nothing to pay with";
  ASSERT_TRUE(have(25));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("buy0Button"));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogTitleText"), "A larger box");
  EXPECT_EQ(LocalPlayer().GetInventoryData().GetInventoryLimit(type), limit + 25);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("hard_currency"), 0);
  Confirm(game);
  gain();
  EXPECT_EQ(gained, 1);
}

}  // namespace
}  // namespace corvane

#include "account/ClientAccountData.h"
#include "account/items/Building.h"
#include "engine/files/Preferences.h"
#include "engine/files/TemporaryFolder.h"
#include "features/outpost/BuildingController.h"
#include "features/outpost/OutpostScreenController.h"
#include "features/store/ContextualOffers.h"
#include "features/store/DualStoreScreenController.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreOfferCell.h"
#include "features/store/StorePresenter.h"
#include "features/vouchers/VoucherClaims.h"
#include "journeys/Game.h"
#include "protocol/voucher.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/screens/CorvaneScreenDirector.h"

namespace corvane {
namespace {

/// Far enough for the training yard, but without Marks.
constexpr const char* withoutMarks = R"({"heroes": [{"key": "knight_fire"}], "accountXp": 500,
                                         "currencies": {"hard_currency": 500}})";

struct StoreJourney : testing::Test {
  static std::int64_t Has(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }
  StoreOfferCell* CellOf(const std::string& offerID) {
    StoreOfferCell* found = nullptr;
    game.Front().ForEachInChildren<StoreOfferCell>([&](StoreOfferCell& cell) {
      if (cell.Object().ActiveInTree() && cell.Offer().offerID == offerID) found = &cell;
    });
    return found;
  }
  /// Buys the offer and closes the dialog that follows.
  void Buy(const std::string& offerID) {
    ASSERT_TRUE(game.Until([&] { return CellOf(offerID); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(engine::Touch::ClickOn(CellOf(offerID)->Object()));
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("offerPurchaseButton"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("offerPurchaseButton"));
    ASSERT_TRUE(game.Until([&] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); })) << log.Text();
    ScreenDirector::Director().PopDialog();
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = withoutMarks}};
  Game game{realm.LaunchRoot()};
};

TEST_F(StoreJourney, MissingMarksCanBeBoughtWhileBuilding) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Outpost");
  BuildingController* yard = nullptr;
  ASSERT_TRUE(game.Until([&] {
    yard = OutpostScreenController::findBuildingControllerForBuildingKey("fusion");
    return yard && yard->ActiveAndEnabled();
  })) << log.Text();
  yard->DoClick();
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.Tap("UndeadConfirmButton"));

  Buy("marks_small");
  EXPECT_EQ(Has("soft_currency"), 20000);
  EXPECT_EQ(Has("hard_currency"), 460);
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("close"));
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("ConfirmButton"); }));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game.Until([] { return LocalPlayer().GetBuildingByBuildingKey("fusion")->GetLevel() == 1; }))
      << log.Text();
}

TEST_F(StoreJourney, ATapOnABalanceShowsItsOffersOrWhatItIs) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PresentStore("Gem", "offers");
  ASSERT_TRUE(game.SeesScreen("Store")) << log.Text();
  for (const auto& [balance, dialog] :
       {std::pair("marks", "StoreContextual"), {"starglass", "StoreContextual"}, {"honour", "BasicDialog"}}) {
    ASSERT_TRUE(game.Tap(balance)) << balance;
    EXPECT_TRUE(game.SeesDialog(dialog)) << balance;
    ScreenDirector::Director().PopDialog();
    game.driver.RunFor(1);
  }
}

TEST_F(StoreJourney, PurchasesWaitInTheInbox) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PresentStore("Gem", "offers");
  Buy("welcome_pack");
  EXPECT_EQ(Has("hard_currency"), 250);
  EXPECT_EQ(Has("basic_scroll"), 0);
  EXPECT_TRUE(game.Until([&] { return !CellOf("welcome_pack"); })) << "the pack is sold out" << log.Text();
  EXPECT_TRUE(CellOf("airship_1")) << "the store keeps its tab";

  const auto count = [] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers(); };
  EXPECT_EQ(count(), 3);
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("redeemButton"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("redeemButton"));
  ASSERT_TRUE(game.Until([&] { return count() == 2; })) << log.Text();
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("redeemAllButton"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("redeemAllButton"));
  ASSERT_TRUE(game.Until([&] { return count() == 0; })) << log.Text();
  EXPECT_EQ(Has("basic_scroll"), 3);
  EXPECT_EQ(Has("soft_currency"), 30000);
  EXPECT_EQ(Has("mystical_scroll"), 2);
}

TEST_F(StoreJourney, APurchaseThatFailsCostsNothingAndCanBeTriedAgain) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PresentStore("Gem", "lanterns");
  for (const char* fault : {"refuse:QxStore_PurchaseOfferRequest", "drop:QxStore_PurchaseOfferRequest"}) {
    realm.Disturb(realm::Fault::Parse(fault));
    Buy("basic_scrolls_5");
    EXPECT_EQ(Has("hard_currency"), 500) << fault;
    EXPECT_FALSE(ScreenDirector::Director().IsWaitingShieldActive()) << fault;
  }
  Buy("basic_scrolls_5");
  EXPECT_LT(Has("hard_currency"), 500);
}

TEST_F(StoreJourney, PurchasesArriveOnceEvenIfTheConnectionBreaks) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PresentStore("Gem", "gems");
  const auto payment = [] { return CorvaneScreenDirector::Director().CurrentSystemDialog(); };
  const auto toPayment = [&] {
    ASSERT_TRUE(game.Until([&] { return CellOf("starglass_500"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(engine::Touch::ClickOn(CellOf("starglass_500")->Object()));
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("offerPurchaseButton"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("offerPurchaseButton"));
    ASSERT_TRUE(game.Until(payment)) << log.Text();
    game.driver.RunFor(1);
  };
  const auto count = [] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers(); };

  toPayment();
  payment()->DialogDidCancel();
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  EXPECT_FALSE(ScreenDirector::Director().IsWaitingShieldActive());

  toPayment();
  payment()->DialogDidConfirm();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  EXPECT_EQ(count(), 1);
  ScreenDirector::Director().PopAllDialogs();

  realm.Disturb(realm::Fault::Parse("garble:QxInAppPurchases_ProcessPurchaseWithReceiptMessage"));  // but granted
  realm.Disturb(realm::Fault::Parse("hangup:QxInAppPurchases_ProcessPurchaseWithReceiptMessage"));
  toPayment();
  payment()->DialogDidConfirm();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "You have paid. The goods will arrive soon.");
  EXPECT_EQ(count(), 2);
  EXPECT_NE(engine::Preferences::GetString("open_purchases"), "{}");
  ScreenDirector::Director().PopAllDialogs();
  EXPECT_TRUE(game.Until([] { return engine::Preferences::GetString("open_purchases") == "{}"; })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(realm.Posted("/tracker/TrackUserDeposit").size(), 2u);
  EXPECT_EQ(count(), 2);
}

TEST(UnconfirmedPurchaseJourney, WaitsForItsBuyer) {
  const LogLines log;
  const engine::TemporaryFolder device;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"heroes": [{"key": "knight_fire"}]})"}};
  realm.Disturb(realm::Fault::Parse("drop:QxInAppPurchases_ProcessPurchaseWithReceiptMessage"));
  const auto begin = [&](std::optional<Game>& game) {
    game.emplace(realm.LaunchRoot(), device.Path());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(2);
  };
  const auto count = [] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers(); };
  std::optional<Game> game;
  begin(game);
  LocalPlayer().Get<InAppPurchasesManager>().PerformInAppPurchaseWithResult(
      *LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID("starglass_500"), QxStore_PurchaseContext::Store,
      [](auto, const auto&) {});
  game->driver.RunFor(1);
  CorvaneScreenDirector::Director().CurrentSystemDialog()->DialogDidConfirm();
  game->driver.RunFor(1);
  const std::string open = engine::Preferences::GetString("open_purchases");
  const QxGukey buyer = LocalPlayer().KesplayerGukey();
  const std::string identity = realm.WithPlayers([&](realm::Players& players) {
    return std::ranges::find(players, buyer, [](const auto& its) { return its.second->id; })->first;
  });
  const auto logInAs = [&](const QxGukey& id) {
    game.reset();
    realm.WithPlayers([&](realm::Players& players) { players.Move(identity, *players.Find(id)); });
    begin(game);
    ASSERT_EQ(LocalPlayer().KesplayerGukey(), id);
  };
  logInAs(realm.WithPlayers([](realm::Players& players) { return players.OfDevice("another device").id; }));
  game->driver.RunFor(30);
  EXPECT_EQ(count(), 0);
  EXPECT_EQ(engine::Preferences::GetString("open_purchases"), open);
  logInAs(buyer);
  EXPECT_TRUE(game->Until([&] { return count() == 1; })) << log.Text();
}

TEST_F(StoreJourney, APackThatWasBoughtIsSoldOut) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("DualOfferPopUp", [](DualStoreScreenController& dialog) {
    const auto& store = LocalPlayer().Get<StoreManager>();
    dialog.Init({*store.GetStoreOfferForOfferID("pack_welcome"), *store.GetStoreOfferForOfferID("welcome_pack")});
  });
  game.driver.RunFor(1);
  const auto pack = [&](const char* name) { return game.Front().Find("storePacks")->Find(name); };
  const auto price = [&](const char* name) { return pack(name)->Find("PriceText")->Get<engine::Text>()->GetText(); };
  ASSERT_TRUE(engine::Touch::ClickOn(*pack("second")->Find("PriceButton")));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); })) << log.Text();
  EXPECT_EQ(Has("hard_currency"), 250);
  ScreenDirector::Director().PopDialog();
  game.driver.RunFor(1);
  EXPECT_EQ(price("second"), "Sold out");
  EXPECT_EQ(price("first"), "$2.99");
}

TEST(InboxJourney, CanBeOpenedAgainAfterAFailedLoad) {
  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(),
       .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "vouchers": [{"brings": "5000 soft_currency"}]})"}};
  realm.Disturb(realm::Fault::Parse("drop:QxVoucher_VoucherDataRequest:2"));
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "The server did not answer.");
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  EXPECT_TRUE(game.Until([&] { return game.Front().Find("redeemButton"); })) << log.Text();
}

TEST(InboxJourney, OpenAllLeavesGiftsThatCannotBeOpenedYet) {
  const LogLines log;
  const realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "vouchers": [
                                {"boost": "MissionXPIncrease", "minutes": 60},
                                {"brings": "7 trophy", "waitsFor": "anniversary"}]})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto& vouchers = LocalPlayer().Get<VoucherManager>();
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("redeemButton"); })) << log.Text();
  game.driver.RunFor(0.5);
  const auto isTold = [] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); };
  ASSERT_TRUE(game.Tap("redeemAllButton"));
  ASSERT_TRUE(game.Until([&] { return vouchers.GetNumVouchers() == 1; })) << log.Text();
  EXPECT_FALSE(isTold()) << "the other one was opened";
  EXPECT_TRUE(LocalPlayer().perkManager.GetPerkModByTypeAndSource(QxAccount_PerkType::MissionXPIncrease,
                                                                  "voucher perk MissionXPIncrease"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("redeemAllButton"));
  EXPECT_TRUE(game.Until(isTold)) << log.Text();
}

TEST(InboxJourney, ARefusedGiftStaysInTheInbox) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(),
                      .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "vouchers": [{"brings": "7 trophy"}]})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto open = [&] {
    ScreenDirector::Director().PushDialogWithKey("Inbox");
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("redeemButton"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("redeemButton"));
    game.driver.RunFor(1);
  };
  realm.Disturb(realm::Fault::Parse("refuse:QxVoucher_RedeemRequest"));
  open();
  ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("trophy"), 0);
  open();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("trophy"), 7) << log.Text();
}

TEST(InboxJourney, AFullInventoryCanBeExtendedWhileClaiming) {
  const LogLines log;
  std::string bag;
  for (int i = 0; i < 120; ++i) bag += R"({"key": "speed_boots"}, )";
  const realm::Realm realm{{.content = Game::Content(),
                            .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "currencies": {"hard_currency": 100},
                                "vouchers": [{"brings": "power_weapon:3"}], "equipment": [)" +
                                         bag.substr(0, bag.size() - 2) + "]}"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto claim = [&](const char* opens) {
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("redeemButton"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("redeemButton"));
    ASSERT_TRUE(game.Until([&] { return ScreenDirector::Director().IsDialogActive(opens); })) << log.Text();
    game.driver.RunFor(0.5);
  };
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  claim("BuyInventoryCapacityDialog");
  ASSERT_TRUE(game.Tap("buy0Button")) << log.Text();
  ASSERT_TRUE(game.Until([] { return LocalPlayer().currency.getCurrency("hard_currency") == 75; })) << log.Text();
  game.driver.RunFor(1);
  while (ScreenDirector::Director().CurrentDialog()->ScreenKey() != "Inbox") ScreenDirector::Director().PopDialog();
  claim("ItemRewardDialog");
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers() == 0; })) << log.Text();
}

TEST(GiftJourney, AFreeOfferPopsUpOnceInTheOutpost) {
  const LogLines log;
  const realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"heroes": [{"key": "knight_fire"}], "accountXp": 42000})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Outpost");
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("PopupOffer"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("offerPurchaseButton"));
  ASSERT_TRUE(game.Until([] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers() == 1; })) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  EXPECT_FALSE(LocalPlayer().Get<ContextualOffers>().HandleContextualOfferScheduled());
}

}  // namespace
}  // namespace corvane

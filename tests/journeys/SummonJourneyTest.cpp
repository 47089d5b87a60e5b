#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "battle/units/Character.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "features/heroes/HeroViewer.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreOfferCell.h"
#include "features/store/StorePresenter.h"
#include "features/summon/SummonOffers.h"
#include "journeys/Game.h"
#include "protocol/hero.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct SummonJourney : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    ScreenDirector::Director().PushScreenWithKey("Summon");
    ASSERT_TRUE(game.Until([&] { return Has("summon10Button"); })) << log.Text();
    game.driver.RunFor(0.5);
  }
  bool Has(const char* part) { return game.Front().Find(part)->ActiveInTree(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(SummonJourney, FiveSummonedHeroesAreShownWeakestFirst) {
  const std::size_t before = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Tap("summon10Button"));
  ScreenDirector::Director().CurrentScreen()->OnBackButtonClicked();
  ASSERT_TRUE(ScreenDirector::Director().IsScreenActive("Summon")) << "the back key must not hide the new heroes";
  std::vector<std::shared_ptr<Character>> seen;
  const auto* viewer = game.Front().Find("heroViewer")->Get<HeroViewer>();
  ASSERT_TRUE(game.Until([&] {
    if (viewer->LoadedHero() && (seen.empty() || seen.back() != viewer->LoadedHero()))
      seen.push_back(viewer->LoadedHero());
    return Has("okButton");
  })) << log.Text();
  EXPECT_EQ(seen.size(), 5u);
  EXPECT_TRUE(std::ranges::is_sorted(seen, {}, [](const auto& hero) { return hero->Stars; }));
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), before + 5);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("basic_scroll"), 0);

  // Back at the offers, there is nothing left to pay with.
  ASSERT_TRUE(game.Tap("okButton"));
  EXPECT_TRUE(Has("undeadSummon1Button"));
  EXPECT_FALSE(Has("summon1Button"));
}

TEST_F(SummonJourney, ARefusedSummonIsReportedAndCanBeRepeated) {
  realm.Disturb(realm::Fault::Parse("refuse:QxStore_PurchaseOfferRequest"));
  ASSERT_TRUE(game.Tap("summon1Button"));
  ASSERT_TRUE(game.SeesDialog());
  ScreenDirector::Director().PopAllDialogs();
  ASSERT_TRUE(game.Until([&] { return Has("summon1Button"); }));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("summon1Button"));
  EXPECT_TRUE(game.Until([&] { return Has("okButton"); })) << log.Text();
}

TEST_F(SummonJourney, TheOfferReturnsIfThePlayerWantsNoMoreRoom) {
  ASSERT_TRUE(game.Tap("summon1Button"));
  ASSERT_TRUE(game.Until([&] { return Has("okButton"); })) << log.Text();
  const InventoryData& room = LocalPlayer().GetInventoryData();
  const auto free = [&] {
    return room.GetInventoryLimit(QxItem_InventoryType::HeroRegular) -
           room.GetCurrentNumItems(QxItem_InventoryType::HeroRegular);
  };
  realm.WithPlayers([&](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    const QxItem_HeroItem hero = player.heroes.front();
    for (int i = free(); i > 0; --i) player.Add(hero);
  });
  ASSERT_TRUE(game.Until([&] { return free() == 0; })) << log.Text();
  ASSERT_TRUE(game.Tap("summon1Button"));
  ASSERT_TRUE(game.SeesDialog());
  engine::Touch::Press(engine::Key::Back);
  game.driver.RunFor(1);
  EXPECT_FALSE(Has("okButton")) << "the last results are no longer shown";
  EXPECT_TRUE(Has("summon1Button"));
  EXPECT_TRUE(Has("carousel"));
}

TEST_F(SummonJourney, AnotherScreenAboveASummonDoesNotBlockIt) {
  realm.Disturb(realm::Fault::Parse("delay=1:QxStore_PurchaseOfferRequest"));
  ASSERT_TRUE(game.Tap("summon1Button"));
  ScreenDirector::Director().PushScreenWithKey("Equipment");
  game.driver.RunFor(3);
  ScreenDirector::Director().PopScreen();
  ASSERT_TRUE(game.Until([&] { return Has("summon1Button"); })) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("summon1Button")) << log.Text();
  EXPECT_TRUE(game.Until([&] { return Has("okButton"); })) << log.Text();
}

TEST_F(SummonJourney, ALostAnswerTellsThePlayerWhereToLook) {
  realm.Disturb(realm::Fault::Parse("hangup=done:QxStore_PurchaseOfferRequest"));
  ASSERT_TRUE(game.Tap("summon1Button"));
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "The connection was lost. Check your heroes to see whether somebody came.");
  game.driver.RunFor(5);  // the line is back
  EXPECT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(Has("summon1Button")) << log.Text();
}

TEST_F(SummonJourney, PlayersMayLeaveIfTheConnectionDoesNotComeBack) {
  realm.DelayWeb("/launch/", 1e6);
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  ASSERT_TRUE(game.Tap("summon1Button"));
  game.driver.RunFor(20);
  EXPECT_TRUE(engine::Scene::Current().Find("NetworkNotice")->Find("leaveButton")->ActiveInTree()) << log.Text();
}

TEST_F(SummonJourney, NoOtherOfferCanBeChosenDuringASummonEvenIfTheStoreChanges) {
  const auto canChoose = [&] {
    bool can = false;
    game.Front().ForEachInChildren<SummonButtonOffer>(
        [&](SummonButtonOffer& offer) { can |= offer.Button().CanBeUsed(); });
    return can;
  };
  ASSERT_TRUE(canChoose());
  ASSERT_TRUE(game.Tap("summon1Button"));
  EventManager::Fire(StoreManager::Updated());
  EXPECT_FALSE(canChoose()) << "the results would disappear and the screen would wait for them forever";
  ASSERT_TRUE(game.Until([&] { return Has("okButton"); })) << log.Text();
  EXPECT_TRUE(canChoose());
}

TEST_F(SummonJourney, ASummonUpdatesTheStore) {
  const auto& store = LocalPlayer().Get<StoreManager>();
  ASSERT_TRUE(store.CanRedeemLimitedOffer("gift_lantern"));
  game.Front()
      .Find("itemsPanel")
      ->Get<SummonScreen_ItemsPanel>()
      ->SetSummonOfferId("gift_lantern", QxItem_InventoryType::Hero, false, true);
  EXPECT_TRUE(game.Until([&] { return !store.CanRedeemLimitedOffer("gift_lantern"); })) << log.Text();
}

TEST(TreasureVaultJourney, CountsStoredPieces) {
  const LogLines log;
  const realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"accountXp": 42000,
      "currencies": {"artifact_core": 2}, "heroes": [{"key": "knight_fire"}]})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("ArtifactSummon");
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("summon1Button")->ActiveInTree(); })) << log.Text();
  const std::string before = game.Reads("equipmentCountText");
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("summon1Button"));
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("convertToDustButton")->ActiveInTree(); })) << log.Text();
  EXPECT_NE(game.Reads("equipmentCountText"), before);
  ASSERT_TRUE(game.Tap("convertToDustButton"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("equipmentCountText"), before) << log.Text();
}

TEST(ShardsJourney, EnoughShardsSummonTheirHero) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"currencies": {"shard_kitewing_nature": 40,
      "shard_friends_currency": 25, "shard_hero_rank_wildcard_mythic": 9}, "heroes": [{"key": "knight_fire"}]})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("Summon");
  const auto has = [&](const char* part) { return game.Front().Find(part)->ActiveInTree(); };
  ASSERT_TRUE(game.Until([&] { return has("shardButton"); })) << log.Text();
  game.driver.RunFor(0.5);
  const auto lookAtShards = [&] {
    ASSERT_TRUE(game.Tap("shardButton"));
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(0.5);
  };
  lookAtShards();
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(0.5);
  EXPECT_TRUE(has("undeadSummon1Button")) << "the lantern from before is chosen again";
  lookAtShards();
  EXPECT_EQ(game.Reads("quantityText"), "40/40");
  ASSERT_TRUE(game.Tap("selectButton"));
  ASSERT_TRUE(game.Until([&] { return has("okButton"); })) << log.Text();
  EXPECT_EQ(LocalPlayer().getAllHeroes().back()->BaseXMLName, "kitewing_nature");
  ASSERT_TRUE(game.Tap("okButton"));
  game.driver.RunFor(0.5);
  lookAtShards();
  EXPECT_EQ(game.Reads("quantityText"), "25/25") << "Friendship Ribbons call a hero, too";
  ASSERT_TRUE(game.Tap("selectButton"));
  ASSERT_TRUE(game.Until([&] { return has("okButton"); })) << log.Text();
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), 3u);
  ASSERT_TRUE(game.Tap("okButton"));
  game.driver.RunFor(0.5);
  EXPECT_FALSE(has("shardButton")) << "the remaining shards are too few";
}

TEST(EncoreJourney, AnotherLanternIsOfferedOnceADayAfterASummon) {
  const LogLines log;
  const realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"accountXp": 42000, "heroes": [{"key": "knight_fire"}],
                                             "currencies": {"basic_scroll": 2, "hard_currency": 100}})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector& director = ScreenDirector::Director();
  director.PushScreenWithKey("Summon");
  const auto has = [&](const char* part) { return director.CurrentScreen()->Object().Find(part)->ActiveInTree(); };
  const auto callHero = [&] {
    ASSERT_TRUE(game.Until([&] { return has("summon1Button"); })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("summon1Button"));
    ASSERT_TRUE(game.Until([&] { return has("okButton") || director.CurrentDialog(); })) << log.Text();
    game.driver.RunFor(1);
    EXPECT_FALSE(director.CurrentDialog()) << "nothing may cover the summoned hero";
    game.driver.RunFor(2);
  };
  callHero();
  ASSERT_TRUE(director.IsDialogActive("PopupOffer")) << log.Text();
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "says where to buy it later";
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("okButton"));
  callHero();
  EXPECT_FALSE(director.CurrentDialog());

  PresentStore("Gem", "lanterns");
  EXPECT_TRUE(game.Until([&] {
    bool isThere = false;
    game.Front().ForEachInChildren<StoreOfferCell>(
        [&](StoreOfferCell& cell) { isThere |= cell.Offer().offerID == "lantern_encore"; });
    return isThere;
  })) << log.Text();
}

}  // namespace
}  // namespace corvane

#include "protocol/store.h"

#include "foundation/Clock.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "protocol/inapppurchases.h"
#include "protocol/inventory.h"
#include "realm/RealmTest.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

class StoreTest : public RealmTest {
 protected:
  template <class Action>
  auto With(Action action) {
    return realm.WithPlayers([&](Players& players) { return action(players.OfDevice("device")); });
  }
  std::unique_ptr<QxStore_PurchaseOfferResponse> Buy(RawClient& client, const std::string& offer) {
    QxStore_PurchaseOfferRequest ask;
    ask.offerID = offer;
    return client.Ask<QxStore_PurchaseOfferResponse>(ask);
  }
};

TEST_F(StoreTest, SellsEveryOfferItShows) {
  RawClient client = Player();
  QxStore_AvailableOffersRequest ask;
  const auto catalogue = client.Ask<QxStore_AvailableOffersResponse>(ask);
  ASSERT_EQ(catalogue->shopLayouts.at(0).shopKey, "Gem");
  for (const QxStore_ShopLayout& shop : catalogue->shopLayouts)
    EXPECT_FALSE(shop.categoryLayouts.at(0).offerIDs.empty()) << shop.shopKey;
  With([](class Player& player) {
    for (const char* money : {"hard_currency", "soft_currency", "guild_currency", "enchanted_ice_currency"})
      player.Earn(money, 100'000);
  });
  for (const auto& category : catalogue->shopLayouts[0].categoryLayouts)
    for (const std::string& offer : category.offerIDs)
      EXPECT_EQ(Buy(client, offer)->success, category.categoryKey != "gems" && offer != "pack_welcome")
          << offer;  // those cost real money

  const auto summoned = Buy(client, "summon_basic_scroll");
  ASSERT_EQ(summoned->rewards.heroRewards.size(), 1);
  EXPECT_EQ(With([](class Player& player) { return player.heroes.back().heroKey; }),
            summoned->rewards.heroRewards[0].heroKey);
  EXPECT_EQ(Buy(client, "summon_shard_kitewing_nature")->failReasonStr, "store_insufficient_currency");
  EXPECT_FALSE(Buy(client, "no_such_offer")->success);

  // Inventory space must be bought in order.
  EXPECT_FALSE(Buy(client, "jewel_inventory_2")->success);
  EXPECT_TRUE(Buy(client, "jewel_inventory_1")->success);
  EXPECT_TRUE(Buy(client, "jewel_inventory_2")->success);
}

TEST_F(StoreTest, AReceiptDeliversOnceEvenIfAnotherPlayerSendsItToo) {
  QxInAppPurchases_ProcessPurchaseWithReceiptMessage ask;
  ask.productID = "game.corvane.starglass_500";
  ask.transactionID = "1";
  ask.receipt = ask.productID + "|1";
  for (const char* device : {"device", "device", "another device"}) {
    RawClient client = Player(device);
    EXPECT_TRUE(client.Ask<QxInAppPurchases_PurchaseValidatedWithResult>(ask)->success);
  }
  const auto letters = [this](const char* device) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice(device).Of<Vouchers>().size(); });
  };
  EXPECT_EQ(letters("device"), letters("another device") + 1);
}

TEST_F(StoreTest, PurchasesWaitForYearsInTheInboxAndOffersAreMarkedForAWeek) {
  RawClient client = Player();
  const auto marked = [&] {
    QxStore_AvailableOffersRequest ask;
    const auto offers = client.Ask<QxStore_AvailableOffersResponse>(ask)->offers;
    return std::ranges::count(offers, true, &QxStore_OfferItem::showBadge);
  };
  EXPECT_GT(marked(), 0);
  QxStore_PurchaseOfferRequest buy;
  buy.offerID = "marks_found";
  buy.transactionType = QxItem_TransactionType::StoreOffer;
  ASSERT_TRUE(client.Ask(buy)->success);
  EXPECT_GT(With([](class Player& player) { return player.Of<Vouchers>().back().record.expirationTime; }),
            Now() + TimeSpan::FromDays(365));
  Clock::Skip(TimeSpan::FromDays(8));
  EXPECT_EQ(marked(), 0);
}

TEST_F(StoreTest, LettersWaitForTheNextLoginAndThenForAMonth) {
  const auto letters = [this] { return With([](class Player& player) { return player.Of<Vouchers>().size(); }); };
  const std::size_t gifts = letters();
  Clock::Skip(TimeSpan::FromDays(90));
  RawClient client = Player();
  QxVoucher_VoucherDataRequest ask;
  client.Ask(ask);
  EXPECT_EQ(letters(), gifts);
  Clock::Skip(TimeSpan::FromDays(31));
  client.Ask(ask);
  EXPECT_EQ(letters(), 0);
}

TEST_F(StoreTest, HeroesCalledByShardsCountForQuests) {
  RawClient client = Player();
  const auto called = [&] {
    return With([](class Player& player) { return player.Of<QuestLog>().quests["achievement_heroes_10"].count; });
  };
  With([](class Player& player) { player.Earn("shard_kitewing_nature", 40); });
  ASSERT_TRUE(Buy(client, "summon_shard_kitewing_nature")->success);
  EXPECT_EQ(called(), 1);
}

TEST_F(StoreTest, LimitedOffersReturnOnTime) {
  RawClient client = Player();
  With([](class Player& player) { player.Earn("hard_currency", 1000); });
  const auto end = [](const QxStore_PurchaseOfferResponse& answer) {
    const auto& task = answer.updatedOffersMessage.limitedOffersUpdated.at(0).refreshTask;
    return task.isNull ? DateTime() : task.endTime;
  };
  EXPECT_FALSE(end(*Buy(client, "energy_daily")).IsSet()) << "there is one more today";
  EXPECT_EQ(end(*Buy(client, "energy_daily")), Now().Date() + TimeSpan::FromDays(1));
  const DateTime nextMarks = end(*Buy(client, "marks_found"));
  EXPECT_GT(nextMarks, Now());
  EXPECT_LE(nextMarks, Now() + TimeSpan::FromHours(8));
  EXPECT_EQ(end(*Buy(client, "mystical_scroll_weekly")).Weekday(), DayOfWeek::Monday);
  EXPECT_FALSE(Buy(client, "marks_found")->success);
  Clock::Skip(TimeSpan::FromHours(8));
  EXPECT_TRUE(Buy(client, "marks_found")->success);
  Clock::Skip(TimeSpan::FromDays(7));
  for (const char* offer : {"energy_daily", "mystical_scroll_weekly"}) EXPECT_TRUE(Buy(client, offer)->success);
}

TEST_F(StoreTest, ReducedOffersWouldCostTheirFormerPriceSingly) {
  const std::vector<Offer> offers = With([](class Player& player) { return OffersOf(player.Data()); });
  const auto isPaidInGems = [](const std::vector<QxCurrency_Pair>& price) {
    return price.size() == 1 && price[0].currencyKey == "hard_currency" && price[0].currencyAmount > 0;
  };
  /// Returns the price of the reward in the smallest offer that can always be bought.
  const auto singly = [&](const Reward& reward) {
    double dearest = 0;
    for (const Offer& offer : offers)
      if (const auto brings = ReadRewards(offer.brings);
          isPaidInGems(offer.price) && offer.maxRedeems == 0 && brings.size() == 1 && brings[0].key == reward.key)
        dearest = std::max(dearest, static_cast<double>(offer.price[0].currencyAmount) / brings[0].quantity);
    return dearest * reward.quantity;
  };
  for (const Offer& offer : offers) {
    if (!isPaidInGems(offer.originalPrice)) continue;
    double worth = 0;
    for (const Reward& reward : ReadRewards(offer.brings)) worth += singly(reward);
    EXPECT_GE(worth, offer.originalPrice[0].currencyAmount) << offer.id;
  }
}

TEST_F(StoreTest, PlayersDrawDifferentHeroes) {
  const auto lots = [&](const char* device) {
    return realm.WithPlayers([&](Players& players) {
      std::vector<std::size_t> drawn(10);
      for (std::size_t& lot : drawn) lot = players.OfDevice(device).Draw(6);
      return drawn;
    });
  };
  EXPECT_NE(lots("one"), lots("two"));
}

TEST_F(StoreTest, HeroesAreTrainedAndEvolvedWithOthers) {
  RawClient client = Player();
  QxHero_FusionRequest train;
  train.targetHeroId = With([](class Player& player) { return player.heroes[0].uniqueID; });  // a fire hero
  train.heroIds = {With([](class Player& player) { return player.heroes[5].uniqueID; })};     // a fire wisp
  const auto trained = client.Ask<QxHero_FusionResponse>(train);
  // Twelve times 420 for a two-star wisp at its highest level, and half as much again for the same element.
  EXPECT_EQ(trained->totalXP, 7560);
  EXPECT_FALSE(client.Ask(train)->success);  // it is used up

  QxHero_EvolveRequest evolve;
  evolve.targetHeroId = train.targetHeroId;
  evolve.heroIds = With([](class Player& player) {
    return std::vector{player.heroes[1].uniqueID, player.heroes[2].uniqueID, player.heroes[3].uniqueID};
  });
  EXPECT_FALSE(client.Ask(evolve)->success);  // the hero is below its highest level
  With([](class Player& player) { player.heroes[0].xp = HeroXp(player.Data(), 3, 30); });
  QxHero_EvolveRequest withWisp = evolve;
  withWisp.heroIds[0] = With([](class Player& player) {
    player.heroes.back().stars = 3;
    return player.heroes.back().uniqueID;
  });
  EXPECT_FALSE(client.Ask(withWisp)->success) << "wisps cannot replace heroes";
  EXPECT_TRUE(client.Ask(evolve)->success);
  EXPECT_EQ(With([](class Player& player) { return player.heroes[0].stars; }), 4);
  EXPECT_FALSE(client.Ask(evolve)->success);
}

TEST_F(StoreTest, TheCollectionRemembersHeroesWhoAreSoonGone) {
  RawClient client = Player();
  const auto collection = [&] {
    QxHero_GetHeroCollectionRequest ask;
    return *client.Ask<QxHero_GetHeroCollectionResponse>(ask);
  };
  EXPECT_EQ(collection().unseenHeroCollectionString, "") << "the first heroes are not new";
  With([](class Player& player) {
    for (const auto& [key, currency] : player.Data().currencyData) player.Earn(key, 10'000);
  });
  QxHero_AscendStatRequest ascend;
  ascend.heroId = Buy(client, "summon_shard_kitewing_nature")->rewards.heroRewards.at(0).uniqueID;
  ASSERT_TRUE(client.Ask(ascend)->success);
  With([&](class Player& player) { player.Remove({ascend.heroId}); });
  const auto after = collection();
  for (const std::string& names : {after.heroCollectionString, after.unseenHeroCollectionString})
    EXPECT_NE(names.find(",kitewing_nature,kitewing_nature_a,"), std::string::npos) << names;
}

}  // namespace
}  // namespace corvane::realm

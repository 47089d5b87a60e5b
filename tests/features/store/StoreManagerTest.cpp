/*
 * Tests a catalogue of offers that a scripted server sends: how it is requested, searched, changed
 * by pushed messages, sold from and turned into texts. Most tests build a response from small
 * offers and hand it to Load, which plays the server's side until the store has taken it in. After
 * that the tests ask the store directly, often moving the client clock first, because limits,
 * contextual offers and refresh periods depend on it. Callback results are collected as letters in
 * a string, so one comparison checks both their number and their order.
 */
#include "features/store/StoreManager.h"

#include "account/ServerTest.h"
#include "account/events.h"
#include "features/store/OfferTexts.h"
#include "foundation/Numbers.h"
#include "ui/Words.h"

namespace corvane {
namespace {

// An offer without price pairs is a free one. Other fields keep their defaults, and tests set them
// by index after building the catalogue.
QxStore_OfferItem Offer(std::string id, std::vector<std::pair<const char*, std::int64_t>> price = {}) {
  QxStore_OfferItem offer;
  offer.offerID = std::move(id);
  for (const auto& [currency, amount] : price) {
    QxCurrency_Pair& pair = offer.price.currencyPairs.emplace_back();
    pair.currencyKey = currency;
    pair.currencyAmount = amount;
  }
  return offer;
}
// The first id names the contextual offer itself, the second the store offer that it promotes.
QxStore_ContextualOffer Contextual(std::string id, std::string offerID) {
  QxStore_ContextualOffer its;
  its.contextualOfferID = std::move(id);
  its.contextualOfferOfferID = std::move(offerID);
  return its;
}

class StoreManagerTest : public ServerTest {
 protected:
  StoreManagerTest() {
    features = {FeatureManager::Make<StoreManager>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
  }
  StoreManager& store() { return account().Get<StoreManager>(); }
  using Catalogue = QxStore_AvailableOffersResponse;
  // Plays one complete round of request and answer. The step lets the request reach the server
  // before Answer looks for it, and the wait is needed because the response is only handled on
  // later steps.
  void Load(Catalogue catalogue, bool success = true) {
    // If a reload is already under way, this round answers that one. Tests rely on it to complete
    // requests that the store has started by itself.
    if (!store().IsUpdating()) store().RequestOffers();
    driver.Step();
    Answer<QxStore_AvailableOffersRequest>(std::move(catalogue), success);
    StepUntil([this] { return !store().IsUpdating(); });
  }
};

// Three callbacks are registered, but only two responses are sent. The first one answers "a" and
// "b"; the request made inside the first callback has to wait for the second.
TEST_F(StoreManagerTest, AllCallersShareOneCatalogueRequest) {
  std::string told;
  store().RequestOffers([&](bool success) {
    told += success ? 'a' : '!';
    store().RequestOffers([&](bool again) { told += again ? 'c' : '!'; });  // answered by the next response
  });
  store().RequestOffers([&](bool success) { told += success ? 'b' : '!'; });
  driver.Step();
  Answer<QxStore_AvailableOffersRequest>(Catalogue());
  StepUntil([&] { return told == "ab"; });
  // The nested callback receives this refusal and adds "!". Had it been served by the first
  // response, a "c" would have appeared earlier.
  Load({}, false);
  EXPECT_EQ(told, "ab!");
}

TEST_F(StoreManagerTest, FindsOffersProductsAndShops) {
  Catalogue catalogue;
  // With this suffix, the contextual offer for "pack" must be found when asked for "pack_x".
  catalogue.iapProductIDSuffix = "_x";
  catalogue.offers = {Offer("gems"), Offer("gems", {{"soft_currency", 1}}), Offer("pack_x")};
  catalogue.offers[2].iapProductID = "product";
  catalogue.contextualOffers = {Contextual("c1", "pack"), Contextual("c2", "gems")};
  // Both layouts use the key "main" and list the categories all, all and new, all. The shop found
  // for that key must have 2 entries, not 4.
  for (const char* category : {"all", "new"}) {
    QxStore_ShopLayout& shop = catalogue.shopLayouts.emplace_back();
    shop.shopKey = "main";
    for (const char* key : {category, "all"}) shop.categoryLayouts.emplace_back().categoryKey = key;
  }
  Load(catalogue);
  EXPECT_TRUE(store().GetStoreOfferForOfferID("gems")->price.currencyPairs.empty());  // the first one
  EXPECT_EQ(store().GetStoreOfferForIAPProductID("product")->offerID, "pack_x");
  EXPECT_EQ(store().GetContextualOfferForOfferID("pack_x")->contextualOfferID, "c1");
  EXPECT_EQ(store().GetContextualOfferForOfferID("gems")->contextualOfferID, "c2");
  EXPECT_EQ(store().GetShopForShopKey("main")->size(), 2u);
  EXPECT_FALSE(store().GetShopForShopKey("other"));
  EXPECT_TRUE(log.Contain("Unable to find Shop for ShopKey: other"));

  Load({}, false);  // a refusal does not empty the shop
  EXPECT_TRUE(store().HasAvailableOffers());

  QxStore_OffersUpdatedMessage update;
  // A known offer is replaced in place: "gems" had no price and now has one currency pair. No
  // reload is needed for that.
  update.offersUpdated = {Offer("gems", {{"soft_currency", 7}})};
  update.contextualOffersUpdated = {Contextual("c3", "gems")};
  store().HandleStoreOffersUpdatedMessage(update);
  EXPECT_EQ(store().GetStoreOfferForOfferID("gems")->price.currencyPairs.size(), 1u);
  // The update does not add a contextual offer that the catalogue lacks.
  EXPECT_FALSE(store().GetContextualOfferByID("c3"));
  EXPECT_FALSE(store().IsUpdating());
  // An offer with an unknown id is not added either, but starts a reload.
  update.offersUpdated = {Offer("fresh")};
  store().HandleStoreOffersUpdatedMessage(update);
  EXPECT_TRUE(store().IsUpdating());  // to learn which shop it belongs to
  EXPECT_FALSE(store().GetStoreOfferForOfferID("fresh", true));
}

// Covers three separate questions: how often the player can pay for an offer, how many purchases
// its limit leaves, and whether it may be bought now.
TEST_F(StoreManagerTest, KnowsWhichOffersCanBeBought) {
  account().currency.alterCurrency("soft_currency", 149);
  // Far more than 32 bits hold, so the count for "cheap" must be capped at INT32_MAX instead of
  // wrapping around.
  account().currency.alterCurrency("hard_currency", 5'000'000'000'000);
  Catalogue catalogue;
  catalogue.offers = {Offer("free"), Offer("cheap", {{"hard_currency", 1}}),
                      Offer("both", {{"hard_currency", 1}, {"soft_currency", 50}}), Offer("limited"), Offer("pop_up")};
  catalogue.offers[3].maxNumPurchases = 3;
  catalogue.offers[4].isContextual = true;
  catalogue.contextualOffers = {Contextual("c", "pop_up")};
  catalogue.contextualOffers[0].startTime = noon - TimeSpan::FromHours(1);
  catalogue.contextualOffers[0].endTime = noon + TimeSpan::FromHours(1);
  QxStore_LimitedOffer& count = catalogue.limitedOffers.emplace_back();
  count.offerGroup = "limited";
  count.redeems = 2;
  count.refreshTask.endTime = noon + TimeSpan::FromHours(2);
  Load(catalogue);
  // The scarcest currency decides: "both" costs 50 soft currency, and 149 / 50 gives 2 whole
  // purchases, however much hard currency there is. Free and unknown offers have no price to run
  // out of, so they give the maximum.
  const std::pair<const char*, std::int32_t> times[] = {
      {"free", INT32_MAX}, {"unknown", INT32_MAX}, {"cheap", INT32_MAX}, {"both", 2}};
  for (const auto& [id, expected] : times)
    EXPECT_EQ(store().GetNumberOfTimesStoreOfferCanBeAfforded(id), expected) << id;

  // A limit of 3 less 2 redeems leaves 1. The count is tied to the offer by its offerGroup, which
  // holds the offer's id.
  EXPECT_EQ(store().GetRedeemsRemainingForLimitedOffer("limited"), 1);
  EXPECT_TRUE(store().IsStoreOfferPurchasable("limited"));
  // This answer follows the refresh time and not the count: it is false although one purchase
  // remains, and turns true once the period has ended.
  EXPECT_FALSE(store().CanRedeemLimitedOffer("limited"));
  EXPECT_TRUE(store().IsStoreOfferPurchasable("pop_up"));
  EXPECT_FALSE(store().IsStoreOfferPurchasable("unknown", true));
  // Three hours past noon lies behind both the end of the limit's period, at two hours, and the
  // end of the contextual offer, at one.
  ClientTime::Set(noon + TimeSpan::FromHours(3));
  EXPECT_TRUE(store().CanRedeemLimitedOffer("limited"));
  // The expired contextual offer can still be found, but its store offer can no longer be bought.
  EXPECT_TRUE(store().HasContextualOfferForOfferID("pop_up"));
  EXPECT_FALSE(store().IsStoreOfferPurchasable("pop_up"));
}

TEST_F(StoreManagerTest, SellsForInGameCurrencies) {
  std::string told;
  // A null response gives "-", a successful one "+" and a refused one "!".
  const auto tell = [&](const auto* response) { told += !response ? '-' : response->success ? '+' : '!'; };
  // The subscription must be kept in a variable for as long as the signals should be heard.
  const Subscription counted = EventManager::Listen<TutorialSignal>([&](const auto& its) { told += its.text; });
  store().RequestPurchaseWithOfferId("gems", true, tell);
  EXPECT_EQ(told, "-");  // no offers are loaded yet

  Catalogue catalogue;
  catalogue.offers = {Offer("gems")};
  catalogue.offers[0].refreshClientStoreOnPurchase = true;
  Load(catalogue);
  store().RequestPurchaseWithOfferId("gems", true, tell);
  driver.Step();
  const auto request = Answer<QxStore_PurchaseOfferRequest>(QxStore_PurchaseOfferResponse(), false);
  EXPECT_EQ(request.transactionType, QxItem_TransactionType::StoreOfferContextual);
  // Joining both fields checks them at once: each has to hold the offer's id.
  EXPECT_EQ(request.offerID + request.customTelemetryContext, "gemsgems");
  // The signal with the offer's id comes before the callback hears of the refusal.
  StepUntil([&] { return told == "-gems!"; });
  // Handled directly, without a server message; the flag set on the offer above is what makes this
  // start a reload.
  store().HandleOfferPurchased(*store().GetStoreOfferForOfferID("gems"));
  EXPECT_TRUE(store().IsUpdating());
}

TEST_F(StoreManagerTest, OffersAreShownWithTheirPrices) {
  // The amount does not fit into 32 bits. No words are set in this test, so the texts come out as
  // their keys.
  QxStore_OfferItem offer = Offer("a", {{"soft_currency", 5'000'000'000}});
  EXPECT_EQ(GetCurrencyPriceStringForOffer(offer), "store_purchases_price");
  EXPECT_EQ(GetCurrencyPriceStringForOffer(Offer("b")), "store_purchases_label_free");
  // A currency that is not known gives a question mark instead of a price.
  EXPECT_EQ(GetCurrencyPriceStringForOffer(Offer("c", {{"nothing", 1}})), "?");
  EXPECT_EQ(GetOriginalPrice(offer), -1);
  offer.originalPrice = Offer("d", {{"soft_currency", 9}}).price;
  EXPECT_EQ(GetOriginalPrice(offer), 9);
  EXPECT_EQ(GetOriginalPriceForIAP(4.99f, "USD", offer), "");
  // At half price, 4.99 comes from 4.99 / 0.5 = 9.98, which is shown rounded as 10. Without a sale
  // amount there is no original price to show.
  offer.saleAmount = 0.5f;
  EXPECT_EQ(GetOriginalPriceForIAP(4.99f, "USD", offer), "$10");
  EXPECT_EQ(GetOriginalPriceForIAP(4.99f, "SEK", offer), "10");
  // The part before the slash names the bundle, with "atlas-" in front, and the rest names the
  // image. Without a slash the whole string is the image.
  offer.displayImage = "items/gem_pack";
  EXPECT_EQ(GetBundleNameForStoreOffer(offer), "atlas-items");
  EXPECT_EQ(GetImageNameForStoreOfferImageString(offer.displayImage), "gem_pack");
  EXPECT_EQ(GetImageNameForStoreOfferImageString("gem"), "gem");
}

// The limit is 3 in every case and only the period in seconds changes. Half a day reads "3 in 12
// hours", or closely 3 * 86400 / 43200 = 6 a day; two days would give 1.5 a day and so keep their
// own wording. A period of 4e8 seconds, over 4,600 days, counts as never refreshing, just like
// zero.
TEST_F(StoreManagerTest, LimitsAreDescribedByTheirPeriod) {
  const struct {
    float period;
    const char *text, *closely;
  } cases[] = {{0, "exclusive", "exclusive"},  // must not divide by zero
               {43200, "3 in 12 hours", "6 a day"},
               {86400, "3 a day", "3 a day"},
               {172800, "3 in 2 days", "3 in 2 days"},
               {4e8f, "exclusive", "exclusive"}};
  SpeakWords({{"store_purchases_exclusive_plural", "exclusive"},
              {"store_purchases_per_day", "{0} a day"},
              {"store_purchases_per_hour", "{0} in {1} hours"},
              {"store_purchases_per_day_plural", "{0} in {1} days"}});
  for (const auto& c : cases) {
    Catalogue catalogue;
    catalogue.offers = {Offer("a")};
    catalogue.offers[0].maxNumPurchases = 3;
    catalogue.offers[0].refreshDurationSeconds = c.period;
    Load(catalogue);
    EXPECT_EQ(GetLimitText(*store().GetStoreOfferForOfferID("a")), c.text);
    EXPECT_EQ(GetLimitText(*store().GetStoreOfferForOfferID("a"), true), c.closely);
  }
}

// Each offer is sold out and its period ends in an hour. Asking for the refresh text has a side
// effect: it starts a reload once that period is over.
TEST_F(StoreManagerTest, AnExpiredPeriodReloadsTheCatalogueOnceAMinute) {
  Catalogue catalogue;
  catalogue.offers = {Offer("a"), Offer("daily")};
  catalogue.offers[1].refreshType = QxStore_OfferRefreshType::daily;
  for (QxStore_OfferItem& offer : catalogue.offers) {
    offer.maxNumPurchases = 1;
    QxStore_LimitedOffer& count = catalogue.limitedOffers.emplace_back();
    count.offerGroup = offer.offerID;
    count.redeems = 1;
    count.refreshTask.endTime = ClientTime::CurrentTime() + TimeSpan::FromHours(1);
  }
  Load(catalogue);
  const auto asks = [&](const char* id) {
    GetRefreshTimeText(*store().GetStoreOfferForOfferID(id));
    return store().IsUpdating();
  };
  for (const char* id : {"a", "daily"}) EXPECT_FALSE(asks(id)) << id;
  ClientTime::Set(ClientTime::CurrentTime() + TimeSpan::FromHours(2));
  for (const char* id : {"a", "daily"}) {
    EXPECT_TRUE(asks(id)) << id;
    // The answer still holds the old end time, so asking again at once must not start another
    // reload, or the store would keep requesting without end. The pause after "a" does not hold
    // back "daily".
    Load(catalogue);  // unchanged
    EXPECT_FALSE(asks(id)) << id;
  }
  ClientTime::Set(ClientTime::CurrentTime() + TimeSpan::FromMinutes(2));
  EXPECT_TRUE(asks("a"));
}

// The expected hours show that resets happen at 05:00, and that a reset happening right now counts
// as past.
TEST_F(StoreManagerTest, OffersRefreshDailyWeeklyOrMonthly) {
  using Type = QxStore_OfferRefreshType;
  const auto hours = [](Type type, int month, int day, int hour, int minute = 0) {
    ClientTime::Set(DateTime::FromDate(2030, month, day, hour, minute));
    // Rounds to whole minutes, so that seconds passing during the test do not matter.
    return RoundHalfEven(GetTimeUntilNextOfferRefresh(type).TotalHours() * 60) / 60;
  };
  GameData::SetCurrent(
      SmallGameData({{"game_defs", R"({"weekly_reset_day_of_week": "Monday", "monthly_reset_day_of_month": 31})"}}));
  EXPECT_DOUBLE_EQ(hours(Type::daily, 1, 2, 4, 59) * 60, 1);
  EXPECT_EQ(hours(Type::daily, 1, 2, 5), 24);
  // Monday the 7th is 5 days after Wednesday the 2nd. Asked at the reset itself, the answer is a
  // full week.
  EXPECT_EQ(hours(Type::weekly, 1, 2, 5), 5 * 24);  // a Wednesday
  EXPECT_EQ(hours(Type::weekly, 1, 7, 5), 7 * 24);
  EXPECT_EQ(hours(Type::monthly, 4, 30, 5), 24);  // on the first of May, because April has no 31st
  // Once this month's reset is reached, the next falls on 28 February, the last day of a shorter
  // month, which is 28 days away.
  EXPECT_EQ(hours(Type::monthly, 1, 31, 5), 28 * 24);
  // Contextual offers follow no calendar, so there is no time to wait for.
  EXPECT_EQ(hours(Type::contextual, 1, 1, 5), 0);
}

}  // namespace
}  // namespace corvane

#include "protocol/store.h"
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "protocol/hero.h"
#include "protocol/inapppurchases.h"

#include "foundation/Clock.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Storage.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t mostAtOnce = 100;
constexpr std::string_view giftCategory = "gifts";      // not shown in any shop; offered to the player directly
constexpr std::string_view encoreCategory = "encores";  // offered after a summon and then sold for a day
constexpr std::int32_t giftLevel = 5;                   // account level from which both are offered
constexpr float vipXpPerUnit = 10;                      // per unit of real money
constexpr float never = 4 * 365 * 86400;                // in seconds; longer than any period of an offer

/// Adds the name, use and picture of a building.
bool DressBuilding(const GameData& data, const Offer& offer, QxStore_OfferItem& item) {
  for (const Row level : data.buildingLevelsData) {
    if (level.GetOr("upgradeOffer", "") != offer.id) continue;
    const std::string building(level.Key().substr(0, level.Key().rfind('_')));
    item.displayID = data.buildingsData[building].GetOr("displayNameID", "");
    item.displaySubtitle = "building_build_subtitle";
    item.displayDesc = "building_" + building + "_desc";
    item.displayImageBundle = "outpost-dynamic";
    item.displayImage = level.GetOr("image", "");
    return true;
  }
  return false;
}

std::string TitleOf(const Offer& offer) { return "offer_" + offer.id + "_title"; }

/// Adds the name and picture of the first reward.
void Dress(const GameData& data, const Offer& offer, QxStore_OfferItem& item) {
  if (DressBuilding(data, offer, item)) return;
  const auto things = ReadRewards(offer.brings);
  if (!offer.category.empty()) {
    item.confirmDialogName = things.size() > 1 ? "StoreEquipmentPurchaseConfirm" : "StorePurchaseConfirm";
    item.showBadge = offer.category == "offers";
  }
  if (things.empty()) return;
  const std::string& key = things.front().key;
  if (key == "airshipItem") {
    item.displayImageBundle = "atlas-items";
    item.displayImage = key;
  }
  if (const CurrencyData* currency = data.currencyData.Find(key)) {
    item.displayID = things.front().quantity == 1 ? currency->TitleSingularKey : currency->TitlePluralKey;
    item.displayImageBundle = "atlas-items";
    item.displayImage = currency->Icon;
  } else if (const HeroData* hero = data.heroData.Find(key)) {
    item.displayID = hero->heroNameKey;
    item.displayImageBundle = "atlas-avatars";
    item.displayImage = hero->bundle;
  } else if (const Row piece = data.equipmentData.Find(key)) {
    item.displayID = piece.GetOr("title", "");
    item.displayImageBundle = "atlas-equipment";
    item.displayImage = key;
  }
  if (offer.guildXp > 0) {
    item.displayID = TitleOf(offer);
    item.displaySubtitle = "offer_" + offer.id + "_text";
    item.confirmDialogName = "none";
    if (offer.price.front().currencyKey != "soft_currency") {  // only Marks are given by a single tap
      item.confirmDialogName = "StorePurchaseConfirm";
      item.displayDesc = "offer_" + offer.id + "_desc";
    }
  }
  if (offer.category.empty()) return;
  if (offer.hasPicture) item.displayImage = "offer_" + offer.id;
  item.isContextual = offer.category == giftCategory || offer.category == encoreCategory;
  item.displayID = TitleOf(offer);
  item.displaySubtitle = item.displayDesc = "offer_" + offer.id + "_text";
}

QxStore_LimitedOffer CountOf(Player& player, const Offer& offer) {
  QxStore_LimitedOffer count;
  count.offerGroup = offer.id;
  count.redeems = RedeemsOf(player, offer);
  const DateTime end = EndOfPeriod(player.Data(), offer);
  if (end.IsSet() && count.redeems >= offer.maxRedeems) {
    count.refreshTask.isNull = false;
    count.refreshTask.endTime = end;
  }
  return count;
}

/// Shops that open when a currency is missing, by the name in the currency table.
constexpr struct {
  std::string_view shop, category, offers;  // contains the offers of the category whose ids contain `offers`
} contextualShops[] = {
    {"currency_soft", "marks", ""}, {"currency_hard", "gems", ""},          {"energy", "energy", ""},
    {"lanterns", "lanterns", ""},   {"artifacts", "equipment", "artifact"}, {"Raids Contextual", "guild", "bounty"},
};

/// Offers that testers show like gifts, with their end.
struct EnabledOffers : std::map<std::string, DateTime> {};

std::string PopupOf(const Offer& offer) { return offer.id + "_popup"; }

/// Returns gifts that the player has not received yet.
std::vector<QxStore_ContextualOffer> Gifts(Player& player) {
  std::vector<QxStore_ContextualOffer> gifts;
  const auto isDue = [&](const Offer& offer) {
    return offer.category == giftCategory && AccountLevel(player) >= giftLevel &&
           RedeemsOf(player, offer) < offer.maxRedeems;
  };
  for (const Offer& offer : OffersOf(player.Data())) {
    const auto enabled = player.Of<EnabledOffers>().find(offer.id);
    const bool isEnabled = enabled != player.Of<EnabledOffers>().end() && Now() < enabled->second;
    if (!isEnabled && !isDue(offer)) continue;
    QxStore_ContextualOffer& gift = gifts.emplace_back();
    gift.contextualOfferID = PopupOf(offer);
    gift.contextualOfferOfferID = offer.id;
    gift.dialogName = "PopupOffer";
    gift.startTime = Now();
    gift.endTime = isEnabled ? enabled->second : gift.startTime + TimeSpan::FromDays(1);
    if (offer.category != encoreCategory) continue;
    gift.duration = static_cast<std::int32_t>((gift.endTime - gift.startTime).TotalSeconds());
    gift.closeTitleTxt = "encore_close_title";
    gift.closeMsgTxt = "encore_close_message";
  }
  return gifts;
}

bool IsSoldTo(Guilds& guilds, const Player& player, const Offer& offer) {
  const QxGuild* guild = guilds.Find(player.guild);
  return offer.guildLevel <= (guild ? LevelOf(player.Data(), *guild) : 0);
}

QxStore_AvailableOffersResponse Catalogue(Guilds& guilds, Player& player) {
  const GameData& data = player.Data();
  QxStore_AvailableOffersResponse answer;
  QxStore_ShopLayout shop;
  shop.shopKey = "Gem";
  for (const Row category : data.storeCategoryData) shop.categoryLayouts.emplace_back().categoryKey = category.Key();
  for (const Offer& offer : OffersOf(data)) {
    if (!IsSoldTo(guilds, player, offer)) continue;
    QxStore_OfferItem& item = answer.offers.emplace_back();
    item.offerID = offer.id;
    item.price.currencyPairs = offer.price;
    item.iapProductID = offer.iapProductID;
    item.originalPrice.currencyPairs = offer.originalPrice;
    item.maxNumPurchases = offer.maxRedeems;
    if (offer.maxRedeems > 0) {
      item.refreshType = offer.refreshType;
      item.refreshDurationSeconds = offer.hours > 0 ? static_cast<float>(offer.hours) * 3600 : never;
      item.refreshClientStoreOnPurchase = true;
      answer.limitedOffers.push_back(CountOf(player, offer));
    }
    Dress(data, offer, item);
    item.showBadge &= Now() < player.created + TimeSpan::FromDays(7);
    const auto category =
        std::ranges::find(shop.categoryLayouts, offer.category == encoreCategory ? "lanterns" : offer.category,
                          &QxStore_CategoryLayout::categoryKey);
    if (category != shop.categoryLayouts.end()) category->offerIDs.push_back(offer.id);
  }
  for (const auto& its : contextualShops) {
    QxStore_ShopLayout& small = answer.shopLayouts.emplace_back();
    small.shopKey = its.shop;
    const auto all = std::ranges::find(shop.categoryLayouts, its.category, &QxStore_CategoryLayout::categoryKey);
    if (all == shop.categoryLayouts.end()) continue;
    std::erase_if(small.categoryLayouts.emplace_back(*all).offerIDs, [&](const std::string& id) {
      return id.find(its.offers) == std::string::npos || id.ends_with("_encore");
    });
  }
  answer.contextualOffers = Gifts(player);
  answer.shopLayouts.insert(answer.shopLayouts.begin(), std::move(shop));
  return answer;
}

/// Returns the heroes with this number of stars in this week's vault.
std::vector<std::string> HeroesInVault(const GameData& data, std::int32_t stars) {
  std::vector<std::string> heroes;
  for (const DynamicLootTableData& week : data.dynamicLootTableData["hero_vault_dynamic_nat3_table"])
    if (IsOpen(week.Timespan, Now())) heroes = data.heroGroups[week.HeroGroupDisplay];
  std::erase_if(heroes, [&](const std::string& hero) { return data.heroData[hero].natStars != stars; });
  return heroes;
}

/// True after the player's first summon.
struct FirstCall {
  bool isOver = false;
};

/// Removes heroes that the player already has, unless no other is left.
void LeaveOutFriends(const Player& player, std::vector<std::string>& group) {
  const auto isFriend = [&](const std::string& key) {
    return std::ranges::find(player.heroes, key, &QxItem_HeroItem::heroKey) != player.heroes.end();
  };
  if (!std::ranges::all_of(group, isFriend)) std::erase_if(group, isFriend);
}

/// Draws one reward of a group, such as "@group_basic", or an artifact. Other texts are normal rewards.
std::vector<Reward> Draw(Player& player, const std::string& brings) {
  if (!brings.starts_with('@')) return ReadRewards(brings);
  Reward drawn = ReadRewards(brings.substr(1)).front();
  std::vector<std::string> group;
  if (drawn.key == "artifact")
    for (const Row artifact : player.Data().equipmentArtifactData) group.emplace_back(artifact.Key());
  else if (drawn.key == "hero_vault")
    group = HeroesInVault(player.Data(), std::exchange(drawn.stars, 0));
  else
    group = player.Data().heroGroups[drawn.key];
  if (drawn.key.starts_with("group_") && !std::exchange(player.Of<FirstCall>().isOver, true))
    LeaveOutFriends(player, group);
  drawn.key = group.at(player.Draw(group.size()));
  return {drawn};
}

QxStore_PurchaseOfferResponse Buy(Guilds& guilds, Player& player, const std::string& id, std::int32_t count,
                                  bool waitsInInbox = false) {
  if (count < 1 || count > mostAtOnce) throw Refusal("label_error");
  const Offer offer = FindOffer(player.Data(), id);
  const bool isGift = offer.guildXp > 0;  // goes to the guild only
  if (isGift || !IsSoldTo(guilds, player, offer)) throw Refusal("store_purchase_offer_notavailable");
  std::int32_t* storage = StorageSoldBy(player, id);
  if (storage) count = 1;
  Redeem(player, offer, count);
  std::vector<Reward> brought;
  for (std::int32_t i = 0; i < count; ++i)
    for (Reward& reward : Draw(player, offer.brings)) brought.push_back(std::move(reward));
  QxStore_PurchaseOfferResponse answer;
  if (waitsInInbox && !offer.category.empty())
    for (const Reward& reward : brought) SendVoucher(player, reward, "voucher_subject_store", TitleOf(offer));
  else
    answer.rewards = Grant(player, brought);
  Score(player, QxQuest_ObjectiveType::OfferRedeem, id, count);
  if (id.starts_with("summon_") && !answer.rewards.heroRewards.empty())
    Score(player, QxQuest_ObjectiveType::HeroSummon, id, count);
  if (storage) ++*storage, player.Push(Capacities(player));
  if (offer.maxRedeems > 0) answer.updatedOffersMessage.limitedOffersUpdated.push_back(CountOf(player, offer));
  return answer;
}

/// Adds the offer of a cheaper second summon, once a day.
QxStore_PurchaseOfferResponse AndOfferEncore(Player& player, QxStore_PurchaseOfferResponse answer) {
  if (answer.rewards.heroRewards.empty() || AccountLevel(player) < giftLevel) return answer;
  for (const Offer& offer : OffersOf(player.Data())) {
    if (offer.category != encoreCategory) continue;
    DateTime& until = player.Of<EnabledOffers>()[offer.id];
    if (Now() < until) continue;
    until = NextDay(player.Data());
    QxStore_OnContextualOfferTriggeredMessage triggered;
    triggered.contextualOfferID = PopupOf(offer);
    player.Push(triggered);
  }
  return answer;
}

QxStore_GetStoreOfferItemsResponse ContentsOf(const GameData& data, const std::string& id) {
  QxStore_GetStoreOfferItemsResponse answer;
  for (const Reward& thing : ReadRewards(FindOffer(data, id).brings)) {
    QxItem_ItemDefinition& item = answer.items.emplace_back();
    item.quantity = thing.quantity;
    (data.currencyData.Has(thing.key) ? item.currencyKey
     : data.heroData.Has(thing.key)   ? item.heroKey
                                      : item.equipmentKey) = thing.key;
  }
  return answer;
}

/// The player's purchases in the phone's store.
struct Receipts : std::vector<QxInAppPurchases_TransactionHistory> {};

/// Looks at all players, because several can use the same device. Returns null if the receipt is new.
const QxInAppPurchases_TransactionHistory* FindReceipt(const Players& players, const std::string& transactionID) {
  for (const auto& [device, player] : players)
    for (const QxInAppPurchases_TransactionHistory& receipt : player->Of<Receipts>())
      if (receipt.transactionId == transactionID) return &receipt;
  return nullptr;
}

/// Handles a purchase with real money. Only the product decides what was bought, not other data from the client.
QxInAppPurchases_PurchaseValidatedWithResult TakeReceipt(
    const Players& players, Player& player, const QxInAppPurchases_ProcessPurchaseWithReceiptMessage& ask) {
  const auto offers = OffersOf(player.Data());
  const auto offer = std::ranges::find(offers, ask.productID, &Offer::iapProductID);
  if (ask.productID.empty() || offer == offers.end() || ask.receipt != ask.productID + '|' + ask.transactionID)
    throw Refusal("RESPONSE_FAILURE_INVALID_IAP_RECEIPT");
  QxInAppPurchases_PurchaseValidatedWithResult answer;
  answer.transactionId = ask.transactionID;
  auto& receipts = player.Of<Receipts>();
  const auto* known = FindReceipt(players, ask.transactionID);
  answer.dateCreatedMsTs = known ? known->dateCreatedMsTs : TimeTools::GetUnixTimeStampUTC(Now());
  if (!known) {  // repeated receipts give nothing
    QxInAppPurchases_TransactionHistory& receipt = receipts.emplace_back();
    receipt.transactionId = ask.transactionID;
    receipt.dateCreatedMsTs = answer.dateCreatedMsTs;
    receipt.offerId = offer->id;
    receipt.channel = ask.platform;
    receipt.currencyCode = ask.currencyCode;
    receipt.price = ask.price;
    for (const Reward& reward : ReadRewards(offer->brings))
      if (ask.context == QxStore_PurchaseContext::StoreContextual)
        Grant(player, {reward});
      else
        SendVoucher(player, reward, "voucher_subject_store", TitleOf(*offer));
    ++RedeemsOf(player, *offer);
    AddVipXp(player, TruncateToInt32(ask.price * vipXpPerUnit));
  }
  if (offer->maxRedeems > 0) answer.offersUpdatedMsg.limitedOffersUpdated.push_back(CountOf(player, *offer));
  answer.iapPurchaseCount = static_cast<std::int32_t>(receipts.size());
  answer.adSDKCurrencyCode = ask.currencyCode;
  answer.adSDKRevenue = ask.price;
  return answer;
}

}  // namespace

void AnswerStore(GameServer& server) {
  Guilds& guilds = server.GetPlayers().guilds;
  server.On<QxStore_AvailableOffersRequest>(
      [&guilds](const QxStore_AvailableOffersRequest&, Player& player) { return Catalogue(guilds, player); });
  server.On<QxStore_ContextualOffersScheduledRequest>(
      [](const QxStore_ContextualOffersScheduledRequest&, Player& player) {
        QxStore_OnContextualOffersScheduledMessage schedule;
        schedule.contextualOffers = Gifts(player);
        std::erase_if(schedule.contextualOffers, [&](const QxStore_ContextualOffer& its) {
          return FindOffer(player.Data(), its.contextualOfferOfferID).category == encoreCategory;
        });
        player.Push(schedule);
        return QxStore_ContextualOffersScheduledResponse();
      });
  server.On<QxDebug_Store_Enable_ContextualOffer>([](const QxDebug_Store_Enable_ContextualOffer& ask, Player& player) {
    const TimeSpan time = ask.duration > 0 ? TimeSpan::FromSeconds(std::int64_t{ask.duration}) : TimeSpan::FromDays(1);
    player.Of<EnabledOffers>()[FindOffer(player.Data(), ask.offerId).id] = Now() + time;
    return QxDebug_Store_Enable_ContextualOfferResponse();
  });
  server.On<QxStore_CheckOfferEligibilityRequest>([](const QxStore_CheckOfferEligibilityRequest& ask, Player& player) {
    const Offer offer = FindOffer(player.Data(), ask.storeOfferID);
    if (offer.maxRedeems > 0 && RedeemsOf(player, offer) >= offer.maxRedeems)
      throw Refusal("store_purchase_offer_notavailable");
    return QxStore_CheckOfferEligibilityResponse();
  });
  server.On<QxInAppPurchases_ProcessPurchaseWithReceiptMessage>(
      [&players = server.GetPlayers()](const QxInAppPurchases_ProcessPurchaseWithReceiptMessage& ask, Player& player) {
        auto answer = TakeReceipt(players, player, ask);
        players.saveNow();  // the device forgets the purchase after this answer
        return answer;
      });
  server.On<QxInAppPurchases_LoadTransactionHistoryRequest>(
      [](const QxInAppPurchases_LoadTransactionHistoryRequest&, Player& player) {
        QxInAppPurchases_LoadTransactionHistoryResponse answer;
        answer.histories = player.Of<Receipts>();
        return answer;
      });
  server.On<QxStore_GetStoreOfferItemsRequest>([](const QxStore_GetStoreOfferItemsRequest& ask, Player& player) {
    return ContentsOf(player.Data(), ask.offerId);
  });
  // Purchases in the shop wait in the inbox. Others, such as summons, are shown at once.
  server.On<QxStore_PurchaseOfferRequest>([&guilds](const QxStore_PurchaseOfferRequest& ask, Player& player) {
    const bool waitsInInbox = ask.transactionType == QxItem_TransactionType::StoreOffer;
    return AndOfferEncore(player, Buy(guilds, player, ask.offerID, 1, waitsInInbox));
  });
  server.On<QxStore_TutorialPurchaseOfferRequest>(
      [&guilds](const QxStore_TutorialPurchaseOfferRequest& ask, Player& player) {
        return Buy(guilds, player, ask.offerID, 1);
      });
  server.On<QxStore_MultiPurchaseOfferRequest>([&guilds](const QxStore_MultiPurchaseOfferRequest& ask, Player& player) {
    return AndOfferEncore(player, Buy(guilds, player, ask.offerID, ask.purchaseCount));
  });
}

}  // namespace corvane::realm

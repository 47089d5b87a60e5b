#include "gamedata/GameData.h"
#include "protocol/store.h"

#include "foundation/TextTools.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Storage.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t mostAtOnce = 100;

/// For a building its name, what it is good for and how it will look.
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

/// A picture and a name for it: those of the first thing that it brings.
void Dress(const GameData& data, const Offer& offer, QxStore_OfferItem& item) {
  if (DressBuilding(data, offer, item)) return;
  const auto things = ReadRewards(offer.brings);
  if (things.empty()) return;
  const std::string& key = things.front().key;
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
}

QxStore_AvailableOffersResponse Catalogue(Player& player) {
  const GameData& data = player.Data();
  QxStore_AvailableOffersResponse answer;
  QxStore_ShopLayout& shop = answer.shopLayouts.emplace_back();
  shop.shopKey = "Gem";
  for (const Row category : data.storeCategoryData) shop.categoryLayouts.emplace_back().categoryKey = category.Key();
  for (const Offer& offer : OffersOf(data)) {
    QxStore_OfferItem& item = answer.offers.emplace_back();
    item.offerID = offer.id;
    item.price.currencyPairs = item.originalPrice.currencyPairs = offer.price;
    item.maxNumPurchases = offer.maxRedeems;
    if (offer.maxRedeems > 0) {
      QxStore_LimitedOffer& count = answer.limitedOffers.emplace_back();
      count.offerGroup = offer.id;
      count.redeems = player.Of<Redeems>()[offer.id];
    }
    Dress(data, offer, item);
    const auto category = std::ranges::find(shop.categoryLayouts, offer.category, &QxStore_CategoryLayout::categoryKey);
    if (category != shop.categoryLayouts.end()) category->offerIDs.push_back(offer.id);
  }
  return answer;
}

/// Draws one of a group: "@group_basic", or an artifact of so many stars. Others are what they say.
std::vector<Reward> Draw(Player& player, const std::string& brings) {
  if (!brings.starts_with('@')) return ReadRewards(brings);
  Reward drawn = ReadRewards(brings.substr(1)).front();
  std::vector<std::string> group;
  if (drawn.key == "artifact")
    for (const Row artifact : player.Data().equipmentArtifactData) group.emplace_back(artifact.Key());
  else
    group = player.Data().heroGroups[drawn.key];
  drawn.key = group.at(player.Draw(group.size()));
  return {drawn};
}

QxStore_PurchaseOfferResponse Buy(Player& player, const std::string& id, std::int32_t count) {
  if (count < 1 || count > mostAtOnce) throw Refusal("label_error");
  const Offer offer = FindOffer(player.Data(), id);
  std::int32_t* storage = StorageSoldBy(player, id);
  if (storage) count = 1;
  Redeem(player, offer, count);
  std::vector<Reward> brought;
  for (std::int32_t i = 0; i < count; ++i)
    for (Reward& reward : Draw(player, offer.brings)) brought.push_back(std::move(reward));
  QxStore_PurchaseOfferResponse answer;
  answer.rewards = Grant(player, brought);
  Score(player, QxQuest_ObjectiveType::OfferRedeem, id, count);
  if (offer.brings.starts_with('@') && !answer.rewards.heroRewards.empty())
    Score(player, QxQuest_ObjectiveType::HeroSummon, id, count);
  if (storage) ++*storage, player.Push(Capacities(player));
  return answer;
}

}  // namespace

void AnswerStore(GameServer& server) {
  server.On<QxStore_AvailableOffersRequest>(
      [](const QxStore_AvailableOffersRequest&, Player& player) { return Catalogue(player); });
  server.On<QxStore_ContextualOffersScheduledRequest>(
      [](const QxStore_ContextualOffersScheduledRequest&, Player& player) {
        player.Push(QxStore_OnContextualOffersScheduledMessage());
        return QxStore_ContextualOffersScheduledResponse();
      });
  server.On<QxStore_CheckOfferEligibilityRequest>([](const QxStore_CheckOfferEligibilityRequest& ask, Player& player) {
    FindOffer(player.Data(), ask.storeOfferID);
    return QxStore_CheckOfferEligibilityResponse();
  });
  server.On<QxStore_PurchaseOfferRequest>(
      [](const QxStore_PurchaseOfferRequest& ask, Player& player) { return Buy(player, ask.offerID, 1); });
  server.On<QxStore_TutorialPurchaseOfferRequest>(
      [](const QxStore_TutorialPurchaseOfferRequest& ask, Player& player) { return Buy(player, ask.offerID, 1); });
  server.On<QxStore_MultiPurchaseOfferRequest>([](const QxStore_MultiPurchaseOfferRequest& ask, Player& player) {
    return Buy(player, ask.offerID, ask.purchaseCount);
  });
}

}  // namespace corvane::realm

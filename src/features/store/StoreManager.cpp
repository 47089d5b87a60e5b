#include "features/store/StoreManager.h"

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/account.h"

namespace corvane {
namespace {

constexpr float ThreeYears = 94'608'000;  // seconds

/// Returns the guild and its level.
std::pair<QxGukey, std::int32_t> GuildOf(const ClientAccountData& account) {
  const PlayerGuild* guild = account.Get<AccountGuild>().guildData();
  return guild ? std::pair(guild->guildID, GuildLevelForXP(guild->xp)) : std::pair(QxGukey(), 0);
}

bool Sells(const ConditionsChecker::Arguments& args) {
  return LocalPlayer().Get<StoreManager>().IsStoreOfferPurchasable(args[0], true);
}

constexpr ConditionsChecker::Condition conditions[] = {
    {"store_has_offer", "ValidateStoreHasOffer", 1, Sells},
    {"store_does_not_have_offer", "ValidateStoreDoesNotHaveOffer", 1, [](const auto& args) { return !Sells(args); }}};

}  // namespace

std::span<const ConditionsChecker::Condition> StoreManager::Conditions() { return conditions; }

void StoreManager::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  WhileLoggedIn(comms.AddServerMessageListener<QxStore_OffersUpdatedMessage>(
      [this](const auto& message) { HandleStoreOffersUpdatedMessage(message); }));
  WhileLoggedIn(comms.AddServerMessageListener<QxStore_OffersAddedMessage>([this](const auto&) { RequestOffers(); }));
  RequestOffersAfter<QxAccount_AccountLevelUpMessage>();
  RequestOffersAfter<QxAccount_AccountVIPLevelUpMessage>();
  RequestOffersAfter<QxAccount_CorvaneRaidVIPLevelUpMessage>();
  RequestOffersAfter<QxGuild_LevelUpMessage>();
  guild_ = GuildOf(account_);
  WhileLoggedIn(EventManager::Listen<PlayerGuildInformationChanged>([this](const auto&) { OnGuildChanged(); }));
  RequestOffers();
}

template <class Message>
void StoreManager::RequestOffersAfter() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<Message>([this](const auto&) { RequestOffers(); }));
}

void StoreManager::OnGuildChanged() {
  const auto guild = GuildOf(account_);
  if (std::exchange(guild_, guild) != guild) RequestOffers();
}

// --- catalogue ---

void StoreManager::RequestOffers(OnStoreOfferRequestCompleted callback) {
  if (callback) requestsCompletedCallbacks_.push_back(std::move(callback));
  if (std::exchange(isUpdating_, true)) return;
  CommsManager::Instance().Request(
      QxStore_AvailableOffersRequest(), {.shield = TapShieldType::None},
      Bound(this, [this](ResponseResult result, QxStore_AvailableOffersResponse* response) {
        const bool success = response && response->success;
        if (success) Logger::Guard([&] { TakeCatalogue(*response); });
        isUpdating_ = false;
        for (const auto& callback : std::exchange(requestsCompletedCallbacks_, {}))
          Logger::Guard([&] { callback(success); });
        EventManager::Fire(Updated());
        // Without the catalogue, training looks free. The login restores lost connections and asks itself.
        if (!success && result != ResponseResult::CANCELLED) AskAgainLater(*this, [this] { RequestOffers(); });
      }));
}

void StoreManager::TakeCatalogue(QxStore_AvailableOffersResponse& response) {
  availableOffers_ = {};
  limitedOffers_ = {};
  contextualOffers_ = {};
  contextualIDsByOfferID_ = {};
  offerIDsByIAPProductID_ = {};
  shops_ = {};
  iapProductIDSuffix_ = response.iapProductIDSuffix;

  for (QxStore_OfferItem& offer : response.offers) {
    const std::string id = offer.offerID;
    if (availableOffers_.Has(id)) {
      Logger::Log("Duplicate offer id in store offers: " + id);
      continue;
    }
    if (!offer.iapProductID.empty()) {
      if (offerIDsByIAPProductID_.Has(offer.iapProductID))
        Logger::Warning("Duplicate iapProductID in store offers: " + offer.iapProductID);
      offerIDsByIAPProductID_.Put(offer.iapProductID, id);
    }
    availableOffers_.Put(id, std::move(offer));
  }
  for (QxStore_ContextualOffer& its : response.contextualOffers)
    if (!contextualOffers_.Has(its.contextualOfferID)) FileContextualOffer(std::move(its));
  for (QxStore_ShopLayout& layout : response.shopLayouts) {
    Shop shop = shops_.Has(layout.shopKey) ? shops_[layout.shopKey] : Shop();
    for (QxStore_CategoryLayout& category : layout.categoryLayouts) {
      if (std::ranges::count(shop, category.categoryKey, &QxStore_CategoryLayout::categoryKey) == 0)
        shop.push_back(std::move(category));
      else
        Logger::Warning("Shop " + layout.shopKey + " contains duplicate category definition: " + category.categoryKey,
                        Logger::LocalAndRemote);
    }
    shops_.Put(layout.shopKey, std::move(shop));
  }
  for (QxStore_LimitedOffer& its : response.limitedOffers) {
    const std::string group = its.offerGroup;
    if (limitedOffers_.Has(group))
      Logger::Log("Duplicate limited offer group in store offers: " + group);
    else
      limitedOffers_.Put(group, std::move(its));
  }
}

void StoreManager::FileContextualOffer(QxStore_ContextualOffer contextualOffer) {
  const std::string id = contextualOffer.contextualOfferID;
  contextualIDsByOfferID_.Put(OfferIDOf(contextualOffer), id);
  contextualOffers_.Put(id, std::move(contextualOffer));
}

void StoreManager::HandleStoreOffersUpdatedMessage(const QxStore_OffersUpdatedMessage& message) {
  bool hasNewOffers = false;
  for (const QxStore_OfferItem& offer : message.offersUpdated)
    if (availableOffers_.Has(offer.offerID))
      availableOffers_.Put(offer.offerID, offer);
    else
      hasNewOffers = true;
  for (const QxStore_LimitedOffer& its : message.limitedOffersUpdated) limitedOffers_.Put(its.offerGroup, its);
  for (const QxStore_ContextualOffer& its : message.contextualOffersUpdated)
    if (contextualOffers_.Has(its.contextualOfferID))
      FileContextualOffer(its);
    else
      Logger::Warning("Store - Client received an update for a contextual offer that it doesn't already know about",
                      Logger::LocalAndRemote, {{"offerID", OfferIDOf(its)}});
  if (hasNewOffers) RequestOffers();  // only the catalogue contains their categories
}

// --- look-ups ---

const QxStore_OfferItem* StoreManager::GetStoreOfferForOfferID(std::string_view offerID, bool nullOK) const {
  const QxStore_OfferItem* offer = availableOffers_.Find(offerID);
  if (offer || nullOK) return offer;
  const std::string known = GameData::Current().gameDefs.GetOr("offer_whitelist_for_store_lookup_error_reporting", "");
  if (known.find(offerID) == std::string::npos)
    Logger::Warning("OfferID that does not exist was requested from store manager", Logger::LocalAndRemote,
                    {{"offerID", std::string(offerID)}});
  return nullptr;
}

const QxStore_OfferItem* StoreManager::GetStoreOfferForIAPProductID(std::string_view iapProductID) const {
  if (const std::string* offerID = offerIDsByIAPProductID_.Find(iapProductID)) return availableOffers_.Find(*offerID);
  Logger::Warning("iapProduct that does not exist was requested from store manager", Logger::LocalAndRemote,
                  {{"iapProductID", std::string(iapProductID)}});
  return nullptr;
}

std::vector<std::string> StoreManager::IAPProductIDs() const {
  std::vector<std::string> ids;
  for (const auto& [productID, offerID] : offerIDsByIAPProductID_) ids.push_back(productID);
  return ids;
}

const StoreManager::Shop* StoreManager::GetShopForShopKey(std::string_view shopKey, bool warnOnNotFound) const {
  const Shop* shop = shops_.Find(shopKey);
  if (!shop && warnOnNotFound)
    Logger::Warning("Unable to find Shop for ShopKey: " + std::string(shopKey), Logger::LocalAndRemote);
  return shop;
}

// --- contextual offers ---

std::string StoreManager::OfferIDOf(const QxStore_ContextualOffer& contextualOffer) const {
  const std::string& id = contextualOffer.contextualOfferOfferID;
  return availableOffers_.Has(id) ? id : id + iapProductIDSuffix_;
}

const QxStore_ContextualOffer* StoreManager::GetContextualOfferForOfferID(std::string_view offerID) const {
  const std::string* id = contextualIDsByOfferID_.Find(offerID);
  return id ? contextualOffers_.Find(*id) : nullptr;
}

const QxStore_ContextualOffer* StoreManager::GetContextualOfferByID(std::string_view contextualOfferID) const {
  return contextualOffers_.Find(contextualOfferID);
}

bool StoreManager::HasContextualOfferForOfferID(std::string_view offerID) const {
  if (IsLimitedOffer(offerID) && GetRedeemsRemainingForLimitedOffer(offerID) < 1) return false;
  const QxStore_ContextualOffer* its = GetContextualOfferForOfferID(offerID);
  return its && its->startTime > TimeTools::javaStartDate && its->endTime > its->startTime;
}

std::vector<const QxStore_ContextualOffer*> StoreManager::ContextualOffers() const {
  std::vector<const QxStore_ContextualOffer*> all;
  for (const auto& [id, its] : contextualOffers_) all.push_back(&its);
  return all;
}

// --- limited offers ---

bool StoreManager::IsLimitedOffer(std::string_view offerID) const {
  const QxStore_OfferItem* offer = availableOffers_.Find(offerID);
  return offer && offer->maxNumPurchases > 0;
}

const QxStore_LimitedOffer* StoreManager::GetLimitedOffer(std::string_view offerID) const {
  const QxStore_OfferItem* offer = availableOffers_.Find(offerID);
  const bool hasGroup = offer && !offer->limitedPurchaseGroup.empty();
  return limitedOffers_.Find(hasGroup ? offer->limitedPurchaseGroup : offerID);
}

std::int32_t StoreManager::GetRedeemsRemainingForLimitedOffer(std::string_view offerID) const {
  if (!IsLimitedOffer(offerID)) return 0;
  const QxStore_LimitedOffer* count = GetLimitedOffer(offerID);
  return SaturatingAdd(availableOffers_[offerID].maxNumPurchases, count ? -std::max(count->redeems, 0) : 0);
}

TimeSpan StoreManager::GetTimeRemainingForLimitedOffer(std::string_view offerID) const {
  const QxStore_LimitedOffer* count = IsLimitedOffer(offerID) ? GetLimitedOffer(offerID) : nullptr;
  return count ? count->refreshTask.endTime - ClientTime::CurrentTime() : TimeSpan();
}

bool StoreManager::CanRedeemLimitedOffer(std::string_view offerID) const {
  return GetRedeemsRemainingForLimitedOffer(offerID) >= 1 && GetTimeRemainingForLimitedOffer(offerID) <= TimeSpan();
}

void StoreManager::RequestOffersAfterPeriodOf(std::string_view offerID) {
  const QxStore_LimitedOffer* count = GetLimitedOffer(offerID);
  if (!count || count->refreshTask.endTime <= TimeTools::javaStartDate) return;  // it has no period
  const DateTime now = ClientTime::CurrentTime();
  if (now < count->refreshTask.endTime) return;
  AskedAfterPeriod& asked = askedAfterPeriods_[std::string(offerID)];
  if (asked.end == count->refreshTask.endTime && now < asked.askedAt + TimeSpan::FromMinutes(1)) return;
  asked = {count->refreshTask.endTime, now};
  RequestOffers();
}

// --- conditions ---

bool StoreManager::IsStoreOfferPurchasable(std::string_view offerID, bool nullOK) const {
  const QxStore_OfferItem* offer = GetStoreOfferForOfferID(offerID, nullOK);
  if (!offer) return false;
  if (offer->maxNumPurchases > 0) return GetRedeemsRemainingForLimitedOffer(offerID) > 0;
  if (!offer->isContextual) return true;
  return HasContextualOfferForOfferID(offerID) &&
         GetContextualOfferForOfferID(offerID)->endTime >= ClientTime::CurrentTime();
}

bool StoreManager::IsExclusiveOffer(std::string_view offerID) const {
  const QxStore_OfferItem* offer = GetStoreOfferForOfferID(offerID);
  return offer && offer->refreshDurationSeconds > ThreeYears;
}

std::int32_t StoreManager::GetNumberOfTimesStoreOfferCanBeAfforded(std::string_view offerID) const {
  std::int64_t times = INT32_MAX;
  if (const QxStore_OfferItem* offer = availableOffers_.Find(offerID))
    for (const QxCurrency_Pair& price : offer->price.currencyPairs)
      if (price.currencyAmount > 0)
        times = std::min(times, account_.currency.getCurrency(price.currencyKey) / price.currencyAmount);
  return static_cast<std::int32_t>(std::max<std::int64_t>(times, 0));
}

// --- purchases ---

void StoreManager::RequestPurchaseWithOfferId(const std::string& offerID, bool isContextualStore,
                                              OnPurchaseResponseReceived callback) {
  if (!HasAvailableOffers()) return callback(nullptr);
  QxStore_PurchaseOfferRequest request;
  request.offerID = request.customTelemetryContext = offerID;
  request.transactionType =
      isContextualStore ? QxItem_TransactionType::StoreOfferContextual : QxItem_TransactionType::StoreOffer;
  CommsManager::Instance().Request(
      std::move(request), {.timeout = 30},
      [offerID, callback = std::move(callback)](ResponseResult, QxStore_PurchaseOfferResponse* response) {
        if (response) EventManager::Fire(TutorialSignal(TutorialSignal::Kind::StoreTransaction, offerID));
        callback(response);
      });
}

void StoreManager::HandleOfferPurchased(const QxStore_OfferItem& offer) {
  if (offer.isContextual || offer.refreshClientStoreOnPurchase) RequestOffers();
}

}  // namespace corvane

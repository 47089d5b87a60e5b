#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "account/ConditionsChecker.h"
#include "account/FeatureManager.h"
#include "gamedata/Keyed.h"
#include "protocol/store.h"

namespace corvane {

/// What the server sells to the player now, and what can be said about an offer. Records are valid until the catalogue
/// changes: keep an offer's id and ask again.
class StoreManager final : public FeatureManager {
 public:
  /// The catalogue was asked for, and came or not.
  struct Updated : EventManagerEvent {};
  static constexpr std::int64_t INVALID_ORIGINAL_PRICE_AMOUNT = -1;

  explicit StoreManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  // --- the catalogue ---
  using OnStoreOfferRequestCompleted = std::function<void(bool success)>;
  /// Who asks while it is on its way shares the answer. Without one the earlier catalogue stays.
  void RequestOffers(OnStoreOfferRequestCompleted callback = nullptr);
  bool IsUpdating() const { return isUpdating_; }
  bool HasAvailableOffers() const { return availableOffers_.Size() > 0; }
  /// What has changed, as the server tells it by itself and with every purchase.
  void HandleStoreOffersUpdatedMessage(const QxStore_OffersUpdatedMessage& message);

  // --- look-ups; null when there is none, which is reported unless it may be so ---
  const QxStore_OfferItem* GetStoreOfferForOfferID(std::string_view offerID, bool nullOK = false) const;
  const QxStore_OfferItem* GetStoreOfferForIAPProductID(std::string_view iapProductID) const;
  /// Of all offers for real money.
  std::vector<std::string> IAPProductIDs() const;
  using Shop = std::vector<QxStore_CategoryLayout>;
  const Shop* GetShopForShopKey(std::string_view shopKey, bool warnOnNotFound = true) const;

  // --- contextual offers: sold for a time in a dialog of their own ---
  const QxStore_ContextualOffer* GetContextualOfferForOfferID(std::string_view offerID) const;
  const QxStore_ContextualOffer* GetContextualOfferByID(std::string_view contextualOfferID) const;
  /// Whether the offer has one with a time of its own, past or not.
  bool HasContextualOfferForOfferID(std::string_view offerID) const;
  std::vector<const QxStore_ContextualOffer*> ContextualOffers() const;
  /// The id of the offer that it sells.
  std::string OfferIDOf(const QxStore_ContextualOffer& contextualOffer) const;

  // --- limited offers, which can be bought some times within a period ---
  bool IsLimitedOffer(std::string_view offerID) const;
  /// Its count; null when nothing was counted yet.
  const QxStore_LimitedOffer* GetLimitedOffer(std::string_view offerID) const;
  std::int32_t GetRedeemsRemainingForLimitedOffer(std::string_view offerID) const;
  /// Until the count starts over; 0 or less when it has.
  TimeSpan GetTimeRemainingForLimitedOffer(std::string_view offerID) const;
  bool CanRedeemLimitedOffer(std::string_view offerID) const;
  /// Its period is over and the count should start anew: asks for the catalogue, once and then every minute.
  void RequestOffersAfterPeriodOf(std::string_view offerID);

  // --- whether the player can buy it ---
  bool IsStoreOfferPurchasable(std::string_view offerID, bool nullOK = false) const;
  /// So rarely refreshed that it will not come again.
  bool IsExclusiveOffer(std::string_view offerID) const;
  /// The highest number for what is free and for what is not sold.
  std::int32_t GetNumberOfTimesStoreOfferCanBeAfforded(std::string_view offerID) const;
  bool CanAffordStoreOffer(std::string_view offerID) const {
    return GetNumberOfTimesStoreOfferCanBeAfforded(offerID) > 0;
  }

  // --- buying for currencies of the game ---
  using OnPurchaseResponseReceived = std::function<void(QxStore_PurchaseOfferResponse* response)>;
  /// Calls back in any case; null without an answer. The caller hands on what has changed, tells the player, and says
  /// `HandleOfferPurchased` when it was sold.
  void RequestPurchaseWithOfferId(const std::string& offerID, bool isContextualStore,
                                  OnPurchaseResponseReceived callback);
  void HandleOfferPurchased(const QxStore_OfferItem& offer);

  /// What conditions may ask of the store.
  static std::span<const ConditionsChecker::Condition> Conditions();

 private:
  void TakeCatalogue(QxStore_AvailableOffersResponse& response);
  /// Some things are only sold to higher levels.
  template <class Message>
  void RequestOffersAfter();
  void OnGuildChanged();
  void FileContextualOffer(QxStore_ContextualOffer contextualOffer);

  ClientAccountData& account_;
  Keyed<QxStore_OfferItem> availableOffers_;
  Keyed<QxStore_LimitedOffer> limitedOffers_;        // by their groups
  Keyed<QxStore_ContextualOffer> contextualOffers_;  // by their own ids
  Keyed<std::string> contextualIDsByOfferID_;
  Keyed<std::string> offerIDsByIAPProductID_;
  Keyed<Shop> shops_;
  struct AskedAfterPeriod {
    DateTime end, askedAt;
  };
  std::map<std::string, AskedAfterPeriod, std::less<>> askedAfterPeriods_;
  std::string iapProductIDSuffix_;
  std::pair<QxGukey, std::int32_t> guild_;  // with its level, when the catalogue was asked for
  bool isUpdating_ = false;
  std::vector<OnStoreOfferRequestCompleted> requestsCompletedCallbacks_;
};

}  // namespace corvane

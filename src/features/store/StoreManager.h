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

/// The offers of the server and information about them. Records are only valid until the catalogue changes, so keep the
/// id of an offer instead.
class StoreManager final : public FeatureManager {
 public:
  /// Fired when a request for the catalogue has ended, even if it failed.
  struct Updated : EventManagerEvent {};
  static constexpr std::int64_t INVALID_ORIGINAL_PRICE_AMOUNT = -1;

  explicit StoreManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  // --- catalogue ---
  using OnStoreOfferRequestCompleted = std::function<void(bool success)>;
  /// Simultaneous requests share one answer. The old catalogue remains if it fails.
  void RequestOffers(OnStoreOfferRequestCompleted callback = nullptr);
  bool IsUpdating() const { return isUpdating_; }
  bool HasAvailableOffers() const { return availableOffers_.Size() > 0; }
  /// Applies changes, which the server sends by itself and with each purchase.
  void HandleStoreOffersUpdatedMessage(const QxStore_OffersUpdatedMessage& message);

  // --- look-ups; missing entries give null and are reported unless that is expected ---
  const QxStore_OfferItem* GetStoreOfferForOfferID(std::string_view offerID, bool nullOK = false) const;
  const QxStore_OfferItem* GetStoreOfferForIAPProductID(std::string_view iapProductID) const;
  /// Returns the products of all offers with real money.
  std::vector<std::string> IAPProductIDs() const;
  using Shop = std::vector<QxStore_CategoryLayout>;
  const Shop* GetShopForShopKey(std::string_view shopKey, bool warnOnNotFound = true) const;

  // --- contextual offers, which are sold for a limited time in their own dialog ---
  const QxStore_ContextualOffer* GetContextualOfferForOfferID(std::string_view offerID) const;
  const QxStore_ContextualOffer* GetContextualOfferByID(std::string_view contextualOfferID) const;
  /// True if the offer has its own period, even a past one, and purchases are left.
  bool HasContextualOfferForOfferID(std::string_view offerID) const;
  std::vector<const QxStore_ContextualOffer*> ContextualOffers() const;
  /// Returns the id of the offer that it sells.
  std::string OfferIDOf(const QxStore_ContextualOffer& contextualOffer) const;

  // --- limited offers, which can be bought a number of times per period ---
  bool IsLimitedOffer(std::string_view offerID) const;
  /// Returns the number of purchases, or null if there were none.
  const QxStore_LimitedOffer* GetLimitedOffer(std::string_view offerID) const;
  std::int32_t GetRedeemsRemainingForLimitedOffer(std::string_view offerID) const;
  /// Returns the time until the number is reset. 0 or less if that time has passed.
  TimeSpan GetTimeRemainingForLimitedOffer(std::string_view offerID) const;
  bool CanRedeemLimitedOffer(std::string_view offerID) const;
  /// Requests the catalogue if the period has ended, at most once per minute.
  void RequestOffersAfterPeriodOf(std::string_view offerID);

  // --- conditions ---
  bool IsStoreOfferPurchasable(std::string_view offerID, bool nullOK = false) const;
  /// True if the offer is renewed so rarely that it practically never returns.
  bool IsExclusiveOffer(std::string_view offerID) const;
  /// Returns the largest number for free offers and for unknown ones.
  std::int32_t GetNumberOfTimesStoreOfferCanBeAfforded(std::string_view offerID) const;
  bool CanAffordStoreOffer(std::string_view offerID) const {
    return GetNumberOfTimesStoreOfferCanBeAfforded(offerID) > 0;
  }

  // --- purchases with game currencies ---
  using OnPurchaseResponseReceived = std::function<void(QxStore_PurchaseOfferResponse* response)>;
  /// Always calls back, with null if there is no answer. The caller must apply the changes, tell the player, and call
  /// `HandleOfferPurchased` after success.
  void RequestPurchaseWithOfferId(const std::string& offerID, bool isContextualStore,
                                  OnPurchaseResponseReceived callback);
  void HandleOfferPurchased(const QxStore_OfferItem& offer);

  /// Conditions in table cells that refer to the store.
  static std::span<const ConditionsChecker::Condition> Conditions();

 private:
  void TakeCatalogue(QxStore_AvailableOffersResponse& response);
  /// Requests the catalogue after a new level, because some offers require one.
  template <class Message>
  void RequestOffersAfter();
  void OnGuildChanged();
  void FileContextualOffer(QxStore_ContextualOffer contextualOffer);

  ClientAccountData& account_;
  Keyed<QxStore_OfferItem> availableOffers_;
  Keyed<QxStore_LimitedOffer> limitedOffers_;        // by group
  Keyed<QxStore_ContextualOffer> contextualOffers_;  // by id
  Keyed<std::string> contextualIDsByOfferID_;
  Keyed<std::string> offerIDsByIAPProductID_;
  Keyed<Shop> shops_;
  struct AskedAfterPeriod {
    DateTime end, askedAt;
  };
  std::map<std::string, AskedAfterPeriod, std::less<>> askedAfterPeriods_;
  std::string iapProductIDSuffix_;
  std::pair<QxGukey, std::int32_t> guild_;  // with its level at the time of the last catalogue
  bool isUpdating_ = false;
  std::vector<OnStoreOfferRequestCompleted> requestsCompletedCallbacks_;
};

}  // namespace corvane

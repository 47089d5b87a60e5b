#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "engine/Routine.h"
#include "engine/device/PurchaseService.h"
#include "foundation/EventManager.h"
#include "foundation/Logger.h"
#include "gamedata/Keyed.h"
#include "protocol/store.h"

namespace corvane {

/// Purchases with real money. The player pays in the phone's store, the game server checks the receipt and delivers the
/// goods, and then the purchase is confirmed. Interrupted purchases continue after the next login.
class InAppPurchasesManager final : public FeatureManager {
 public:
  /// Fired when the prices are known.
  struct IAPProductsBecameAvailable : EventManagerEvent {};
  using Product = engine::PurchaseService::Product;
  using InAppPurchaseResultCallback =
      std::function<void(QxStore_PurchaseResponseResult result, const std::string& purchasedItemID)>;

  explicit InAppPurchasesManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;
  void LocalPlayerDidLogout() override { transactionHistoryLoaded_ = false; }

  bool HasValidProductsData() const { return products_.Size() > 0; }
  /// Returns null before the phone's store has reported the product.
  const Product* ProductForProductID(std::string_view iapProductID) const { return products_.Find(iapProductID); }
  /// Calls back once, at the end of the purchase.
  void PerformInAppPurchaseWithResult(const QxStore_OfferItem& offer, QxStore_PurchaseContext context,
                                      InAppPurchaseResultCallback callback);
  /// Called when the player leaves this account for good. The next account on this device gets its open purchases.
  void HandOver() const;

 private:
  using Purchase = engine::PurchaseService::Purchase;
  struct PendingPurchase {
    std::string attemptID, storeOfferID;
    Product product;
    InAppPurchaseResultCallback callback;
    std::string transactionID = {};  ///< set after payment
  };

  std::string Buyer() const;  ///< identifies this account without revealing its id
  void RequestProductData();
  void OnPurchased(const Purchase& purchase);
  engine::Routine Validate(Purchase purchase);
  engine::Routine LoadTransactionHistory();
  using Pending = std::vector<PendingPurchase>::iterator;
  Pending FindPaid(const std::string& transactionID);
  void Finish(Pending pending, QxStore_PurchaseResponseResult result);
  void Trace(const char* step, const std::string& productID, const std::string& transactionID,
             const LogData& more = {}) const;

  ClientAccountData& account_;
  Keyed<Product> products_;
  std::vector<std::string> registered_;
  std::vector<PendingPurchase> pendingPurchases_;  ///< in order of their start
  std::vector<std::string> validating_;            ///< transaction ids
  /// The last context in which each product was bought. Needed if the phone's store reports it again.
  std::map<std::string, QxStore_PurchaseContext> contexts_;
  bool transactionHistoryLoaded_ = false;
};

/// Returns the price in the phone's store, or an empty text if it is unknown.
std::string getLocalizedIAPPrice(const QxStore_OfferItem& offer);

}  // namespace corvane

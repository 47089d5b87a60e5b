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

/// What the player buys with real money: paid in the phone's store, granted by the game server once it has seen the
/// receipt, and only then confirmed. What was paid while the line broke comes after the next login.
class InAppPurchasesManager final : public FeatureManager {
 public:
  /// Their prices are known now.
  struct IAPProductsBecameAvailable : EventManagerEvent {};
  using Product = engine::PurchaseService::Product;
  using InAppPurchaseResultCallback =
      std::function<void(QxStore_PurchaseResponseResult result, const std::string& purchasedItemID)>;

  explicit InAppPurchasesManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
  void LocalPlayerDidLogout() override { transactionHistoryLoaded_ = false; }

  bool HasValidProductsData() const { return products_.Size() > 0; }
  /// Null as long as the phone's store has not named it.
  const Product* ProductForProductID(std::string_view iapProductID) const { return products_.Find(iapProductID); }
  /// Calls back once, when the purchase has ended.
  void PerformInAppPurchaseWithResult(const QxStore_OfferItem& offer, QxStore_PurchaseContext context,
                                      InAppPurchaseResultCallback callback);

 private:
  using Purchase = engine::PurchaseService::Purchase;
  struct PendingPurchase {
    std::string attemptID, storeOfferID;
    Product product;
    InAppPurchaseResultCallback callback;
    std::string transactionID = {};  ///< once it is paid
  };

  void RequestProductData();
  void OnPurchased(const Purchase& purchase);
  engine::Routine Validate(Purchase purchase);
  engine::Routine LoadTransactionHistory();
  using Pending = std::vector<PendingPurchase>::iterator;
  Pending FindPaid(const std::string& transactionID);
  void Finish(Pending pending, QxStore_PurchaseResponseResult result);
  void Trace(const char* step, const std::string& productID, const std::string& transactionID,
             const LogData& more = {}) const;

  Keyed<Product> products_;
  std::vector<std::string> registered_;
  std::vector<PendingPurchase> pendingPurchases_;  ///< in the order in which they were begun
  std::vector<std::string> validating_;            ///< transactions
  /// Where each product was begun last; what the store tells once more is delivered as it was sold.
  std::map<std::string, QxStore_PurchaseContext> contexts_;
  bool transactionHistoryLoaded_ = false;
};

/// The price that the phone's store asks; empty until it is known.
std::string getLocalizedIAPPrice(const QxStore_OfferItem& offer);

}  // namespace corvane

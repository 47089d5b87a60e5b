#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// The phone's store, where things are paid with real money. Main thread only.
class PurchaseService {
 public:
  struct Product {
    std::string id;
    float price = 0;
    std::string priceText;     ///< as the store shows it: "$0.99"
    std::string currencyCode;  ///< by ISO 4217
  };
  struct Purchase {
    std::string productID, transactionID, receipt;
  };
  enum class Failure : std::uint8_t {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
  };
  struct Listener {
    std::function<void(const std::vector<Product>&)> onReady;
    std::function<void(const std::string& reason)> onInitializeFailed;
    std::function<void(const Purchase&)> onPurchased;
    std::function<void(const std::string& productID, Failure)> onPurchaseFailed;
  };

  virtual ~PurchaseService() = default;
  /// More products, each of which can be bought again and again. What was paid and never confirmed is told again.
  virtual void Register(const std::vector<std::string>& productIDs, Listener listener) = 0;
  /// Asks the player to pay.
  virtual void Buy(const std::string& productID) = 0;
  /// The goods were delivered, or never will be.
  virtual void Confirm(const std::string& transactionID) = 0;

  /// Null where nothing can be bought.
  static PurchaseService* Current();
  static void SetCurrent(std::unique_ptr<PurchaseService> service);
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// The phone's store for purchases with real money. Main thread only.
class PurchaseService {
 public:
  struct Product {
    std::string id;
    float price = 0;
    std::string priceText;     ///< as shown by the store, for example "$0.99"
    std::string currencyCode;  ///< ISO 4217
  };
  struct Purchase {
    std::string productID, transactionID, receipt;
    std::string buyer;  ///< as given to `Buy`; empty if unknown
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
  /// Registers products that can be bought repeatedly. Reports paid purchases again that were never confirmed.
  virtual void Register(const std::vector<std::string>& productIDs, Listener listener) = 0;
  /// Starts the payment dialog. `buyer` identifies the player's account, because several may use the device. The store
  /// keeps it, so it must not reveal the player's id.
  virtual void Buy(const std::string& productID, const std::string& buyer) = 0;
  /// Confirms that the goods were delivered or never will be.
  virtual void Confirm(const std::string& transactionID) = 0;

  /// Null if purchases are not available.
  static PurchaseService* Current();
  static void SetCurrent(std::unique_ptr<PurchaseService> service);
};

}  // namespace engine

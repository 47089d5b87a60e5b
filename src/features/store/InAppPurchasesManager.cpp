/*
 * Runs real-money purchases from the tap to the server's verdict. Catalogue updates register
 * product IDs with the phone's store, whose reports then drive the rest: a payment goes through
 * OnPurchased to Validate, a failure goes straight to Finish. An attempt waits in
 * pendingPurchases_ without a transaction ID until it is paid; validating_ holds the transactions
 * whose receipts are being checked. A paid purchase may also arrive without an attempt, for
 * example after a restart, and is validated all the same. Confirm comes after the server's answer,
 * so an interrupted purchase is reported again.
 */
#include "features/store/InAppPurchasesManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "assets/Bundle.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "features/store/StoreManager.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/inapppurchases.h"
#include "services/AdSDKManager.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {
namespace {

using Result = QxStore_PurchaseResponseResult;
using engine::PurchaseService;

// Seconds between the two attempts to load the transaction history.
constexpr double historyPause = 5;
// Seconds before an unanswered receipt is sent again.
constexpr double retryPause = 10;
// Preferences key of a space-separated list that HandOver extends and OnPurchased searches.
constexpr const char* leftAccounts = "left_accounts";  // their `Buyer()`s

// Translates a failure of the phone's store into the result that callers receive. The switch has
// no default, so compilers can warn about an unhandled new value; until it is handled, it ends as
// the general RESPONSE_FAILURE, like Unknown.
Result ResultOf(PurchaseService::Failure failure) {
  using Failure = PurchaseService::Failure;
  switch (failure) {
    case Failure::PurchasingUnavailable:
    case Failure::SignatureInvalid:
      return Result::RESPONSE_FAILURE_DEVICE_INELIGIBLE_FOR_IN_APP_PURCHASES;
    case Failure::ExistingPurchasePending:
      return Result::RESPONSE_FAILURE_IAP_PENDING;
    case Failure::ProductUnavailable:
      return Result::RESPONSE_FAILURE_IAP_NOT_AVAILABLE;
    case Failure::UserCancelled:
      return Result::RESPONSE_FAILURE_USER_CANCELLED_IN_APP_PURCHASE;
    case Failure::PaymentDeclined:
      return Result::RESPONSE_FAILURE_INSUFFICIENT_FUNDS;
    case Failure::DuplicateTransaction:
      return Result::RESPONSE_FAILURE_DUPLICATE_TRANSACTION;
    case Failure::Unknown:
      break;
  }
  return Result::RESPONSE_FAILURE;
}

/// Returns an empty payload if it is invalid; the server then decides.
std::string PayloadOf(const PurchaseService::Purchase& purchase) {
  if (purchase.receipt.empty()) {
    Logger::Warning("PurchaseValidation began for a product with no receipt", Logger::LocalAndRemote,
                    {{"productID", purchase.productID}});
    return {};
  }
  try {
    // A receipt that parses but has no "Payload" also gives an empty text, without a warning.
    return JsonObject::Parse(purchase.receipt).GetOr("Payload", "");
  } catch (const std::exception&) {  // the error message could contain the receipt
    Logger::Warning("Exception processing IAP receipt JSON", Logger::LocalAndRemote,
                    {{"productID", purchase.productID}});
    return {};
  }
}

}  // namespace

void InAppPurchasesManager::LocalPlayerDidLogin() {
  registered_.clear();  // lets the phone's store report open purchases again
  // The catalogue brings the product IDs, so each update is a chance to register those not yet
  // known.
  WhileLoggedIn(EventManager::Listen<StoreManager::Updated>([this](const auto&) { RequestProductData(); }));
}

// The value goes into Buy and is compared when a purchase is reported, perhaps in a later run.
// Changing how it is computed would make open purchases look like those of another account.
std::string InAppPurchasesManager::Buyer() const { return ContentHash(account_.KesplayerGukey().ToString()); }

// Must run while account_ still has the identity of the account being left, because Buyer() reads
// it.
void InAppPurchasesManager::HandOver() const {
  engine::Preferences::SetString(leftAccounts, engine::Preferences::GetString(leftAccounts) + ' ' + Buyer());
}

// Registers just the product IDs that are new since login. With a and b registered and b and c in
// the catalogue, only c goes to the phone's store.
void InAppPurchasesManager::RequestProductData() {
  std::vector<std::string> fresh = LocalPlayer().Get<StoreManager>().IAPProductIDs();
  std::erase_if(fresh, [this](const std::string& id) { return std::ranges::count(registered_, id) > 0; });
  PurchaseService* service = PurchaseService::Current();
  // Returns before the IDs are recorded, so without a purchase service they still count as new at
  // the next update.
  if (fresh.empty() || !service) return;
  // Recorded before the store answers, so that an update in the meantime does not register them
  // twice.
  registered_.insert(registered_.end(), fresh.begin(), fresh.end());
  service->Register(
      fresh, {.onReady = Bound(this,
                               [this](const std::vector<Product>& products) {
                                 for (const Product& product : products) products_.Put(product.id, product);
                                 if (!products.empty()) EventManager::Fire(IAPProductsBecameAvailable());
                               }),
              .onInitializeFailed =
                  [](const std::string& reason) {
                    Logger::Warning("Initialization Failed: " + reason, Logger::LocalAndRemote);
                  },
              .onPurchased = Bound(this, [this](const Purchase& purchase) { OnPurchased(purchase); }),
              .onPurchaseFailed = Bound(this, [this](const std::string& productID, PurchaseService::Failure failure) {
                // A failure names just the product, not the attempt. Entries with a transaction ID
                // are paid and wait for the server, so they must not be ended here; of the others,
                // the oldest is taken.
                const auto pending = std::ranges::find_if(pendingPurchases_, [&](const PendingPurchase& its) {
                  return its.product.id == productID && its.transactionID.empty();
                });
                if (pending != pendingPurchases_.end()) Finish(pending, ResultOf(failure));
              })});
}

void InAppPurchasesManager::PerformInAppPurchaseWithResult(const QxStore_OfferItem& offer,
                                                           QxStore_PurchaseContext context,
                                                           InAppPurchaseResultCallback callback) {
  // Without a known product or a purchase service, the callback runs at once, and neither the
  // server nor the phone's store hears of an attempt.
  const Product* product = ProductForProductID(offer.iapProductID);
  if (!product || !PurchaseService::Current()) {
    Logger::Warning("ProductForProductID is returning null", Logger::LocalAndRemote,
                    {{"iapProductID", offer.iapProductID}});
    return callback(Result::RESPONSE_FAILURE_IAP_NOT_AVAILABLE, offer.iapProductID);
  }
  QxInAppPurchases_PurchaseStartMessage start;
  start.purchaseAttemptID = QxGukey::NewRandom().ToString();
  start.storeOfferID = offer.offerID;
  start.currencyCode = product->currencyCode;
  start.price = product->price;
  // Must precede Buy, because the store's reports look for this entry. It also copies the attempt
  // ID before `start` is moved into the message.
  pendingPurchases_.push_back({start.purchaseAttemptID, offer.offerID, *product, std::move(callback)});
  // Outlives the pending entry, which may be finished before the product is reported again.
  contexts_[offer.iapProductID] = context;
  CommsManager::Instance().SendServerMessage(std::move(start));
  AdSDKManager::Instance().TrackInitiateCheckoutEvent();
  PurchaseService::Current()->Buy(offer.iapProductID, Buyer());
}

/// Writes to the remote log if the server requests details.
void InAppPurchasesManager::Trace(const char* step, const std::string& productID, const std::string& transactionID,
                                  const LogData& more) const {
  if (!Session::Current().LaunchData().VerbosePurchaseLoggingEnabled) return;
  const Product* product = ProductForProductID(productID);
  LogData data{{"transaction_id", transactionID},
               {"currency", product ? product->currencyCode : ""},
               {"amount", product ? product->priceText : ""},
               {"product_id", productID}};
  data.insert(data.end(), more.begin(), more.end());
  Logger::Warning(std::string("IAPLOG - ") + step, Logger::LocalAndRemote, data);
}

// Receives new payments as well as open purchases from earlier, and starts one validation for each
// transaction at a time.
void InAppPurchasesManager::OnPurchased(const Purchase& purchase) {
  Trace("ProcessPurchase()", purchase.productID, purchase.transactionID);
  // A repeated report during validation would otherwise send the same receipt in parallel.
  if (std::ranges::count(validating_, purchase.transactionID) > 0) return;
  // A purchase without a buyer counts as the current account's, as does one from an account that
  // was handed over on this device.
  const bool isOwn = purchase.buyer.empty() || purchase.buyer == Buyer() ||
                     engine::Preferences::GetString(leftAccounts).find(purchase.buyer) != std::string::npos;
  if (!isOwn) return;  // stays open for its buyer
  validating_.push_back(purchase.transactionID);
  // Ties the payment to the oldest unpaid attempt for this product. From then on FindPaid finds it
  // by transaction. A purchase from an earlier run may have no attempt here.
  const auto pending = std::ranges::find_if(pendingPurchases_, [&](const PendingPurchase& its) {
    return its.product.id == purchase.productID && its.transactionID.empty();
  });
  if (pending != pendingPurchases_.end()) pending->transactionID = purchase.transactionID;
  engine::Run(Validate(purchase), this);
}

// Does nothing once the history is loaded; logout clears the flag. After two failed attempts the
// flag stays unset, so the next validation tries again.
engine::Routine InAppPurchasesManager::LoadTransactionHistory() {
  // Limits the wait before a paid receipt is sent.
  for (int attempt = 0; attempt < 2 && !transactionHistoryLoaded_; ++attempt) {
    if (attempt > 0) co_await engine::RealSeconds(historyPause);
    const auto history = co_await CommsManager::Instance().Request(QxInAppPurchases_LoadTransactionHistoryRequest(),
                                                                   {.shield = TapShieldType::None, .timeout = 10});
    if (!history || !history->success) continue;
    transactionHistoryLoaded_ = true;
    AdSDKManager::Instance().OnTransactionHistoryLoaded(history->histories);
  }
}

// Takes the purchase by value, because the routine outlives the store's report. Iterators into
// pendingPurchases_ are looked up again after each wait, as other purchases may change the vector
// meanwhile.
engine::Routine InAppPurchasesManager::Validate(Purchase purchase) {
  // Comes first so that the ad SDK gets the history, if it can be loaded, before the revenue of
  // this purchase.
  co_await LoadTransactionHistory();
  if (!HasValidProductsData()) {  // the phone's store will report it again
    // Without this, OnPurchased would ignore the repeated report.
    std::erase(validating_, purchase.transactionID);
    co_return;
  }

  QxInAppPurchases_ProcessPurchaseWithReceiptMessage ask;
  ask.receipt = PayloadOf(purchase);
  ask.platform = engine::Device::Current().channel;
  ask.productID = purchase.productID;
  ask.transactionID = purchase.transactionID;
  if (const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForIAPProductID(purchase.productID))
    ask.storeOfferID = offer->offerID;
  if (const Product* product = ProductForProductID(purchase.productID)) {
    ask.currencyCode = product->currencyCode;
    ask.price = product->price;
  }
  const auto begun = FindPaid(purchase.transactionID);
  // Purchases continued from an earlier run have no attempt in memory.
  ask.purchaseAttemptID = begun == pendingPurchases_.end() ? "unavailable" : begun->attemptID;
  if (const auto context = contexts_.find(purchase.productID); context != contexts_.end())
    ask.context = context->second;
  Trace("Validating Receipt", purchase.productID, purchase.transactionID);
  const RequestOptions options{.shield = TapShieldType::None, .timeout = 20};
  // `ask` is not moved, since the loop below sends the same request again.
  auto verdict = co_await CommsManager::Instance().Request(ask, options);
  while (!verdict) {  // the player has paid, so try until the server answers
    Logger::Error("Timeout purchasing in app purchase", Logger::LocalAndRemote,
                  {{"transactionID", purchase.transactionID}, {"productID", purchase.productID}});
    const auto pending = FindPaid(purchase.transactionID);
    // Frees the waiting caller after the first timeout while the validation goes on. Finish
    // removes the entry, so later rounds and the final verdict find none and the callback runs
    // once.
    if (pending != pendingPurchases_.end()) Finish(pending, Result::RESPONSE_FAILURE_TIMEOUT);
    co_await engine::RealSeconds(retryPause);
    verdict = co_await CommsManager::Instance().Request(ask, options);
  }
  std::erase(validating_, purchase.transactionID);
  const auto pending = FindPaid(purchase.transactionID);
  auto& store = LocalPlayer().Get<StoreManager>();
  store.HandleStoreOffersUpdatedMessage(verdict->offersUpdatedMsg);
  const auto* offer = store.GetStoreOfferForIAPProductID(purchase.productID);
  if (offer && offer->refreshClientStoreOnPurchase) store.RequestOffers();
  // Reached after any answer, including a refusal, which closes the purchase too. Confirming
  // before the answer would give up the store's repeated report if the game stopped in between.
  PurchaseService::Current()->Confirm(purchase.transactionID);
  if (verdict->success) {
    Trace("ConfirmProductPurchase()", purchase.productID, purchase.transactionID);
    AdSDKManager::Instance().TrackRevenueEvent(verdict->adSDKCurrencyCode, verdict->adSDKRevenue,
                                               purchase.transactionID, verdict->dateCreatedMsTs);
    if (verdict->adSDKRevenue == 0)
      Logger::Warning("Unable to determine revenue for confirmed product purchase.", Logger::LocalAndRemote,
                      {{"storeSpecificId", purchase.productID}});
  }
  if (pending != pendingPurchases_.end())
    Finish(pending, verdict->success ? Result::RESPONSE_SUCCESS : Result::RESPONSE_FAILURE_INVALID_IAP_RECEIPT);
}

// Expects a non-empty ID: an empty one would match an attempt that is not yet paid.
InAppPurchasesManager::Pending InAppPurchasesManager::FindPaid(const std::string& transactionID) {
  return std::ranges::find(pendingPurchases_, transactionID, &PendingPurchase::transactionID);
}

// Ends an attempt, whatever the result. The iterator must point to an entry and is invalid
// afterwards.
void InAppPurchasesManager::Finish(Pending pending, Result result) {
  // Moved out and erased before the callback, which may start another purchase and so change the
  // vector.
  const PendingPurchase its = std::move(*pending);
  pendingPurchases_.erase(pending);
  Trace("FinishPendingPurchaseCallback()", its.product.id, its.transactionID,
        {{"result", std::string(convertToString(result, NamesOf(result)))}});
  // Everything but success is reported to the server as the end of the attempt, including a
  // timeout after payment.
  if (result != Result::RESPONSE_SUCCESS) {
    QxInAppPurchases_PurchaseFailMessage fail;
    fail.purchaseAttemptID = its.attemptID;
    fail.storeOfferID = its.storeOfferID;
    fail.currencyCode = its.product.currencyCode;
    fail.price = its.product.price;
    fail.status = result == Result::RESPONSE_FAILURE_USER_CANCELLED_IN_APP_PURCHASE ? "canceled" : "error";
    CommsManager::Instance().SendServerMessage(std::move(fail));
  }
  Logger::Guard([&] { its.callback(result, its.product.id); }, Logger::LocalAndRemote);
}

// Turns "₪12.90" into "ILS12.90", for example; other prices stay as the phone's store formats
// them.
std::string getLocalizedIAPPrice(const QxStore_OfferItem& offer) {
  const auto* product = LocalPlayer().Get<InAppPurchasesManager>().ProductForProductID(offer.iapProductID);
  // The game's fonts do not have the shekel sign.
  return product ? ReplaceAll(product->priceText, "₪", "ILS") : std::string();
}

}  // namespace corvane

/*
 * Keeps each paid purchase in the preferences until it is confirmed. `Buy` opens a dialog, whose
 * confirmation leads to `Pay`, which stores the purchase and reports it. `Register` must come
 * first, because it sets the listener that the other steps call, and it reports stored purchases
 * again.
 */
#include "services/PurchaseStandIn.h"

#include "assets/Assets.h"
#include "engine/files/Preferences.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

constexpr const char* OpenPurchases = "open_purchases";  // maps transactions to "product buyer"

JsonObject ReadOpen() {
  JsonObject open;
  const std::string stored = engine::Preferences::GetString(OpenPurchases);
  if (!stored.empty()) Logger::Guard([&] { open = JsonObject::Parse(stored); });
  return open;
}

JsonObject ReadPrices() {
  // Without the file there are no prices: `Register` offers nothing and `Buy` fails with
  // `ProductUnavailable`.
  const AssetData file = Assets::ReadBuiltIn("GameData/store_products");
  return file ? JsonObject::Parse(file.Text()) : JsonObject();
}

// Splits at the first space, so a product id must not contain one. "gems5 p42" gives product
// "gems5" and buyer "p42". Without a space the whole text is the product and the buyer is empty;
// the second `min` keeps `substr` from starting beyond the end, which would throw.
engine::PurchaseService::Purchase PurchaseOf(const std::string& transactionID, const std::string& bought) {
  const std::size_t end = std::min(bought.find(' '), bought.size());
  const std::string productID = bought.substr(0, end), buyer = bought.substr(std::min(end + 1, bought.size()));
  JsonObject receipt;
  receipt.Put("Payload", productID + '|' + transactionID);
  return {productID, transactionID, receipt.ToJson(), buyer};
}

}  // namespace

void PurchaseStandIn::Register(const std::vector<std::string>& productIDs, Listener listener) {
  listener_ = std::move(listener);
  const JsonObject prices = ReadPrices();
  std::vector<Product> products;
  for (const std::string& id : productIDs) {
    if (!prices.Has(id)) continue;
    const JsonObject& its = prices.GetObject(id);
    products.push_back({id, its.Get<float>("price"), its.Get<std::string>("text"), its.Get<std::string>("currency")});
  }
  // The listener learns the products before it gets any purchase of them.
  listener_.onReady(products);
  for (const auto& [transaction, bought] : ReadOpen()) {
    const Purchase purchase = PurchaseOf(transaction, bought.ToOr(std::string()));
    // Purchases of products that are not in the list stay stored, and a later `Register` that
    // includes them reports them.
    if (std::ranges::count(productIDs, purchase.productID) > 0) listener_.onPurchased(purchase);
  }
}

void PurchaseStandIn::Buy(const std::string& productID, const std::string& buyer) {
  const JsonObject prices = ReadPrices();
  if (!prices.Has(productID)) return listener_.onPurchaseFailed(productID, Failure::ProductUnavailable);
  // The callbacks hold `this` and copies of the ids, so this object must outlive the dialog.
  CorvaneDialogPresenter::PresentDefaultSystemDialog(
      {.title = "payment_title",
       .message = Localized("payment_message", {prices.GetObject(productID).Get<std::string>("text")}),
       .onConfirmed = [this, productID, buyer] { Pay(productID, buyer); },
       .onCancelled = [this, productID] { listener_.onPurchaseFailed(productID, Failure::UserCancelled); },
       .showsCancelButton = true,
       .confirmButtonTitle = "payment_confirm",
       .ignoresShields = true});  // the purchase itself waits behind one
}

void PurchaseStandIn::Pay(const std::string& productID, const std::string& buyer) {
  const std::string transaction = QxGukey::NewRandom().ToString(), bought = productID + ' ' + buyer;
  JsonObject open = ReadOpen();
  open.Put(transaction, bought);
  // Stored before it is reported. If the game stops in between, the next `Register` still finds
  // the purchase, and a listener can call `Confirm` immediately.
  engine::Preferences::SetString(OpenPurchases, open.ToJson());
  listener_.onPurchased(PurchaseOf(transaction, bought));
}

void PurchaseStandIn::Confirm(const std::string& transactionID) {
  // Copies everything except the confirmed transaction, so an unknown id changes nothing.
  JsonObject left;
  for (const auto& [transaction, product] : ReadOpen())
    if (transaction != transactionID) left.Put(transaction, product);
  engine::Preferences::SetString(OpenPurchases, left.ToJson());
}

}  // namespace corvane

#include "features/store/OfferPurchase.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "features/store/StorePurchaseConfirmDialog.h"
#include "features/store/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Lives as long as its callbacks. The catalogue may change meanwhile.
struct Purchase {
  QxStore_OfferItem offer;
  PurchaseOptions options;

  bool IsContextual() const { return options.context == QxStore_PurchaseContext::StoreContextual; }
  std::string Name() const { return Localized(offer.displayID); }
  void Tell(bool success) const {
    if (options.onResponse) options.onResponse(success);
  }
};
using PurchasePtr = std::shared_ptr<const Purchase>;

void Fail(const std::string& why) {
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "store_purchase_failed", .message = why});
}

/// Otherwise the player has been told why not, or sees where to get what is missing.
bool CanBuy(const QxStore_OfferItem& offer) {
  const auto& store = LocalPlayer().Get<StoreManager>();
  if (!store.CanAffordStoreOffer(offer.offerID)) {
    const auto& price = offer.price.currencyPairs;
    if (price.empty() || !PresentStoreContextualDialogForCurrencyID(price[0].currencyKey))
      Fail("store_insufficient_currency");
    return false;
  }
  if (!store.IsLimitedOffer(offer.offerID) || store.GetRedeemsRemainingForLimitedOffer(offer.offerID) > 0) return true;
  Fail("store_no_purchases_remaining");
  return false;
}

void ShowThanks(const Purchase& purchase) {
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "store_purchase_successful",
       .message = Localized(purchase.IsContextual() ? "store_purchase_contextual_success_message"
                                                    : "store_purchase_voucher_success_message",
                            {purchase.Name()})});
  if (purchase.offer.hasGuildMemberItems) EventManager::Fire(GuildGiftBought());
}

void Finish(const Purchase& purchase, const QxStore_PurchaseOfferResponse* response) {
  const bool success = response && response->success;
  if (!purchase.IsContextual()) purchase.Tell(success);
  if (success) {
    auto& store = LocalPlayer().Get<StoreManager>();
    store.HandleStoreOffersUpdatedMessage(response->updatedOffersMessage);
    store.HandleOfferPurchased(purchase.offer);
    ShowThanks(purchase);
    if (purchase.IsContextual()) EventManager::Fire(StoreOfferRequestCompletedMessage(true));
  } else {
    Fail(response ? response->failReasonStr : "store_purchase_failed_timeout_message");
  }
  if (purchase.IsContextual()) purchase.Tell(success);
}

void Buy(const PurchasePtr& purchase) {
  LocalPlayer().Get<StoreManager>().RequestPurchaseWithOfferId(
      purchase->offer.offerID, purchase->IsContextual(),
      [purchase](const QxStore_PurchaseOfferResponse* response) { Finish(*purchase, response); });
}

/// With the price on it.
std::string ConfirmButtonTitle(const QxStore_OfferItem& offer) {
  if (offer.price.currencyPairs.empty()) return Localized("store_confirm_purchase");
  const QxCurrency_Pair& price = offer.price.currencyPairs[0];
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  return Localized(price.currencyAmount < 1 ? "store_confirm_purchase" : "store_confirm_purchase_with_price",
                   {currency ? Localized(currency->IconString) : price.currencyKey, price.currencyAmount});
}

void AskPlainly(const PurchasePtr& purchase) {
  const QxStore_OfferItem& offer = purchase->offer;
  if (!CanBuy(offer)) return;
  const bool isFree = offer.price.currencyPairs.empty() || offer.price.currencyPairs[0].currencyAmount < 1;
  if (isFree && offer.isContextual && !purchase->IsContextual()) return Buy(purchase);
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "store_purchase_confirm_title",
       .message = Localized("store_purchase_confirm_message", {purchase->Name()}),
       .onConfirmed = [purchase] { Buy(purchase); },
       .showsCancelButton = true,
       .confirmButtonTitle =
           purchase->IsContextual() ? "default_dialog_confirm_button_title" : ConfirmButtonTitle(offer)});
}

}  // namespace

void ConsiderPurchaseOffer(const QxStore_OfferItem& offer, PurchaseOptions options) {
  const auto purchase = std::make_shared<Purchase>(Purchase{offer, std::move(options)});
  if (!offer.iapProductID.empty()) return Fail("store_purchase_offer_notavailable");  // there is nobody to pay
  const std::string dialog = purchase->options.confirmDialogName.value_or(offer.confirmDialogName);
  if (dialog.empty() || !engine::Templates::Has(dialog)) return AskPlainly(purchase);
  DisplayConfirmOfferDialogWithOfferAndName(offer, dialog, {.onConfirmed = [purchase] {
                                              if (CanBuy(purchase->offer)) Buy(purchase);
                                            }});
}

void DisplayConfirmOfferDialogWithOfferAndName(const QxStore_OfferItem& offer, const std::string& confirmDialogName,
                                               ConfirmDialogCallbacks callbacks) {
  ScreenDirector::Director().PushDialogWithKey(
      confirmDialogName, [offer, callbacks = std::move(callbacks)](StorePurchaseConfirmDialog& dialog) {
        dialog.SetOffer(offer);
        dialog.SetOnCloseButtonClickedCallback(callbacks.onCloseClicked);
        dialog.onConfirmed = callbacks.onConfirmed;
        dialog.onCancelled = callbacks.onCancelled;
      });
}

}  // namespace corvane

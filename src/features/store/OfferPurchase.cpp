/*
 * Leads an offer from the tap to the thanks or the error message. ConsiderPurchaseOffer asks the
 * player first, while CheckEligibilityAndBuy goes on directly; both check limits and funds with
 * CanBuy and then reach Buy. There the path splits: offers with a product ID go through an
 * eligibility request and InAppPurchasesManager to FinishPayment, the others through StoreManager
 * to Finish. One shared Purchase, with its own copy of the offer, travels through all callbacks.
 */
#include "features/store/OfferPurchase.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "features/store/StorePurchaseConfirmDialog.h"
#include "features/store/events.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "session/Session.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Shared by the callbacks of a purchase, because the catalogue may change in the meantime.
struct Purchase {
  QxStore_OfferItem offer;
  PurchaseOptions options;

  bool IsContextual() const { return options.context == QxStore_PurchaseContext::StoreContextual; }
  bool IsForMoney() const { return !offer.iapProductID.empty(); }
  // A name given in the options takes precedence over the offer's own.
  std::string Name() const { return Localized(options.nameKey.empty() ? offer.displayID : options.nameKey); }
  void Tell(bool success) const {
    if (options.onResponse) options.onResponse(success);
  }
};
using PurchasePtr = std::shared_ptr<const Purchase>;

void Fail(const std::string& why) { TellPlayer("store_purchase_failed", why); }

/// If it returns false, the player has been told the reason or sees where to get the missing currency.
bool CanBuy(const QxStore_OfferItem& offer) {
  const auto& store = LocalPlayer().Get<StoreManager>();
  // Affordability is checked just for in-game currency; for real money, the phone's store decides.
  if (offer.iapProductID.empty() && !store.CanAffordStoreOffer(offer.offerID)) {
    // With several currencies, the first one decides which dialog is offered. The plain message
    // appears if there is no price or no such dialog.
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
       .message =
           Localized(purchase.IsContextual() ? purchase.IsForMoney() ? "store_purchase_contextual_iap_success_message"
                                                                     : "store_purchase_contextual_success_message"
                                             : "store_purchase_voucher_success_message",
                     {purchase.Name()})});
  // Follows from the offer's content, so it is fired for both kinds of payment.
  if (purchase.offer.hasGuildMemberItems) EventManager::Fire(GuildGiftBought());
}

// Ends a purchase with in-game currency. A null response means that the outcome is unknown, which
// is why the player gets a different message than after a refusal.
void Finish(const Purchase& purchase, const QxStore_PurchaseOfferResponse* response) {
  const bool success = response && response->success;
  // Ordinary purchases report to the caller before any dialog or catalogue change, contextual ones
  // at the very end.
  if (!purchase.IsContextual()) purchase.Tell(success);
  if (success) {
    auto& store = LocalPlayer().Get<StoreManager>();
    store.HandleStoreOffersUpdatedMessage(response->updatedOffersMessage);
    store.HandleOfferPurchased(purchase.offer);
    ShowThanks(purchase);
    if (purchase.IsContextual()) EventManager::Fire(StoreOfferRequestCompletedMessage(true));
  } else if (response) {
    Fail(response->failReasonStr);
  } else {  // the player may have paid
    TellPlayer("connection_lost_title", purchase.IsContextual() ? "store_purchase_contextual_unclear_message"
                                                                : "store_purchase_unclear_message");
  }
  if (purchase.IsContextual()) purchase.Tell(success);
}

// Ends a purchase with real money. The catalogue is not touched here, because
// InAppPurchasesManager has already applied the server's update.
void FinishPayment(const Purchase& purchase, QxStore_PurchaseResponseResult result) {
  using Result = QxStore_PurchaseResponseResult;
  // The player cancelled on purpose, so there is no message, and onResponse is not called either.
  if (result == Result::RESPONSE_FAILURE_USER_CANCELLED_IN_APP_PURCHASE) return;
  const bool success = result == Result::RESPONSE_SUCCESS;
  if (!purchase.IsContextual()) purchase.Tell(success);
  if (success) {
    ShowThanks(purchase);
    if (purchase.IsContextual()) EventManager::Fire(StoreOfferRequestCompletedMessage(true));
    return;
  }
  const std::string why(convertToString(result, NamesOf(result)));
  // The receipt is still being sent again in the background, so the player hears of a successful
  // payment although the caller was told false.
  if (result == Result::RESPONSE_FAILURE_TIMEOUT)  // only possible after the payment
    TellPlayer("store_purchase_successful", "store_paid_message");
  else
    Fail(why);
  Logger::Error("Store purchase failed", Logger::LocalAndRemote, {{"error", why}, {"offerID", purchase.offer.offerID}});
}

// Asks the server before the phone's store opens, so that an offer no longer available is refused
// before the player pays.
void Pay(const PurchasePtr& purchase) {
  if (!Session::Current().TakesRequests()) return Fail("store_purchase_failed_not_loggedIn");
  QxStore_CheckOfferEligibilityRequest ask;
  ask.storeOfferID = purchase->offer.offerID;
  CommsManager::Instance().Request(
      std::move(ask), {.timeout = 10},
      [purchase](ResponseResult result, const QxStore_CheckOfferEligibilityResponse* response) {
        if (!response) return TellFailure(result, response);
        if (!response->success) return TellPlayer("refusal_title", "store_purchase_offer_notavailable");
        LocalPlayer().Get<InAppPurchasesManager>().PerformInAppPurchaseWithResult(
            purchase->offer, purchase->options.context,
            [purchase, shield = ScreenDirector::Director().RequestWaitingShield()](
                QxStore_PurchaseResponseResult result, const std::string&) mutable {
              shield.reset();
              FinishPayment(*purchase, result);
            });
      });
}

void Buy(const PurchasePtr& purchase) {
  if (purchase->IsForMoney()) return Pay(purchase);
  LocalPlayer().Get<StoreManager>().RequestPurchaseWithOfferId(
      purchase->offer.offerID, purchase->IsContextual(),
      [purchase](const QxStore_PurchaseOfferResponse* response) { Finish(*purchase, response); });
}

/// Includes the price.
std::string ConfirmButtonTitle(const QxStore_OfferItem& offer) {
  if (!offer.iapProductID.empty())
    return Localized("store_confirm_purchase_with_iap_price", {getLocalizedIAPPrice(offer)});
  if (offer.price.currencyPairs.empty()) return Localized("store_confirm_purchase");
  const QxCurrency_Pair& price = offer.price.currencyPairs[0];
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  // An amount of 0 gives the plain title, 1 or more the title with icon and amount. If the
  // currency is unknown, its key stands in for the icon.
  return Localized(price.currencyAmount < 1 ? "store_confirm_purchase" : "store_confirm_purchase_with_price",
                   {currency ? Localized(currency->IconString) : price.currencyKey, price.currencyAmount});
}

// Asks with the basic dialog. CanBuy runs before the question here, whereas offers with their own
// dialog are checked after the confirmation.
void AskPlainly(const PurchasePtr& purchase) {
  const QxStore_OfferItem& offer = purchase->offer;
  if (!CanBuy(offer)) return;
  // Free means no product ID and either no price or a first amount below 1.
  const bool isFree =
      !purchase->IsForMoney() && (offer.price.currencyPairs.empty() || offer.price.currencyPairs[0].currencyAmount < 1);
  // A free contextual offer taken outside the contextual flow needs no question.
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

// Chooses between the offer's own dialog and the plain one. The options are moved into the shared
// purchase, so they must be read through `its` from then on.
void ConsiderPurchaseOffer(const QxStore_OfferItem& offer, PurchaseOptions options) {
  const auto purchase = std::make_shared<Purchase>(Purchase{offer, std::move(options)});
  const PurchaseOptions& its = purchase->options;
  // Without real money, a name in the options wins even if it is empty, which selects the plain
  // dialog. With real money, the offer's dialog is used only if showConfirmDialog is set.
  const std::string dialog = !purchase->IsForMoney() ? its.confirmDialogName.value_or(offer.confirmDialogName)
                             : its.showConfirmDialog ? offer.confirmDialogName
                                                     : std::string();
  if (dialog.empty() || !engine::Templates::Has(dialog)) return AskPlainly(purchase);
  DisplayConfirmOfferDialogWithOfferAndName(offer, dialog, {.onConfirmed = [purchase] {
                                              // Checked at confirmation, since funds and remaining
                                              // purchases may have changed while the dialog was
                                              // open.
                                              if (CanBuy(purchase->offer)) Buy(purchase);
                                            }});
}

// For callers that need no further confirmation; if CanBuy refuses, nothing is bought and
// onResponse is not called.
void CheckEligibilityAndBuy(const QxStore_OfferItem& offer, PurchaseOptions options) {
  if (CanBuy(offer)) Buy(std::make_shared<Purchase>(Purchase{offer, std::move(options)}));
}

void DisplayConfirmOfferDialogWithOfferAndName(const QxStore_OfferItem& offer, const std::string& confirmDialogName,
                                               ConfirmDialogCallbacks callbacks) {
  // The offer and callbacks are captured by value, so the setup does not depend on the caller's
  // objects still existing.
  ScreenDirector::Director().PushDialogWithKey(
      confirmDialogName, [offer, callbacks = std::move(callbacks)](StorePurchaseConfirmDialog& dialog) {
        dialog.SetOffer(offer);
        dialog.SetOnCloseButtonClickedCallback(callbacks.onCloseClicked);
        dialog.onConfirmed = callbacks.onConfirmed;
        dialog.onCancelled = callbacks.onCancelled;
      });
}

}  // namespace corvane

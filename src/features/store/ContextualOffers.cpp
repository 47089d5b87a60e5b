#include "features/store/ContextualOffers.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePurchaseConfirmDialog.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "session/BuildConfig.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/PopUpManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using OnComplete = ContextualOffers::OnHandleContextualOfferComplete;

StoreManager& Store() { return LocalPlayer().Get<StoreManager>(); }

bool IsFree(const QxStore_OfferItem& offer) {
  const auto& price = offer.price.currencyPairs;
  return offer.iapProductID.empty() && (price.empty() || price[0].currencyAmount == 0);
}

/// Asks for confirmation if the offer disappears when it is closed.
void AskBeforeClosing(const QxStore_ContextualOffer& its, StorePurchaseConfirmDialog& dialog, const OnComplete& done) {
  const auto close = [offer = engine::Ref(&dialog), done] {
    if (offer) ScreenDirector::Director().Close(*offer);
    done();
  };
  if (its.duration <= 0)
    return BasicDialogPresenter::PresentBasicDialog("BasicDialog02",
                                                    {.title = "contextual_offer_close_confirm_title",
                                                     .message = "contextual_offer_close_confirm_message",
                                                     .onConfirmed = close,
                                                     .showsCancelButton = true,
                                                     .confirmButtonTitle = "contextual_offer_close_confirm_button_yes",
                                                     .cancelButtonTitle = "contextual_offer_close_confirm_button_no"});
  if (its.closeTitleTxt.empty() || its.closeMsgTxt.empty()) return close();
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = its.closeTitleTxt,
       .message = Localized(its.closeMsgTxt, {TimeTools::GetPrettyLongStringForSeconds(its.duration)}),
       .onConfirmed = close});
}

}  // namespace

void ContextualOffers::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  WhileLoggedIn(comms.AddServerMessageListener<QxStore_OnContextualOfferTriggeredMessage>(
      [this](const auto& message) { OnTriggered(message.contextualOfferID); }));
  WhileLoggedIn(comms.AddServerMessageListener<QxStore_OnContextualOffersScheduledMessage>([this](const auto& message) {
    scheduled_.clear();
    for (const QxStore_ContextualOffer& its : message.contextualOffers)
      if (!IsScheduled(its.contextualOfferID)) scheduled_.push_back(its);
  }));
  comms.Request(QxStore_ContextualOffersScheduledRequest(), {.shield = TapShieldType::None, .timeout = 10},
                [](ResponseResult, const QxStore_ContextualOffersScheduledResponse*) {});
}

bool ContextualOffers::IsScheduled(std::string_view contextualOfferID) const {
  return std::ranges::count(scheduled_, contextualOfferID, &QxStore_ContextualOffer::contextualOfferID) > 0;
}

std::shared_ptr<void> ContextualOffers::SetContextualOfferTriggeredCallback(ContextualOfferTriggeredCallback callback) {
  const auto hold = std::make_shared<ContextualOfferTriggeredCallback>(std::move(callback));
  interceptor_ = hold;
  return hold;
}

void ContextualOffers::OnTriggered(const std::string& contextualOfferID) {
  const auto handle = [this, contextualOfferID] {
    if (!Store().GetContextualOfferByID(contextualOfferID)) return false;
    if (const auto interceptor = interceptor_.lock())
      (*interceptor)(contextualOfferID);
    else
      HandleContextualOffer(contextualOfferID);
    return true;
  };
  if (handle()) return;
  Store().RequestOffers(Bound(this, [handle](bool) {
    if (!handle())
      Logger::Warning(
          "Store - Client received an contextual offer trigger that the contextual offers data doesn't have",
          Logger::LocalAndRemote);
  }));
}

bool ContextualOffers::HandleContextualOffer(const std::string& contextualOfferID, OnComplete onComplete) {
  const QxStore_ContextualOffer* its = Store().GetContextualOfferByID(contextualOfferID);
  return its && Show(*its, std::move(onComplete));
}

bool ContextualOffers::Show(const QxStore_ContextualOffer& its, OnComplete onComplete) {
  const std::string offerID = Store().OfferIDOf(its);
  const QxStore_OfferItem* found = Store().GetStoreOfferForOfferID(offerID);
  if (!found) {
    Logger::Error("StoreManager.HandleContextualOffer offer is NULL!!!", Logger::LocalAndRemote,
                  {{"offerID", offerID}, {"contextualOfferID", its.contextualOfferID}});
    return false;
  }
  QxStore_OnContextualOfferShownMessage shown;
  shown.contextualOfferID = its.contextualOfferID;
  CommsManager::Instance().SendServerMessage(std::move(shown));

  const OnComplete done = onComplete ? std::move(onComplete) : [] {};
  const auto buy = [offer = *found, done] {
    ConsiderPurchaseOffer(offer, {.confirmDialogName = "", .showConfirmDialog = false, .onResponse = [done](bool) {
                                    Store().RequestOffers();
                                    done();
                                  }});
  };
  const auto decline = [id = its.contextualOfferID, done] {
    QxStore_OnContextualOfferDeclinedMessage declined;
    declined.contextualOfferID = id;
    CommsManager::Instance().SendServerMessage(std::move(declined));
    done();
  };
  DisplayConfirmOfferDialogWithOfferAndName(
      *found, its.dialogName,
      {.onConfirmed = buy, .onCancelled = decline, .onCloseClicked = [its, done](StorePurchaseConfirmDialog& dialog) {
         AskBeforeClosing(its, dialog, done);
       }});
  return true;
}

bool ContextualOffers::HandleContextualOfferScheduled() {
  const DateTime now = ClientTime::CurrentTime();
  const auto pause = TimeSpan::FromSeconds(GameData::Current().gameDefs.GetOr("contextual_offers_interval_seconds", 0));
  if (!PopUpManager::AllowPopups() || (lastShown_.IsSet() && now <= lastShown_ + pause)) return false;
  while (!scheduled_.empty()) {
    const QxStore_ContextualOffer next = scheduled_.front();
    scheduled_.erase(scheduled_.begin());
    const QxStore_OfferItem* offer = Store().GetStoreOfferForOfferID(Store().OfferIDOf(next), true);
    if (offer && !IsFree(*offer) && !BuildConfig::GetBoolConfigValue("ENABLE_TIMED_DIALOGS")) return false;
    lastShown_ = now;
    if (Show(next, nullptr)) return true;
  }
  return false;
}

}  // namespace corvane

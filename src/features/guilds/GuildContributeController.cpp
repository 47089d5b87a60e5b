#include "features/guilds/GuildContributeController.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/OfferPurchase.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

void ShowText(const engine::Ref<engine::Text>& label, const std::string& text) {
  SafeSetActive(label, !text.empty());
  NullSafeSetText(label, text);
}

}  // namespace

void GuildContributeController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("contributeButton", contributeButton_);
  bind("titleText", titleText_);
  bind("subtitleText", subtitleText_, Optional);
  bind("priceText", priceText_, Optional);
  bind("saleBanner", saleBanner_, Optional);
  bind("saleText", saleText_, Optional);
  bind("timeUntilNextRefreshText", timeUntilNextRefreshText_, Optional);
  bind("timeRemainingText", timeRemainingText_, Optional);
  bind("purchasesLeftText", purchasesLeftText_, Optional);
  bind("maxPurchasesText", maxPurchasesText_, Optional);
  bind("offerImage", offerImage_, Optional);
}

void GuildContributeController::OnCreated() {
  contributeButton_->onClick.Add([this] { Confirm(); });
  Listen<StoreManager::Updated>([this](const auto&) { Refresh(); });
}

void GuildContributeController::OnEnabled() { Run(WatchPeriod()); }

engine::Routine GuildContributeController::WatchPeriod() {
  for (;;) {
    if (Session::Current().HasLocalPlayer()) Refresh();
    co_await engine::RealSeconds(1);
  }
}

void GuildContributeController::SetOfferID(const std::string& offerID) {
  offerID_ = offerID;
  ShowOffer();
  Refresh();
}

void GuildContributeController::ShowOffer() {
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID_);
  ShowText(titleText_, offer ? Localized(offer->displayID) : "");
  ShowText(subtitleText_, offer && !offer->displaySubtitle.empty() ? Localized(offer->displaySubtitle) : "");
  ShowText(priceText_, offer ? GetCurrencyPriceStringForOffer(*offer) : "");
  ShowText(maxPurchasesText_,
           offer && offer->refreshType != QxStore_OfferRefreshType::none ? GetLimitText(*offer) : "");
  const std::int64_t original = offer ? GetOriginalPrice(*offer) : StoreManager::INVALID_ORIGINAL_PRICE_AMOUNT;
  SafeSetActive(saleBanner_, original > 0);  // offers that were free before are not on sale
  if (original > 0) {
    const auto price = static_cast<double>(offer->price.currencyPairs[0].currencyAmount);
    const double was = static_cast<double>(original);
    NullSafeSetTextFromLoc(saleText_, "store_sale_with_amount", {std::nearbyint((was - price) / was * 100)});
  }
  const bool hasImage = offer && !offer->displayImage.empty();
  SafeSetActive(offerImage_, hasImage);
  if (hasImage)
    SafeSetSpriteAsync(offerImage_, GetBundleNameForStoreOffer(*offer),
                       GetImageNameForStoreOfferImageString(offer->displayImage));
}

void GuildContributeController::Refresh() {
  const auto& store = LocalPlayer().Get<StoreManager>();
  const bool isSold = store.GetStoreOfferForOfferID(offerID_, true) != nullptr;
  const bool canGive = isSold && (!store.IsLimitedOffer(offerID_) || store.CanRedeemLimitedOffer(offerID_));
  contributeButton_->SetInteractable(canGive && !(anyContributionInProgress && anyContributionInProgress()));
  ShowPeriod();
}

void GuildContributeController::ShowPeriod() {
  auto& store = LocalPlayer().Get<StoreManager>();
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID_, true);
  std::string left, next, pause;
  if (offer && store.IsLimitedOffer(offerID_)) {
    const std::int32_t remaining = store.GetRedeemsRemainingForLimitedOffer(offerID_);
    const TimeSpan wait = store.GetTimeRemainingForLimitedOffer(offerID_);
    if (remaining > 0) left = Localized("store_purchases_remaining", {remaining});
    if (remaining > 0 && wait > TimeSpan())
      pause = Localized("store_refresh_time_remaining", {TimeTools::GetPrettyStringForTime(wait)});
    if (remaining < 1) next = GetRefreshTimeText(*offer);
  }
  ShowText(purchasesLeftText_, left);
  ShowText(timeUntilNextRefreshText_, next);
  ShowText(timeRemainingText_, pause);
}

void GuildContributeController::Confirm() {
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID_);
  if (!offer || offer->confirmDialogName.empty() || !onContribute) return;
  if (offer->confirmDialogName == "none") return onContribute(offerID_);
  DisplayConfirmOfferDialogWithOfferAndName(*offer, offer->confirmDialogName,
                                            {.onConfirmed = Bound(this, [this] { onContribute(offerID_); })});
}

void GuildContributionCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("offerIDs", offerIDs_);
}

std::int32_t GuildContributionCountControl::GetCount() {
  const auto& store = LocalPlayer().Get<StoreManager>();
  return static_cast<std::int32_t>(std::ranges::count_if(offerIDs_, [&](const std::string& id) {
    return store.IsLimitedOffer(id) && store.CanAffordStoreOffer(id) &&
           store.GetRedeemsRemainingForLimitedOffer(id) > 0;
  }));
}

}  // namespace corvane

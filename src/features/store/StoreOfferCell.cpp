#include "features/store/StoreOfferCell.h"

#include "account/ClientAccountData.h"
#include "account/PersonalText.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreOfferNewCountControl.h"
#include "features/store/events.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "gamedata/Timespans.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void StoreOfferCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("offerTitleText", offerTitleText_);
  bind("offerDescriptionText", offerDescriptionText_, Optional);
  bind("offerExpirationText", offerExpirationText_, Optional);
  bind("offerCurrencyAmountText", offerCurrencyAmountText_);
  bind("offerImage", offerImage_, Optional);
  bind("offerLockImage", offerLockImage_, Optional);
  bind("goalDisplayText", goalDisplayText_, Optional);
  bind("saleBanner", saleBanner_, Optional);
  bind("saleText", saleText_, Optional);
  bind("newCount", newCount_, Optional);
}

void StoreOfferCell::SetOffer(const QxStore_OfferItem& offer) {
  offer_ = offer;
  isTimed_ = offer.isContextual || offer.maxNumPurchases > 0 || offer.endTime > TimeTools::javaStartDate ||
             !offer.augmentations.empty();
  if (newCount_) {
    newCount_->offerIDs = {offer.offerID};
    newCount_->Configure();
  }
  NullSafeSetText(offerTitleText_, getPersonalizedLocalizedString(offer.displayID));
  const std::string money = offer.iapProductID.empty() ? std::string() : getLocalizedIAPPrice(offer);
  NullSafeSetText(offerCurrencyAmountText_, offer.iapProductID.empty() ? GetCurrencyPriceStringForOffer(offer)
                                            : money.empty()            ? "..."
                                                                       : money);
  SafeSetActive(offerImage_, !offer.displayImage.empty());
  if (!offer.displayImage.empty()) {
    SpriteOptions options{.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true};
    if (fireEventWhenReady)
      options.callback = [id = offer.offerID](const auto&...) { EventManager::Fire(OfferCellIsReadyEvent(id)); };
    SafeSetSpriteAsync(offerImage_, GetBundleNameForStoreOffer(offer),
                       GetImageNameForStoreOfferImageString(offer.displayImage), std::move(options));
  }
  ShowGoal();
  const bool hasBanner = offer.showSpecialBanner && !offer.specialBannerTextId.empty();
  SafeSetActive(saleBanner_, hasBanner);
  if (hasBanner) NullSafeSetText(saleText_, getPersonalizedLocalizedString(offer.specialBannerTextId));
  UpdateTimeDisplays();
}

void StoreOfferCell::ShowGoal() {
  const QxStore_OfferItem* goal = nullptr;
  if (goalDisplayText_ && !offer_.goalCurrencyKey.empty() && !offer_.goalOfferKey.empty())
    goal = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offer_.goalOfferKey);
  SafeSetActive(goalDisplayText_, goal != nullptr);
  if (!goal) return;
  const auto& prices = goal->price.currencyPairs;
  const auto price = std::ranges::find(prices, offer_.goalCurrencyKey, &QxCurrency_Pair::currencyKey);
  NullSafeSetTextFromLoc(goalDisplayText_, "store_purchase_goal",
                         {LocalPlayer().currency.getCurrency(offer_.goalCurrencyKey),
                          price == prices.end() ? std::int64_t{0} : price->currencyAmount});
}

void StoreOfferCell::UpdateTimeSensitiveContent() {
  if (isTimed_ && ClientTime::CurrentTime().ticks / TimeSpan::TicksPerSecond != shownSecond_) UpdateTimeDisplays();
}

TimeSpan StoreOfferCell::TimeLeft() const {
  const DateTime now = ClientTime::CurrentTime();
  if (!offer_.isContextual) return offer_.endTime - now;
  const auto* its = LocalPlayer().Get<StoreManager>().GetContextualOfferForOfferID(offer_.offerID);
  return its ? its->endTime - now : TimeSpan();
}

void StoreOfferCell::UpdateTimeDisplays() {
  shownSecond_ = ClientTime::CurrentTime().ticks / TimeSpan::TicksPerSecond;
  if (!Session::Current().HasLocalPlayer()) return;
  auto& store = LocalPlayer().Get<StoreManager>();
  const bool isLimited = store.IsLimitedOffer(offer_.offerID);
  const std::int32_t remaining = store.GetRedeemsRemainingForLimitedOffer(offer_.offerID);
  SafeSetActive(offerLockImage_, !isLimited || remaining > 0);

  const TimeSpan left = TimeLeft();
  if (const auto* its =
          left < TimeSpan() && offer_.isContextual ? store.GetContextualOfferForOfferID(offer_.offerID) : nullptr)
    EventManager::Fire(StoreContextualOfferExpiredMessage(its->contextualOfferID));
  std::string limits = isLimited ? GetLimitText(offer_) : std::string();
  const auto add = [&limits](const std::string& line) {
    if (!limits.empty() && !line.empty()) limits += '\n';
    limits += line;
  };
  if (isLimited && remaining < 1 && left <= TimeSpan()) add(GetRefreshTimeText(offer_));
  if (left > TimeSpan()) add(Localized("store_expiration_time_remaining", {TimeTools::GetPrettyStringForTime(left)}));
  SafeSetActive(offerExpirationText_, !limits.empty());
  NullSafeSetText(offerExpirationText_, limits);

  std::string subtitle = offer_.displaySubtitle.empty() ? std::string() : Localized(offer_.displaySubtitle);
  if (isLimited) subtitle += '\n' + Localized("store_purchases_remaining", {remaining});
  for (const QxStore_OfferAugmentation& more : offer_.augmentations)
    if (IsTimeWithinTimespan(ClientTime::CurrentTime(), more.timespan))
      subtitle += '\n' + Localized(more.additionalSubtitle);
  NullSafeSetText(offerDescriptionText_, subtitle);
}

}  // namespace corvane

#include "features/store/StorePurchaseConfirmDialog.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

void StorePurchaseConfirmDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("offerTitleText", offerTitleText_);
  bind("offerCurrencyAmountText", offerCurrencyAmountText_, Optional);
  bind("offerDescriptionText", offerDescriptionText_, Optional);
  bind("offerImage", offerImage_, Optional);
  bind("limitedOfferText", limitedOfferText_, Optional);
  bind("limitedOfferAvailableText", limitedOfferAvailableText_, Optional);
  bind("limitedOfferAvailable", limitedOfferAvailable_, Optional);
  bind("saleBanner", saleBanner_, Optional);
  bind("saleText", saleText_, Optional);
  bind("offerIDBackgrounds", offerIDBackgrounds_, Optional);
  bind.Value("ShowsDivider", showsDivider_, true);
  bind.Action(
      "OnCloseButtonClicked", [this] { onCloseClicked_ ? onCloseClicked_(*this) : DialogDidCancel(); }, Optional);
}

void StorePurchaseConfirmDialog::SetOffer(const QxStore_OfferItem& offer) {
  offer_ = offer;
  ConfigureForOffer();
  for (const auto& background : offerIDBackgrounds_)
    SafeSetActive(background, EqualsIgnoringCase(background->Name(), offer.offerID));
}

void StorePurchaseConfirmDialog::ConfigureForOffer() {
  NullSafeSetTextFromLocOverride(offerTitleText_, offer_.displayID);
  std::string description = offer_.displayDesc.empty() ? std::string() : Localized(offer_.displayDesc);
  for (const QxStore_OfferAugmentation& more : offer_.augmentations)
    if (IsTimeWithinTimespan(ClientTime::CurrentTime(), more.timespan))
      description += '\n' + Localized(more.additionalDescription);
  NullSafeSetText(offerDescriptionText_, description);
  SafeSetActive(offerImage_, !offer_.displayImage.empty());
  if (!offer_.displayImage.empty())
    SafeSetSpriteAsync(offerImage_, GetBundleNameForStoreOffer(offer_),
                       GetImageNameForStoreOfferImageString(offer_.displayImage),
                       {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  ShowPrice();
  ShowLimits();
}

void StorePurchaseConfirmDialog::ShowPrice() {
  const bool isForMoney = !offer_.iapProductID.empty();
  const auto& prices = offer_.price.currencyPairs;
  const std::int64_t amount = prices.empty() ? 0 : prices[0].currencyAmount;
  const std::int64_t original = isForMoney ? 0 : GetOriginalPrice(offer_);
  const bool isReduced = original > amount;
  if (isForMoney) {
    const auto* product = LocalPlayer().Get<InAppPurchasesManager>().ProductForProductID(offer_.iapProductID);
    const std::string before =
        product ? GetOriginalPriceForIAP(product->price, product->currencyCode, offer_) : std::string();
    NullSafeSetTextFromLoc(offerCurrencyAmountText_,
                           !product         ? "store_prices_loading"
                           : before.empty() ? "store_confirm_purchase_with_iap_price"
                                            : "store_confirm_purchase_with_iap_price_with_original",
                           {getLocalizedIAPPrice(offer_), before});
  } else {
    const CurrencyData* currency =
        prices.empty() ? nullptr : GameData::Current().currencyData.Find(prices[0].currencyKey);
    NullSafeSetTextFromLoc(offerCurrencyAmountText_,
                           isReduced    ? "store_confirm_purchase_with_original_price"
                           : amount < 1 ? "store_confirm_purchase_free"
                                        : "store_confirm_purchase_with_price",
                           {currency ? Localized(currency->IconString) : std::string(), amount, original});
  }
  float sale = isForMoney ? offer_.saleAmount : 0;
  if (isReduced) sale = static_cast<float>(original - amount) / static_cast<float>(original);
  SafeSetActive(saleBanner_, sale > 0);
  SafeSetActive(saleText_, sale > 0);
  NullSafeSetTextFromLoc(saleText_, "store_sale_with_amount", {TruncateToInt32(RoundHalfEven(sale * 100))});
}

void StorePurchaseConfirmDialog::ShowLimits() {
  auto& store = LocalPlayer().Get<StoreManager>();
  const bool isLimited = store.IsLimitedOffer(offer_.offerID);
  const std::int32_t remaining = store.GetRedeemsRemainingForLimitedOffer(offer_.offerID);
  SafeSetActive(limitedOfferText_, isLimited && offer_.iapProductID.empty());
  if (isLimited)
    NullSafeSetTextFromLoc(limitedOfferText_, "store_confirm_limited_offer",
                           {Localized("store_purchases_remaining", {remaining}), GetLimitText(offer_, true)});
  const bool isSoldOut = isLimited && remaining < 1;
  SafeSetActive(limitedOfferAvailable_, isSoldOut);
  if (isSoldOut) NullSafeSetText(limitedOfferAvailableText_, GetRefreshTimeText(offer_));
}

// --- packs ---

void StoreEquipmentPurchaseConfirmDialogItem::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("image", image_, Optional);
  bind("description", description_);
  bind("quantity", quantity_, Optional);
}

void StoreEquipmentPurchaseConfirmDialogItem::SetInfo(const ItemInfo& info) {
  SetSelectable(false);
  SafeSetSpriteAsync(image_, ItemManager::GetItemAssetBundleName(info.key), ItemManager::GetItemAssetName(info.key),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  NullSafeSetText(description_, ItemManager::GetItemLocalizedName(info.key, -1, info.quantity));
  NullSafeSetTextFromLoc(quantity_, "scrollvis_quantity", {info.quantity});
}

void StoreEquipmentPurchaseConfirmDialog::Bind(engine::Binding& bind) {
  StorePurchaseConfirmDialog::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<Item>(this);
}

void StoreEquipmentPurchaseConfirmDialog::ConfigureForOffer() {
  StorePurchaseConfirmDialog::ConfigureForOffer();
  engine::Run(LoadItems(), this);
}

engine::Routine StoreEquipmentPurchaseConfirmDialog::LoadItems() {
  ShowItems(*scrollView_, {});
  scrollView_->SetIsLoading(true);
  QxStore_GetStoreOfferItemsRequest request;
  request.offerId = Offer().offerID;
  const RequestOptions options{.shield = TapShieldType::None};  // the dialog can be closed meanwhile
  const auto reply = co_await AskAcrossReconnects(std::move(request), options);
  scrollView_->SetIsLoading(false);
  if (!reply || !reply->success) co_return;
  std::vector<Item::ItemInfo> items;
  for (const QxItem_ItemDefinition& definition : reply->items) {
    const std::string key = ItemManager::GetKeyForItemDefinition(definition);
    const auto known = std::ranges::find(items, key, &Item::ItemInfo::key);
    if (known == items.end())
      items.push_back({key, definition.quantity});
    else
      ++known->quantity;
  }
  ShowItems(*scrollView_, std::move(items));
}

}  // namespace corvane

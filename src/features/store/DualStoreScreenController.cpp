#include "features/store/DualStoreScreenController.h"

#include "account/ClientAccountData.h"
#include "account/PersonalText.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferPopupDisplayData.h"
#include "features/store/OfferPurchase.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum engine::Need;

bool ShowPicture(const engine::Ref<engine::Image>& image, const std::string& bundle, const std::string& name) {
  if (bundle.empty() || name.empty()) return false;
  SafeSetSpriteAsync(image, bundle, name, {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  return true;
}

/// Hides the label if the key is empty.
void ShowWords(const engine::Ref<engine::Text>& label, const std::string& key) {
  SafeSetActive(label, !key.empty());
  if (!key.empty()) NullSafeSetTextFromLoc(label, key);
}

}  // namespace

void OfferPopUpDisplayItem::Bind(engine::Binding& bind) {
  bind("iconImage", iconImage, Optional);
  bind("text", text, Optional);
  bind("subtext1", subtext1, Optional);
  bind("subtext2", subtext2, Optional);
}

void DualStorePackVis::Bind(engine::Binding& bind) {
  bind("OfferElements", offerElements_, Optional);
  bind("BannerTitleText", bannerTitleText_);
  bind("BGArt", bgArt_, Optional);
  bind("BGGradient", bgGradient_, Optional);
  bind("FGArt", fgArt_, Optional);
  bind("AdditionalText", additionalText_, Optional);
  bind("PriceBannerTextParent", priceBannerTextParent_, Optional);
  bind("PriceBannerText", priceBannerText_, Optional);
  bind("PriceText", priceText_);
  bind("PriceButton", priceButton_);
  bind("SoldOutOverlay", soldOutOverlay_, Optional);
}

void DualStorePackVis::OnCreated() {
  priceButton_->onClick.Add([this] { OnBuyClick(); });
  // The number of purchases is updated after the confirmation.
  Listen<StoreManager::Updated>([this](const auto&) {
    if (!offer_.offerID.empty()) SetSoldOutState();
  });
}

void DualStorePackVis::Init(const std::string& priceText, const QxStore_OfferItem& offer) {
  offer_ = offer;
  const Row row = GameData::Current().offerPopupDisplayData.Find(offer.offerID);
  if (!row) {
    for (const auto& label : {bannerTitleText_, priceText_, additionalText_}) NullSafeSetText(label, "");
    SafeSetActive(priceBannerTextParent_, false);
    for (const auto& element : offerElements_) SafeSetActive(element, false);
    priceButton_->SetInteractable(false);
    offer_ = {};
    return Logger::Error("missing display data for offer", Logger::LocalAndRemote, {{"offerID", offer.offerID}});
  }
  const OfferPopupDisplayData data(row);
  NullSafeSetText(bannerTitleText_, getPersonalizedLocalizedString(data.Title.empty() ? offer.displayID : data.Title));
  NullSafeSetText(priceText_, priceText);
  SafeSetActive(priceBannerTextParent_, !data.PriceBannerText.empty());
  NullSafeSetTextFromLoc(priceBannerText_, data.PriceBannerText);
  if (ShowPicture(bgArt_, data.BGImageBundle, data.BGImage)) SafeSetActive(bgGradient_, false);
  SafeSetActive(fgArt_, ShowPicture(fgArt_, data.FGImageBundle, data.FGImage));
  ShowWords(additionalText_, data.AdditionalText);
  for (std::size_t i = 0; i < offerElements_.size(); ++i) {
    const OfferPopUpDisplayItem& element = *offerElements_[i];
    SafeSetActive(offerElements_[i], i < data.OfferItemsData.size());
    if (i >= data.OfferItemsData.size()) continue;
    const auto& item = data.OfferItemsData[i];
    SafeSetActive(element.iconImage, ShowPicture(element.iconImage, item.imageBundleName, item.imageName));
    ShowWords(element.text, item.itemText);
    ShowWords(element.subtext1, item.itemSubtext1);
    ShowWords(element.subtext2, item.itemSubtext2);
  }
  SetSoldOutState();
}

bool DualStorePackVis::RedeemsLeft() const {
  const auto& store = LocalPlayer().Get<StoreManager>();
  const std::string& id = offer_.offerID;
  return !id.empty() &&
         ((store.IsLimitedOffer(id) && store.CanRedeemLimitedOffer(id)) || store.HasContextualOfferForOfferID(id));
}

void DualStorePackVis::SetSoldOutState() {
  const bool left = RedeemsLeft();
  SafeSetActive(soldOutOverlay_, !left);
  priceButton_->SetInteractable(left);
  if (!left) NullSafeSetTextFromLoc(priceText_, "offer_popup_sold_out");
}

void DualStorePackVis::OnBuyClick() {
  if (offer_.offerID.empty()) return;
  if (!RedeemsLeft()) return TellPlayer("store_purchase_failed", "store_no_purchases_remaining");
  CheckEligibilityAndBuy(offer_, {.nameKey = "title_cash_" + offer_.offerID,
                                  .onResponse = Bound(this, [this](bool) { SetSoldOutState(); })});
}

void DualStoreScreenController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("storePacks", storePacks_);
}

void DualStoreScreenController::Init(const std::vector<QxStore_OfferItem>& offers) {
  for (std::size_t i = 0; i < storePacks_.size(); ++i) {
    SafeSetActive(storePacks_[i], i < offers.size());
    if (i >= offers.size()) continue;
    const QxStore_OfferItem& offer = offers[i];
    const std::string price =
        offer.iapProductID.empty() ? GetCurrencyPriceStringForOffer(offer) : getLocalizedIAPPrice(offer);
    storePacks_[i]->Init(price.empty() ? "..." : price, offer);  // the phone's store may not have sent the price yet
  }
}

}  // namespace corvane

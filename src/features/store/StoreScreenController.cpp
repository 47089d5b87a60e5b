#include "features/store/StoreScreenController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreOfferNewCountControl.h"
#include "features/store/events.h"
#include "gamedata/GameData.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

bool HasSomethingToShow(const QxStore_CategoryLayout& category) {
  return std::ranges::any_of(category.offerIDs, [](const std::string& id) {
    const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(id);
    return offer && !offer->isContextual;
  });
}

}  // namespace

void StoreCategoryButton::Bind(engine::Binding& bind) {
  bind("categoryTitleText", categoryTitleText_);
  bind("newCount", newCount_, engine::Need::Optional);
}

void StoreCategoryButton::SetStoreCategoryKey(const std::string& key) {
  if (newCount_) newCount_->categoryNames = {key};
  const std::string title = GameData::Current().storeCategoryData[key].GetOr("titleTextId", "");
  NullSafeSetTextFromLoc(categoryTitleText_, title.empty() ? key : title);
}

void StoreScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("tabButtonGroup", tabButtonGroup_);
  bind("offersScrollViews", offersScrollViews_);
}

void StoreScreenController::OnCreated() {
  categories_.resize(std::min(offersScrollViews_.size(), tabButtonGroup_->tabButtonList.size()));
  for (std::size_t i = 0; i < categories_.size(); ++i) {
    categories_[i].offers.onSelected = [](const QxStore_OfferItem& offer) { ConsiderPurchaseOffer(offer); };
    offersScrollViews_[i]->SetCells(engine::Prototype<StoreOfferCell>(), &categories_[i].offers);
    tabButtonGroup_->tabButtonList[i]->tabContentObject = &offersScrollViews_[i]->Object();
  }
  tabButtonGroup_->onSelected.Add([this](const TabButton& tab) { OnStoreCategoryButtonSelected(tab); });
  const auto reload = [this](const auto&) {
    if (ActiveAndEnabled() && !selectedCategory_.empty()) ReloadOffersAndCategories();
  };
  Listen<StoreManager::Updated>(reload);
  Listen<InAppPurchasesManager::IAPProductsBecameAvailable>(reload);
  Listen<StoreContextualOfferExpiredMessage>([this](const auto&) {
    if (ActiveAndEnabled() && !std::exchange(hasExpiredContextualOffers_, true)) Run(ReloadSoon());
  });
}

void StoreScreenController::ScreenDidAppear() {
  hasExpiredContextualOffers_ = false;
  OnceOffersAreThere(*this, [this] { ReloadOffersAndCategories(); });
}

engine::Routine StoreScreenController::ReloadSoon() {
  co_await engine::NextFrame();
  hasExpiredContextualOffers_ = false;
  ReloadOffersAndCategories();
}

void StoreScreenController::ReloadOffersAndCategories() {
  for (const auto& tab : tabButtonGroup_->tabButtonList) tab->Object().SetActive(false);
  const auto* shop = LocalPlayer().Get<StoreManager>().GetShopForShopKey(selectedShopKey_);
  if (!shop) return;
  std::string first;
  bool isThere = false;
  for (std::size_t i = 0; i < categories_.size(); ++i) {
    Category& category = categories_[i];
    category.isFilled = false;
    category.offers.shopKey = selectedShopKey_;
    category.offers.waitForOfferID = tutorialWaitForOfferID_;
    category.offers.category = i < shop->size() ? (*shop)[i].categoryKey : std::string();
    TabButton& tab = *tabButtonGroup_->tabButtonList[i];
    tab.tabData = category.offers.category;
    if (i >= shop->size() || !HasSomethingToShow((*shop)[i])) continue;
    if (auto* button = tab.Object().Get<StoreCategoryButton>()) button->SetStoreCategoryKey(tab.tabData);
    tab.Object().SetActive(true);
    if (first.empty()) first = tab.tabData;
    isThere |= EqualsIgnoringCase(tab.tabData, selectedCategory_);
  }
  if (!isThere) selectedCategory_ = first;
  if (!selectedCategory_.empty()) tabButtonGroup_->setSelectedByData(selectedCategory_);
}

void StoreScreenController::OnStoreCategoryButtonSelected(const TabButton& tab) {
  selectedCategory_ = tab.tabData;
  for (std::size_t i = 0; i < categories_.size(); ++i)
    if (tabButtonGroup_->tabButtonList[i].Get() == &tab && !std::exchange(categories_[i].isFilled, true))
      offersScrollViews_[i]->RecreateAllCells(true);
}

}  // namespace corvane

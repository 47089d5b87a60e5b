#include "features/store/StoreContextualDialogController.h"

#include "account/ClientAccountData.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "features/store/events.h"

namespace corvane {

void StoreContextualDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("offersScrollView", offersScrollView_).Cells<StoreOfferCell>(&offers_);
}

void StoreContextualDialogController::OnCreated() {
  offers_.showsAllContextual = true;
  offers_.onSelected = [this](const QxStore_OfferItem& offer) {
    ConsiderPurchaseOffer(offer, {.context = QxStore_PurchaseContext::StoreContextual, .onResponse = onResponse_});
  };
  Listen<StoreManager::Updated>([this](const auto&) {
    if (!offers_.category.empty()) ReloadOffersAndCategories();
  });
  Listen<InAppPurchasesManager::IAPProductsBecameAvailable>(
      [this](const auto&) { offersScrollView_->ReconfigureAllCells(); });
  Listen<StoreOfferRequestCompletedMessage>([this](const auto&) { offersScrollView_->RecreateAllCells(); });
}

void StoreContextualDialogController::SetShopKey(const std::string& shopKey) {
  offers_.shopKey = shopKey;
  OnceOffersAreThere(*this, [this] { ReloadOffersAndCategories(); });
}

void StoreContextualDialogController::ReloadOffersAndCategories() {
  const auto* shop = LocalPlayer().Get<StoreManager>().GetShopForShopKey(offers_.shopKey);
  if (!shop || shop->empty()) return;
  offers_.category = shop->front().categoryKey;
  offersScrollView_->RecreateAllCells();
}

}  // namespace corvane

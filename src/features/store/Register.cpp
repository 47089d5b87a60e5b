#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/hud/HudRows.h"
#include "features/store/ContextualOffers.h"
#include "features/store/DualStoreScreenController.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/StoreContextualDialogController.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreOfferHudIcon.h"
#include "features/store/StoreOfferNewCountControl.h"
#include "features/store/StorePresenter.h"
#include "features/store/StorePurchaseConfirmDialog.h"
#include "features/store/StoreScreenController.h"
#include "services/PurchaseStandIn.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterStore() {
  using engine::Templates;
  FeatureManager::Add<StoreManager>();
  FeatureManager::Add<InAppPurchasesManager>();
  FeatureManager::Add<ContextualOffers>();
  engine::PurchaseService::SetCurrent(std::make_unique<PurchaseStandIn>());
  ConditionsChecker::Add(StoreManager::Conditions());

  Templates::Register<StoreScreenController>("Store");
  Templates::Register<StoreContextualDialogController>("StoreContextual");
  Templates::Register<StorePurchaseConfirmDialog>("StorePurchaseConfirm");
  Templates::Register<StorePurchaseConfirmDialog>("PopupOffer");
  Templates::Register<StorePurchaseConfirmDialog>("PopupShowOffer");
  Templates::Register<DualStoreScreenController>("SingleOfferPopUp");
  Templates::Register<DualStoreScreenController>("DualOfferPopUp");
  Templates::Register<StoreEquipmentPurchaseConfirmDialog>("StoreEquipmentPurchaseConfirm");
  Templates::Components<StoreOfferHudIcon, StoreOfferNewCountControl, StorePresenter, DataDrivenStorePresenter,
                        StoreContextualCurrencyPresenter, StoreCategoryButton, DualStorePackVis,
                        OfferPopUpDisplayItem>();

  HudRows::Add({.order = 50,
                .unlockedBy = "main_hud_sales_unlock",
                .icon = "StoreOfferHudIcon",
                .keys = StoreOfferHudIcon::CurrentRows});

  EventActions::Add(
      "store", [](const EventActions::Action& action) { PresentStore("Gem", action.subData, action.onDone); }, "Store");
  EventActions::Add(
      "contextualstore",
      [](const EventActions::Action& action) {
        PresentStoreContextualDialog("StoreContextual", action.subData, [done = action.onDone](bool) { done(); });
      },
      "StoreContextual");

  Examples::Add([](StoreScreenController& screen) {
    screen.SetShopKey("Gem");
    screen.ScreenDidAppear();
  });
  Examples::Add([](StoreContextualDialogController& dialog) { dialog.SetShopKey("currency_soft"); });
  Examples::Add([](DualStoreScreenController& dialog) {
    std::vector<QxStore_OfferItem> offers;
    for (const char* id : {"pack_welcome", "welcome_pack"})
      if (const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(id, true))
        offers.push_back(*offer);
    dialog.Init(offers);
  });
  Examples::Add([](StorePurchaseConfirmDialog& dialog) {
    if (const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID("pack_welcome", true))
      dialog.SetOffer(*offer);
  });
}

}  // namespace corvane

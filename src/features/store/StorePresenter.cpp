#include "features/store/StorePresenter.h"

#include <optional>

#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "features/store/StoreContextualDialogController.h"
#include "features/store/StoreScreenController.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

std::optional<std::string> forcedShopKey, forcedCategory;
std::string waitForOfferID;

}  // namespace

void StoreTutorial::TutorialSetForcedShopKey(const std::string& shopKey) { forcedShopKey = shopKey; }
void StoreTutorial::TutorialSetForcedShopCategory(const std::string& category) { forcedCategory = category; }
void StoreTutorial::TutorialSetWaitForOfferID(const std::string& offerID) { waitForOfferID = offerID; }

void PresentStore(const std::string& shopKey, const std::string& categoryKey, std::function<void()> onDone) {
  ScreenDirector::Director().LoadScreen("Store", [=](ScreenController& screen) {
    if (auto* store = dynamic_cast<StoreScreenController*>(&screen)) {
      const bool isForced = forcedShopKey || forcedCategory;
      store->SetShopKey(isForced ? forcedShopKey.value_or("") : shopKey);
      store->SetCategory(isForced ? forcedCategory.value_or("") : categoryKey);
      forcedShopKey.reset();
      forcedCategory.reset();
      store->SetTutorialWaitForOfferID(std::exchange(waitForOfferID, {}));
    } else {
      Logger::Warning("Store presented from StorePresenter was not a StoreScreenController", Logger::LocalAndRemote);
    }
    ScreenDirector::Director().PushScreen(screen);
    if (onDone) onDone();
  });
}

void PresentStoreForCurrentScreen() {
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  const auto& links = GameData::Current().storeHudLinksData;
  const std::string key = screen && links.Has(screen->ScreenKey()) ? screen->ScreenKey() : "default";
  const Row link = links[key];
  PresentStore(link.GetOr("shopKey", ""), link.GetOr("shopCategory", ""));
}

void PresentStoreContextualDialog(const std::string& dialogName, const std::string& shopKey,
                                  OnStoreContextualPurchaseResponse onResponse) {
  ScreenDirector::Director().PushDialogWithKey(
      dialogName, [shopKey, onResponse = std::move(onResponse)](ScreenDialogController& dialog) {
        auto* store = dynamic_cast<StoreContextualDialogController*>(&dialog);
        if (!store)
          return Logger::Warning("Store presented from StorePresenter was not a StoreContextualDialogController",
                                 Logger::LocalAndRemote);
        store->SetPurchaseResponseCallback(onResponse);
        store->SetShopKey(shopKey);
      });
}

bool PresentStoreContextualDialogForCurrencyID(const std::string& currencyID,
                                               OnStoreContextualPurchaseResponse onResponse) {
  if (!HasContextualOfferForCurrency(currencyID)) return false;
  PresentStoreContextualDialog("StoreContextual", GameData::Current().currencyData[currencyID].ContextualStoreShopKey,
                               std::move(onResponse));
  return true;
}

bool HasContextualOfferForCurrency(const std::string& currencyID) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(currencyID);
  return currency && !currency->ContextualStoreShopKey.empty() && engine::Templates::Has("StoreContextual");
}

void CloseStoreContextualDialog() {
  ScreenDirector& director = ScreenDirector::Director();
  const auto dialogs = director.DialogsOnStack();
  const auto store = std::ranges::find_if(
      dialogs, [](auto* dialog) { return dynamic_cast<StoreContextualDialogController*>(dialog) != nullptr; });
  if (store != dialogs.end()) std::for_each(dialogs.begin(), store + 1, [&](auto* dialog) { director.Close(*dialog); });
}

// --- buttons ---

void StorePresenter::Bind(engine::Binding& bind) {
  bind.Value("ShopKeyToPresent", ShopKeyToPresent, "Gem");
  bind.Value("CategoryToPresent", CategoryToPresent);
  bind.Action(
      "OnPresent", [this] { PresentStore(ShopKeyToPresent, CategoryToPresent); }, engine::Need::Optional);
}

void DataDrivenStorePresenter::Bind(engine::Binding& bind) {
  bind.Action("OnPresent", PresentStoreForCurrentScreen, engine::Need::Optional);
}

void StoreContextualCurrencyPresenter::Bind(engine::Binding& bind) { bind.Value("type", type_); }

void StoreContextualCurrencyPresenter::OnCreated() {
  if (auto* button = Object().Get<engine::Button>(); button && !type_.empty())
    button->onClick.Add([this] {
      if (PresentStoreContextualDialogForCurrencyID(type_)) return;
      const CurrencyData& currency = GameData::Current().currencyData[type_];
      TellPlayer(currency.TitlePluralKey, currency.Hint);
    });
}

}  // namespace corvane

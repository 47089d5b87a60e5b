#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace corvane {

class StoreContextualDialogController;

// Functions that open the store. Do not open it by key, because it needs to know which shop to show.

void PresentStore(const std::string& shopKey, const std::string& categoryKey, std::function<void()> onDone = nullptr);
/// Opens the shop that the table of links defines for the current screen.
void PresentStoreForCurrentScreen();

/// Receives whether something was bought. Not called after purchases with real money.
using OnStoreContextualPurchaseResponse = std::function<void(bool success)>;
void PresentStoreContextualDialog(const std::string& dialogName, const std::string& shopKey,
                                  OnStoreContextualPurchaseResponse onResponse = nullptr);
/// Opens the shop for a currency. Returns false if there is none.
bool PresentStoreContextualDialogForCurrencyID(const std::string& currencyID,
                                               OnStoreContextualPurchaseResponse onResponse = nullptr);
bool HasContextualOfferForCurrency(const std::string& currencyID);
/// Closes the contextual shop and the dialogs above it, for code that immediately uses the purchase.
void CloseStoreContextualDialog();

/// Controls the next opening of the store for a tutorial.
struct StoreTutorial {
  static void TutorialSetForcedShopKey(const std::string& shopKey);
  static void TutorialSetForcedShopCategory(const std::string& category);
  /// `OfferCellIsReadyEvent` reports when the offer is visible.
  static void TutorialSetWaitForOfferID(const std::string& offerID);
};

/// For buttons: the action "OnPresent" opens the store.
class StorePresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  std::string ShopKeyToPresent, CategoryToPresent;
};

/// For buttons: opens the shop from the table of links.
class DataDrivenStorePresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
};

/// For displays of a currency: a tap opens its shop or, if there is none, explains the currency.
class StoreContextualCurrencyPresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  std::string type_;  ///< key of the currency
};

}  // namespace corvane

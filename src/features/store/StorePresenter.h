#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace corvane {

class StoreContextualDialogController;

// The ways to the store. It must not be opened by its key: it would not know which shop to show.

void PresentStore(const std::string& shopKey, const std::string& categoryKey, std::function<void()> onDone = nullptr);
/// Where the table of links leads from the screen in front.
void PresentStoreForCurrentScreen();

/// What was bought there, or not.
using OnStoreContextualPurchaseResponse = std::function<void(bool success)>;
void PresentStoreContextualDialog(const std::string& dialogName, const std::string& shopKey,
                                  OnStoreContextualPurchaseResponse onResponse = nullptr);
/// Opens the shop for a currency. False when there is none.
bool PresentStoreContextualDialogForCurrencyID(const std::string& currencyID,
                                               OnStoreContextualPurchaseResponse onResponse = nullptr);
bool HasContextualOfferForCurrency(const std::string& currencyID);
/// With what it shows over itself, for whoever goes on at once with what was bought.
void CloseStoreContextualDialog();

/// What a tutorial wants the player to see when the store opens next, whatever was asked for.
struct StoreTutorial {
  static void TutorialSetForcedShopKey(const std::string& shopKey);
  static void TutorialSetForcedShopCategory(const std::string& category);
  /// `OfferCellIsReadyEvent` tells when it shows.
  static void TutorialSetWaitForOfferID(const std::string& offerID);
};

/// On a button: "OnPresent" opens the store.
class StorePresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  std::string ShopKeyToPresent, CategoryToPresent;
};

/// The same, by the table of links.
class DataDrivenStorePresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
};

/// On what shows a currency: a tap opens the shop for it.
class StoreContextualCurrencyPresenter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  std::string type_;  ///< the currency's key
};

}  // namespace corvane

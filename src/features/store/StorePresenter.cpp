#include "features/store/StorePresenter.h"

#include "engine/Templates.h"
#include "gamedata/GameData.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

bool PresentStoreContextualDialogForCurrencyID(const std::string& currencyID) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(currencyID);
  if (!currency || currency->ContextualStoreShopKey.empty() || !engine::Templates::Has("StoreContextual")) return false;
  ScreenDirector::Director().PushDialogWithKey(
      "StoreContextual",
      [shop = currency->ContextualStoreShopKey](IContextualStore& store) { store.SetShopKey(shop); });
  return true;
}

}  // namespace corvane

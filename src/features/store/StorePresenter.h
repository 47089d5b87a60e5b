#pragma once

#include <string>

namespace corvane {

/// The dialog "StoreContextual", which sells what the player lacks, adds this to its bases.
class IContextualStore {
 public:
  virtual ~IContextualStore() = default;
  virtual void SetShopKey(const std::string& shopKey) = 0;
};

/// Opens the shop for a currency. False when there is none.
bool PresentStoreContextualDialogForCurrencyID(const std::string& currencyID);

}  // namespace corvane

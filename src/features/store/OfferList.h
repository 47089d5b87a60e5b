#pragma once

#include <functional>
#include <string>
#include <vector>

#include "features/store/StoreOfferCell.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class ScreenController;

/// Fills a list with the offers of one category.
class OfferList final : public CellsOf<StoreOfferCell> {
 public:
  std::string shopKey, category;
  bool showsAllContextual = false;  ///< also those whose time has not come or is over
  std::string waitForOfferID;       ///< whose cell tells when it is ready
  std::function<void(const QxStore_OfferItem&)> onSelected;

  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(StoreOfferCell& cell, int index) override;
  void CellSelected(StoreOfferCell& cell, int) override;

 private:
  bool Shows(const std::string& offerID) const;
  std::vector<std::string> offerIDs_;
};

/// At once, or when the catalogue has come. When it does not, the screen closes and the player is told.
void OnceOffersAreThere(ScreenController& screen, std::function<void()> show);

}  // namespace corvane

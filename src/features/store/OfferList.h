#pragma once

#include <functional>
#include <string>
#include <vector>

#include "features/store/StoreOfferCell.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class ScreenController;

/// Fills a list with the offers of a category.
class OfferList final : public CellsOf<StoreOfferCell> {
 public:
  std::string shopKey, category;
  bool showsAllContextual = false;  ///< also shows future and expired ones
  std::string waitForOfferID;       ///< this offer's cell reports when it is ready
  std::function<void(const QxStore_OfferItem&)> onSelected;

  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(StoreOfferCell& cell, int index) override;
  void CellSelected(StoreOfferCell& cell, int) override;

 private:
  bool Shows(const std::string& offerID) const;
  std::vector<std::string> offerIDs_;
};

/// Calls `show` when the catalogue is loaded. If this fails, tells the player and closes the screen.
void OnceOffersAreThere(ScreenController& screen, std::function<void()> show);

}  // namespace corvane

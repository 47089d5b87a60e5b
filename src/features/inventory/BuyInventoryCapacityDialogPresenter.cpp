/*
 * Runs the caller's action at once if the new items fit, and otherwise shows a dialog: one that
 * sells space, or a plain message when no more can be bought.
 */
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"

#include "account/ClientAccountData.h"
#include "features/inventory/BuyInventoryCapacityDialogController.h"
#include "protocol/item.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

void BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(
    QxItem_InventoryType inventoryType, std::int32_t numNewItems,
    const std::function<void()>& sufficientCapacityCallback, OnScreenDialogLoaded callback) {
  using Room = InventoryData::Room;
  switch (LocalPlayer().GetInventoryData().RoomFor(inventoryType, numNewItems)) {
    case Room::Enough:
      // Called before this function returns and not stored, so it may refer to the caller's local
      // variables.
      return sufficientCapacityCallback();
    case Room::CanBeBought:
      return ScreenDirector::Director().PushDialogWithKey(
          "BuyInventoryCapacityDialog",
          [inventoryType, callback = std::move(callback)](BuyInventoryCapacityDialogController& dialog) {
            // Comes before the callback, so that the caller receives a dialog that is already
            // filled in. A type without an entry for sale throws here.
            dialog.SetInventoryType(inventoryType);
            callback(&dialog);
          });
    case Room::Full:
      BasicDialogPresenter::PresentDefaultBasicDialog(
          {.title = std::string(InventoryData::GetInventoryFullTitleStringID(inventoryType)),
           .message = std::string(InventoryData::GetInventoryFullMessageStringID(inventoryType))},
          [callback = std::move(callback)](BasicDialogController& dialog) { callback(&dialog); });
  }
}

}  // namespace corvane

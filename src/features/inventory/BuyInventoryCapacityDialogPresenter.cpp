#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/inventory/BuyInventoryCapacityDialogController.h"
#include "features/inventory/InventoryNavigationPanel.h"
#include "features/inventory/JewelTypePanel.h"
#include "protocol/item.h"
#include "ui/BasicDialogPresenter.h"

namespace corvane {

void BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(
    QxItem_InventoryType inventoryType, std::int32_t numNewItems,
    const std::function<void()>& sufficientCapacityCallback, OnScreenDialogLoaded callback) {
  using Room = InventoryData::Room;
  switch (LocalPlayer().GetInventoryData().RoomFor(inventoryType, numNewItems)) {
    case Room::Enough:
      return sufficientCapacityCallback();
    case Room::CanBeBought:
      return ScreenDirector::Director().PushDialogWithKey(
          "BuyInventoryCapacityDialog",
          [inventoryType, callback = std::move(callback)](BuyInventoryCapacityDialogController& dialog) {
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

void RegisterInventory() {
  using engine::Templates;
  Templates::Register<BuyInventoryCapacityDialogController>("BuyInventoryCapacityDialog");
  Templates::Component<InventoryNavigationPanel>("InventoryNavigationPanel");
  Templates::Component<JewelTypeButton>("JewelTypeButton");
  Templates::Component<JewelTypePanel>("JewelTypePanel");
}

}  // namespace corvane

#include "engine/Templates.h"
#include "features/inventory/BuyInventoryCapacityDialogController.h"
#include "features/inventory/EquipmentFilters.h"
#include "features/inventory/EquipmentInventoryPanel.h"
#include "features/inventory/EquipmentSellDialogController.h"
#include "features/inventory/EquipmentShardsDialogController.h"
#include "features/inventory/InventoryLists.h"
#include "features/inventory/InventoryNavigationPanel.h"
#include "features/inventory/JewelTypePanel.h"
#include "protocol/item.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterInventory() {
  using engine::Templates;
  Templates::Register<BuyInventoryCapacityDialogController>("BuyInventoryCapacityDialog");
  Templates::Register<EquipmentSellDialogController>("EquipmentSellDialog");
  Templates::Register<EquipmentShardsDialogController>("EquipmentShardsDialog");
  Templates::Register<EquipmentInventoryDialog>("EquipmentInventory");
  Templates::Components<EquipmentRarityFilterButton, EquipmentScrollViewCell, EquipmentSetPanel, SetTypeButton,
                        InventoryJewelCell, InventoryNavigationPanel, JewelTypeButton, JewelTypePanel,
                        StarLevelFilterButton>();
  Examples::Add([](EquipmentInventoryDialog& dialog) { dialog.panel->setSlot(QxEquipment_SlotType::weapon); });
  Examples::Add(
      [](BuyInventoryCapacityDialogController& dialog) { dialog.SetInventoryType(QxItem_InventoryType::Equipment); });
}

}  // namespace corvane

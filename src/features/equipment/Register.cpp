#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/Templates.h"
#include "features/equipment/EquipmentDialogControllerV2.h"
#include "features/equipment/ItemDialogs.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterEquipment() {
  using engine::Templates;
  Templates::Register<EquipmentDialogControllerV2>("Equipment");
  Templates::Register<UnequipConfirmDialog>("UnequipConfirm");
  Templates::Register<EquipmentDestroyConfirmDialog>("EquipmentDestroyConfirm");
  Templates::Register<JewelDestroyConfirmDialog>("JewelDestroyConfirm");
  Examples::Add([](UnequipConfirmDialog& dialog) { dialog.setCost(350, true); });
  Examples::Add([](EquipmentDestroyConfirmDialog& dialog) {
    const auto& pieces = LocalPlayer().getAllEquipment();
    if (!pieces.empty()) dialog.setEquipment(pieces.front(), pieces.back(), true);
  });
  Examples::Add([](JewelDestroyConfirmDialog& dialog) {
    const auto& jewels = LocalPlayer().getAllJewels();
    if (!jewels.empty()) dialog.setJewel(jewels.front(), jewels.back(), true);
  });
}

}  // namespace corvane

/*
 * Ties the equipment dialog classes to the template keys under which screens are opened, and adds
 * example set-ups for the confirm, upgrade and automatic dialogs. The examples take their items
 * from the local player's account, so what they show depends on the inventory. Where a dialog
 * needs a single piece or jewel, an empty inventory leaves it unfilled.
 */
#include <set>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/Templates.h"
#include "features/equipment/AutoEquip.h"
#include "features/equipment/AutoUpgrade.h"
#include "features/equipment/EquipmentDialogControllerV2.h"
#include "features/equipment/ItemDialogs.h"
#include "features/equipment/UpgradeDialogs.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterEquipment() {
  using engine::Templates;
  Templates::Register<EquipmentDialogControllerV2>("Equipment");
  Templates::Register<UnequipConfirmDialog>("UnequipConfirm");
  Templates::Register<EquipmentDestroyConfirmDialog>("EquipmentDestroyConfirm");
  Templates::Register<JewelDestroyConfirmDialog>("JewelDestroyConfirm");
  Templates::Register<EquipmentUpgradeDialog>("EquipmentUpgradeDialog");
  Templates::Register<JewelUpgradeDialog>("JewelUpgradeDialog");
  Templates::Register<AutoEquipConfirmDialogController>("AutoEquip");
  Templates::Register<AutoUpgradeEquipmentAndJewelsConfirmDialogController>(
      "AutoUpgradeEquipmentAndJewelsConfirmDialog");
  Examples::Add([](UnequipConfirmDialog& dialog) { dialog.setCost(350, true); });
  Examples::Add([](EquipmentDestroyConfirmDialog& dialog) {
    const auto& pieces = LocalPlayer().getAllEquipment();
    // front() and back() are undefined on an empty container, hence the check. With a single piece
    // both arguments are that same piece.
    if (!pieces.empty()) dialog.setEquipment(pieces.front(), pieces.back(), true);
  });
  Examples::Add([](JewelDestroyConfirmDialog& dialog) {
    const auto& jewels = LocalPlayer().getAllJewels();
    if (!jewels.empty()) dialog.setJewel(jewels.front(), jewels.back(), true);
  });
  Examples::Add([](EquipmentUpgradeDialog& dialog) {
    if (const auto& pieces = LocalPlayer().getAllEquipment(); !pieces.empty()) dialog.SetItem(pieces.front());
  });
  Examples::Add([](JewelUpgradeDialog& dialog) {
    if (const auto& jewels = LocalPlayer().getAllJewels(); !jewels.empty()) dialog.SetJewel(jewels.front());
  });
  // Suggestions like the server's: a piece for each slot from the inventory, and the next level of equipped pieces.
  Examples::Add([](AutoEquipConfirmDialogController& dialog) {
    std::vector<QxEquipment_AutoEquipInfo> proposed;
    std::set<QxEquipment_SlotType> slots;
    for (const auto& piece : LocalPlayer().getUnequippedEquipment()) {
      // insert().second is false if the slot was already in the set, so the first piece found for
      // a slot wins. Pieces for slots A, B and A give two proposals.
      if (!slots.insert(piece->slot).second) continue;
      // The reference is used only within this pass, because the next emplace_back can move the
      // elements.
      QxEquipment_AutoEquipInfo& info = proposed.emplace_back();
      info.equipmentID = piece->uniqueID;
      for (const auto& socket : piece->jewelSlots) {
        const auto fitting = LocalPlayer().getJewelsByType(socket.slotType, true);
        // A socket without a fitting jewel still gets an entry, a default key, so that jewelIDs
        // keeps the same order and length as jewelSlots.
        info.jewelIDs.push_back(fitting.empty() ? QxGukey() : fitting.front()->uniqueID);
      }
    }
    dialog.SetData(LocalPlayer().getAllHeroes().front(), proposed);
  });
  Examples::Add([](AutoUpgradeEquipmentAndJewelsConfirmDialogController& dialog) {
    std::vector<QxEquipment_AutoUpgradeInfo> pieces;
    for (const auto& piece : LocalPlayer().getAllEquipment()) {
      QxEquipment_AutoUpgradeInfo& info = pieces.emplace_back();
      info.equipmentID = piece->uniqueID;
      // The level is the target, not the step: a piece at level 4 is proposed with 5.
      info.level = piece->level + 1;
    }
    dialog.SetData(pieces, {});
  });
}

}  // namespace corvane

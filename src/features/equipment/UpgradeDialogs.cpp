#include "features/equipment/UpgradeDialogs.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void ItemUpgradeDialog::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("confirmButtonDisabledText", confirmButtonDisabledText_, Need::Optional);
}

void ItemUpgradeDialog::DialogDidConfirm() {
  if (onConfirmed) onConfirmed();
  Upgrade();
}

template <class Item>
void ItemUpgradeDialog::ShowPrice(const Item& item) {
  const bool isHighest = item.IsMaxLevel();
  SafeSetActive(ConfirmButton, !isHighest);
  SafeSetActive(confirmButtonDisabledText_, isHighest);
  if (isHighest) return;
  NullSafeSetTextFromLocOverride(ConfirmButtonText, "equipment_inventory_upgrade_cost", {item.GetUpgradeCostString()});
  ConfirmButton->SetInteractable(LocalPlayer().currency.getCurrency(item.GetUpgradeCurrency()) >=
                                 item.GetUpgradePrice());
}

// --- a piece ---

void EquipmentUpgradeDialog::Bind(engine::Binding& bind) {
  ItemUpgradeDialog::Bind(bind);
  bind("equipmentVis", equipmentVis_);
}

void EquipmentUpgradeDialog::SetItem(std::shared_ptr<Equipment> forItem) {
  item_ = std::move(forItem);
  equipmentVis_->setEquipment(item_);
  ShowPrice(*item_);
}

void EquipmentUpgradeDialog::Upgrade() {
  UpgradePiece(item_, Bound(this, [this] { SetItem(item_); }));
}

// --- a jewel ---

void JewelUpgradeDialog::Bind(engine::Binding& bind) {
  ItemUpgradeDialog::Bind(bind);
  bind("jewelVis", jewelVis_);
}

void JewelUpgradeDialog::SetJewel(std::shared_ptr<Jewel> forJewel) {
  jewel_ = std::move(forJewel);
  jewelVis_->setJewel(jewel_, jewel_->jewelType);
  ShowPrice(*jewel_);
}

void JewelUpgradeDialog::Upgrade() {
  UpgradeJewel(jewel_, Bound(this, [this] { SetJewel(jewel_); }));
}

}  // namespace corvane

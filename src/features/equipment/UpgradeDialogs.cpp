/*
 * Implements the two upgrade dialogs on a shared base. SetItem or SetJewel stores the item and
 * calls Refresh, which draws it and lets ShowPrice choose the button. Confirming leads through
 * DialogDidConfirm to Upgrade, which passes Refresh on as the callback, so the dialog moves on to
 * the next level. Changes of currency or equipment also end in Refresh.
 */
#include "features/equipment/UpgradeDialogs.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void ItemUpgradeDialog::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("confirmButtonDisabledText", confirmButtonDisabledText_, Need::Optional);
  bind("UndeadConfirmButton", undeadConfirmButton_);
  bind("UndeadConfirmButtonText", undeadConfirmButtonText_, Need::Optional);
}

void ItemUpgradeDialog::OnCreated() {
  BasicDialogController::OnCreated();
  // Reads currency_ at the tap, so the offer matches the price shown last.
  undeadConfirmButton_->onClick.Add([this] { OfferCurrencyForUpgrade(currency_); });
  const auto refresh = [this](const auto&) {
    // An empty currency_ means that ShowPrice has not run yet. Refresh would then dereference an
    // item that is still null.
    if (!currency_.empty()) Refresh();
  };
  Listen<AccountCurrencyData::Updated>(refresh);
  Listen<RefreshEquipmentScreenEvent>(refresh);  // the answer to an upgrade can be lost with the connection
}

void ItemUpgradeDialog::DialogDidConfirm() {
  if (onConfirmed) onConfirmed();
  Upgrade();
}

// The definition can stay in this source file because both dialogs that instantiate it are below.
template <class Item>
void ItemUpgradeDialog::ShowPrice(const Item& item) {
  if (!LocalPlayer().Owns(item.uniqueID)) return Director().Close(*this);  // another device has used it up
  currency_ = item.GetUpgradeCurrency();
  const bool isHighest = item.IsMaxLevel();
  const bool canPay = LocalPlayer().currency.getCurrency(currency_) >= item.GetUpgradePrice();
  SafeSetActive(ConfirmButton, !isHighest && canPay);
  // At most one of the three is shown. With a price of 200 and a balance of 150, canPay is false
  // and this button replaces ConfirmButton; at the highest level both give way to the disabled
  // text.
  SafeSetActive(undeadConfirmButton_, !isHighest && !canPay);
  SafeSetActive(confirmButtonDisabledText_, isHighest);
  for (const auto& text : {ConfirmButtonText, undeadConfirmButtonText_})
    NullSafeSetTextFromLocOverride(text, "equipment_inventory_upgrade_cost", {item.GetUpgradeCostString()});
}

// --- equipment ---

void EquipmentUpgradeDialog::Bind(engine::Binding& bind) {
  ItemUpgradeDialog::Bind(bind);
  bind("equipmentVis", equipmentVis_);
}

// The piece must not be null, as Refresh dereferences it at once.
void EquipmentUpgradeDialog::SetItem(std::shared_ptr<Equipment> forItem) {
  item_ = std::move(forItem);
  Refresh();
}

void EquipmentUpgradeDialog::Refresh() {
  equipmentVis_->setEquipment(item_);
  ShowPrice(*item_);
}

void EquipmentUpgradeDialog::Upgrade() {
  UpgradePiece(item_, Bound(this, [this] { Refresh(); }));
}

// --- jewels ---

void JewelUpgradeDialog::Bind(engine::Binding& bind) {
  ItemUpgradeDialog::Bind(bind);
  bind("jewelVis", jewelVis_);
}

void JewelUpgradeDialog::SetJewel(std::shared_ptr<Jewel> forJewel) {
  jewel_ = std::move(forJewel);
  Refresh();
}

void JewelUpgradeDialog::Refresh() {
  jewelVis_->setJewel(jewel_, jewel_->jewelType);
  ShowPrice(*jewel_);
}

void JewelUpgradeDialog::Upgrade() {
  UpgradeJewel(jewel_, Bound(this, [this] { Refresh(); }));
}

}  // namespace corvane

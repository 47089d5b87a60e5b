#include "features/equipment/ItemDialogs.h"

#include "account/Gold.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// --- unequipping ---

void UnequipConfirmDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("_unequipmessage", unequipMessage_);
  bind("confirmButton", confirmButton_);
  bind("costText", costText_);
}

void UnequipConfirmDialog::OnCreated() {
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowWhetherAffordable(); });
  // The displayed price may be outdated.
  Listen<EventsUpdatedEvent>([this](const auto&) {
    DialogDidCancel();
    TellPlayer("unequip_event_updated_title", "unequip_event_updated_message");
  });
}

void UnequipConfirmDialog::setCost(std::int64_t cost, bool isMultipleItems) {
  cost_ = cost;
  NullSafeSetText(costText_, Localized("equipment_inventory_auto_equip_cost", {Localized("icon_soft_currency"), cost}) +
                                 ' ' + Localized("unequipConfirm_unequipBtn"));
  NullSafeSetTextFromLoc(unequipMessage_,
                         isMultipleItems ? "unequipMulipleConfirm_panel_message" : "unequipConfirm_panel_message");
  ShowWhetherAffordable();
}

void UnequipConfirmDialog::ShowWhetherAffordable() { confirmButton_->SetInteractable(HasGold(cost_)); }

// --- replacing ---

void ReplaceConfirmDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("replacementButton", replacementButton_);
  bind("undeadReplacementButton", undeadReplacementButton_);
  bind("destroyButton", destroyButton_);
  bind("replacementCostText", replacementCostText_, Optional);
  bind("undeadReplacementCostText", undeadReplacementCostText_, Optional);
}

void ReplaceConfirmDialog::OnCreated() {
  replacementButton_->onClick.Add([this] { DialogDidConfirmReplace(); });
  undeadReplacementButton_->onClick.Add([this] {
    if (!HasGold(cost_)) PresentStoreContextualDialogForCurrencyID(gold);
  });
  destroyButton_->onClick.Add([this] { DialogDidConfirm(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowWhetherAffordable(); });
}

void ReplaceConfirmDialog::SetChoice(std::int64_t cost, bool showDestroy) {
  cost_ = cost;
  for (const auto& text : {replacementCostText_, undeadReplacementCostText_})
    NullSafeSetTextFromLoc(text, "equipment_inventory_auto_equip_swap_with_cost",
                           {Localized("icon_soft_currency"), cost});
  SafeSetActive(destroyButton_, showDestroy);
  ShowWhetherAffordable();
}

void ReplaceConfirmDialog::ShowWhetherAffordable() {
  SafeSetActive(replacementButton_, HasGold(cost_));
  SafeSetActive(undeadReplacementButton_, !HasGold(cost_));
}

void ReplaceConfirmDialog::DialogDidConfirmReplace() {
  const auto replace = std::move(onDialogConfirmedReplace);
  CloseDialog();
  if (replace) replace();
}

void EquipmentDestroyConfirmDialog::Bind(engine::Binding& bind) {
  ReplaceConfirmDialog::Bind(bind);
  bind("hint", hint_, engine::Need::Optional);
  bind("existingVis", existingVis_);
  bind("replacementVis", replacementVis_);
}

void EquipmentDestroyConfirmDialog::setEquipment(const std::shared_ptr<Equipment>& existing,
                                                 const std::shared_ptr<Equipment>& replacement, bool showDestroy) {
  NullSafeSetTextFromLoc(hint_, !showDestroy           ? "equipment_replace_keep_message"
                                : HasJewels(*existing) ? "equipment_replace_jewels_message"
                                                       : "equipment_replace_message");
  existingVis_->setEquipment(existing);
  SafeSetActive(replacementVis_, replacement != nullptr);
  if (replacement) replacementVis_->setEquipment(replacement);
  SetChoice(existing->UnequipPrice(), showDestroy);
}

void JewelDestroyConfirmDialog::Bind(engine::Binding& bind) {
  ReplaceConfirmDialog::Bind(bind);
  bind("existingVis", existingVis_);
  bind("replacementVis", replacementVis_);
}

void JewelDestroyConfirmDialog::setJewel(const std::shared_ptr<Jewel>& existing,
                                         const std::shared_ptr<Jewel>& replacement, bool showDestroy) {
  existingVis_->setJewel(existing, existing->jewelType);
  SafeSetActive(replacementVis_, replacement != nullptr);
  if (replacement) replacementVis_->setJewel(replacement, replacement->jewelType);
  SetChoice(existing->UnequipPrice(), showDestroy);
}

}  // namespace corvane

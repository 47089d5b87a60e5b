#include "features/equipment/EquippedItemsPanel.h"

#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/JewelVis.h"

namespace corvane {

using enum QxEquipment_SlotType;

namespace {
/// In the order of the slots on the panel.
constexpr QxEquipment_SlotType allSlots[] = {helm, chest, boots, weapon, ring, gloves, crown};
}  // namespace

void EquippedItemSlot::Bind(engine::Binding& bind) {
  EquipmentPanelItem::Bind(bind);
  bind("selectedFrame", selectedFrame_, engine::Need::Optional);
}

void EquippedItemSlot::SetSelected(bool selected) { SafeSetActive(selectedFrame_, selected); }

void EquippedItemsPanel::Bind(engine::Binding& bind) {
  bind("equippedItemSlots", equippedItemSlots_, engine::Need::Required, std::size(allSlots));
  bind("crownJewelSlot", crownJewelSlot_, engine::Need::Optional);
}

void EquippedItemsPanel::OnCreated() {
  for (std::size_t i = 0; i < std::min(equippedItemSlots_.size(), std::size(allSlots)); ++i) {
    EquippedItemSlot& slot = *equippedItemSlots_[i];
    slot.slot = allSlots[i];
    slot.Button().onClick.Add([this, &slot] { onSlotTapped(slot); });
    slot.Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add([this, &slot] { onSlotHeld(slot); });
  }
  SetEquipmentFilterType(none);
  Refresh();
}

void EquippedItemsPanel::SetFocusedCharacter(std::shared_ptr<Character> hero) {
  focusedCharacter_ = std::move(hero);
  Refresh();
}

void EquippedItemsPanel::SetEquipmentFilterType(QxEquipment_SlotType slotType) {
  for (const auto& slot : equippedItemSlots_) slot->SetSelected(slotType != none && slot->slot == slotType);
}

void EquippedItemsPanel::OnLateStep() {
  if (!needsRefresh_) return;
  needsRefresh_ = false;
  const auto worn = [this](QxEquipment_SlotType slot) {
    return focusedCharacter_ ? focusedCharacter_->getEquipmentInSlot(slot) : nullptr;
  };
  for (const auto& slot : equippedItemSlots_) slot->setEquipment(focusedCharacter_, worn(slot->slot));

  std::shared_ptr<Jewel> ability;
  if (const auto onHead = worn(crown))
    for (const auto& socket : onHead->jewelSlots)
      if (!ability && socket.jewel && socket.jewel->jewelType == QxEquipment_JewelType::Ability) ability = socket.jewel;
  SafeSetActive(crownJewelSlot_, ability != nullptr);
  if (ability && crownJewelSlot_) crownJewelSlot_->setJewel(ability, QxEquipment_JewelType::Ability);
}

}  // namespace corvane

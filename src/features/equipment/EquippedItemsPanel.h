#pragma once

#include "features/heroes/EquipmentPanel.h"

namespace corvane {

class JewelVis;

/// A slot of the hero's equipment. A tap filters the inventory.
class EquippedItemSlot : public EquipmentPanelItem {
 public:
  void Bind(engine::Binding& bind) override;
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::SceneObject> selectedFrame_;
};

/// A hero's equipment, with a slot for each type. The last slot is the crown, followed by the crown's jewel.
class EquippedItemsPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnLateStep() override;

  void SetFocusedCharacter(std::shared_ptr<Character> hero);
  const std::shared_ptr<Character>& GetFocusedCharacter() const { return focusedCharacter_; }
  /// Updates the panel once before the next frame is drawn.
  void Refresh() { needsRefresh_ = true; }
  /// Highlights this slot, or none.
  void SetEquipmentFilterType(QxEquipment_SlotType slotType);

  engine::Callbacks<EquippedItemSlot&> onSlotTapped, onSlotHeld;

 private:
  std::vector<engine::Ref<EquippedItemSlot>> equippedItemSlots_;
  engine::Ref<JewelVis> crownJewelSlot_;
  std::shared_ptr<Character> focusedCharacter_;
  bool needsRefresh_ = false;
};

}  // namespace corvane

#pragma once

#include "features/heroes/EquipmentPanel.h"

namespace corvane {

class JewelVis;

/// One place of the hero's equipment, which the lists beside can be narrowed to.
class EquippedItemSlot : public EquipmentPanelItem {
 public:
  void Bind(engine::Binding& bind) override;
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::SceneObject> selectedFrame_;
};

/// All that a hero wears: a slot for each kind of piece, the last of them for the crown, and the crown's jewel.
class EquippedItemsPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnLateStep() override;

  void SetFocusedCharacter(std::shared_ptr<Character> hero);
  const std::shared_ptr<Character>& GetFocusedCharacter() const { return focusedCharacter_; }
  /// Before the frame is drawn, however often it is called.
  void Refresh() { needsRefresh_ = true; }
  /// Marks that slot, or none.
  void SetEquipmentFilterType(QxEquipment_SlotType slotType);

  engine::Callbacks<EquippedItemSlot&> onSlotTapped, onSlotHeld;

 private:
  std::vector<engine::Ref<EquippedItemSlot>> equippedItemSlots_;
  engine::Ref<JewelVis> crownJewelSlot_;
  std::shared_ptr<Character> focusedCharacter_;
  bool needsRefresh_ = false;
};

}  // namespace corvane

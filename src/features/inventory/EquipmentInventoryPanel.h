#pragma once

#include <string>
#include <vector>

#include "account/items/EquipmentSorter.h"
#include "features/inventory/InventoryLists.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

class Dropdown;

/// The player's items for one slot, with the last chosen order and filter. Items can also be sold here.
class EquipmentInventoryPanel final : public engine::Component,
                                      public ItemsOf<EquipmentScrollViewCell, std::shared_ptr<Equipment>> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setSlot(QxEquipment_SlotType slot);

  /// Called when an item is tapped outside sell mode.
  engine::Callbacks<const std::shared_ptr<Equipment>&> onChosen;

 private:
  void Show(EquipmentScrollViewCell& cell, const std::shared_ptr<Equipment>& piece) override;
  void Selected(const std::shared_ptr<Equipment>& piece) override;
  void ReadOptions();
  void SaveOptions() const;
  void refresh();
  void flipSellMode(bool on);
  void ShowSellAmounts();
  void confirmSell();

  engine::Ref<ScrollViewContentController> content_;
  engine::Ref<Dropdown> sortStyleDropdown_, filterSetDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_, sellButton_, cancelSellButton_, sellFooterButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
  engine::Ref<engine::SceneObject> sellFooter_;
  engine::Ref<engine::Text> sellFooterPriceText_;

  QxEquipment_SlotType currentSlot_{};
  EquipmentSorter sorter_;
  std::int32_t filter_ = 0;  // number of the set; 0 for all
  bool sellMode_ = false;
  std::vector<QxGukey> sellEquipmentList_;
};

/// "EquipmentInventory": the panel in a dialog, opened by a long press on a slot of a hero's equipment. Shows details
/// of the item that is chosen there.
class EquipmentInventoryDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  engine::Ref<EquipmentInventoryPanel> panel;
};

}  // namespace corvane

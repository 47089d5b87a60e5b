#pragma once

#include <array>
#include <vector>

#include "foundation/QxGukey.h"
#include "ui/controls/FilterButton.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class BaseInventoryScrollView;
class Dropdown;
class InventoryArtifactScrollView;
class InventoryEquipmentScrollView;
class InventoryItem;
class InventoryJewelScrollView;
class TabButtonGroup;

/// "EquipmentSellDialog": lets the player mark items of the inventory and sell them together.
class EquipmentSellDialogController : public ScreenDialogController, public IFilterableStarLevelCollection {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  // These apply to all lists.
  void EnableStarLevel(int starLevel) override;
  void DisableStarLevel(int starLevel) override;

 private:
  void OfferSlots();
  std::array<BaseInventoryScrollView*, 4> Lists() const;
  void OnTapped(const QxGukey& item);
  void UpdateFooter();
  void ForgetSold();
  void OnSellItemsNowButtonClicked();
  void Sell();
  void ShowSold();
  /// Returns null if the item is gone or was equipped.
  static std::shared_ptr<InventoryItem> Find(const QxGukey& item);

  engine::Ref<TabButtonGroup> tabs_;
  engine::Ref<InventoryEquipmentScrollView> inventoryEquipmentScrollView_, inventoryCrownsScrollView_;
  engine::Ref<InventoryArtifactScrollView> inventoryArtifactScrollView_;
  engine::Ref<InventoryJewelScrollView> inventoryJewelScrollView_;
  engine::Ref<engine::Text> sellItemsText_, sellResultText_;
  engine::Ref<engine::Button> sellItemsNowButton_;
  engine::Ref<Dropdown> slotDropdown_;
  std::vector<QxGukey> marked_;
  std::size_t maxSellItemsCount_ = 0;
  std::string lastSellPrice_;
};

}  // namespace corvane

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "account/items/InventoryItem.h"
#include "ui/texts/ToolTipXController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class EquipmentVis;
class JewelVis;
class ScrollVis;

/// An item that the player has won. Equipment and jewels can be marked for sale; the owner of the tile sells them.
class RewardItemPanel : public engine::Component, public IToolTipXInjectable {
 public:
  void Bind(engine::Binding& bind) override;
  void InjectTTX(ToolTipXController& controller) override { toolTip_ = &controller; }

  void setItem(std::shared_ptr<InventoryItem> item, bool showSellButton);
  /// Shows the picture of something that was unlocked.
  void showUnlockItem(const std::string& bundleName, const std::string& iconPath, const std::string& title);
  void SetSellBtnVisibilty(bool isVisible);
  void SetSell(bool sell);
  /// True if the item is visible and the player can sell it.
  bool OffersSale() const { return showSellButton_ && Object().ActiveSelf(); }
  bool GetSell(QxItem_InventoryType itemType) const;
  /// True if the item is marked and visible.
  bool IsToBeSold() const;
  const std::shared_ptr<InventoryItem>& Item() const { return item_; }

  std::function<void(const std::shared_ptr<InventoryItem>& item, bool sell)> updateItemSellInfoDelegate;

 private:
  bool CanBeSold() const;
  void ShowButtons();

  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<CharacterPortraitContainer> characterVis_;
  engine::Ref<EquipmentVis> equipmentVis_;
  engine::Ref<ScrollVis> scrollVis_;
  engine::Ref<engine::Image> storeItemVis_;
  engine::Ref<engine::Button> sellButton_, undoSellButton_;
  engine::Ref<engine::Text> sellButtonText_, title_;
  engine::Ref<ToolTipXController> toolTip_;

  std::shared_ptr<InventoryItem> item_;
  bool sellItem_ = false;
  bool showSellButton_ = false;
};

/// Sells the marked items without waiting for the answer.
void SellMarkedItems(const std::vector<engine::Ref<RewardItemPanel>>& panels);

}  // namespace corvane

#pragma once

#include <vector>

#include "protocol/equipment.h"
#include "ui/heroes/JewelVis.h"

namespace engine {
class Button;
class ScrollView;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class Equipment;
class EquipmentVis;
class FloatyTextManager;
class ItemInfoView;

/// An upgrade button with a price, and its replacement that opens the store if the player cannot pay.
class UpgradeButtons {
 public:
  void Bind(engine::Binding& bind);
  void Wire(std::function<void()> upgrade, std::function<void()> offer);
  void Hide();
  void ShowPrice(bool affordable, const std::string& price);
  void ShowHighestLevel();

 private:
  engine::Ref<engine::Button> upgradeButton_, undeadUpgradeButton_;
  engine::Ref<engine::Text> upgradeButtonText_, undeadUpgradeButtonText_;
};

/// The piece itself, with buttons to equip, unequip and upgrade it.
class ItemInfoViewItemCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setEquipment(std::shared_ptr<Character> hero, std::shared_ptr<Equipment> piece,
                    engine::Ref<FloatyTextManager> floatyText);

 private:
  void OnUpgrade();

  engine::Ref<EquipmentVis> equipmentVis_;
  engine::Ref<engine::Text> warningText_;
  engine::Ref<engine::Button> equipButton_, unequipButton_;
  UpgradeButtons upgrade_;
  engine::Ref<engine::SceneObject> floatyTextParent_;  // position of the floating text after an upgrade
  engine::Ref<FloatyTextManager> floatyText_;
};

/// A socket of a piece, or a single jewel.
class ItemInfoViewJewelCell : public JewelVis {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Null as the owner means a single jewel, which can only be upgraded.
  void SetInfo(ItemInfoView* owner, std::int32_t slotNum, QxEquipment_JewelType jewelType,
               engine::Ref<FloatyTextManager> floatyText);
  std::shared_ptr<const AbilityXML> setJewel(std::shared_ptr<Jewel> jewel, QxEquipment_JewelType jewelType) override;
  void SetSelected(bool selected);

 private:
  void OnEquip();
  void OnUpgrade();

  engine::Ref<engine::Button> equipButton_, replaceButton_, unequipButton_;
  engine::Ref<engine::Text> warningText_;
  engine::Ref<engine::SceneObject> selectedFrame_, floatyTextParent_;
  UpgradeButtons upgrade_;
  engine::Ref<ItemInfoView> owner_;
  std::int32_t slotNum_ = 0;
  QxEquipment_JewelType jewelType_{};
  engine::Ref<FloatyTextManager> floatyText_;
};

/// Details and actions of a piece of equipment.
class ItemInfoView : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetItem(std::shared_ptr<Character> forCharacter, std::shared_ptr<Equipment> item,
               engine::Ref<FloatyTextManager> floatyText);
  const std::shared_ptr<Equipment>& GetItem() const { return item_; }
  void Refresh();
  void HideScreen();
  /// Highlights the socket for which a jewel is being chosen. -1 means none.
  void SetSelectedJewelSlot(std::int32_t slotNum);
  engine::Callbacks<> onHidden;

 private:
  engine::Ref<engine::Text> nameText_, sellButtonText_;
  engine::Ref<engine::Button> closeScreenButton_, sellButton_;
  engine::Ref<engine::ScrollView> scrollView_;
  engine::Ref<ItemInfoViewItemCell> itemCell_;
  std::vector<engine::Ref<ItemInfoViewJewelCell>> jewelCells_;
  std::shared_ptr<Character> forCharacter_;
  std::shared_ptr<Equipment> item_;
  engine::Ref<FloatyTextManager> floatyText_;
};

/// Details and actions of a jewel in the inventory.
class JewelInfoView : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetJewel(std::shared_ptr<Jewel> jewel, engine::Ref<FloatyTextManager> floatyText);
  void Refresh();
  void HideScreen() { Object().SetActive(false); }

 private:
  engine::Ref<engine::Text> nameText_, sellButtonText_;
  engine::Ref<engine::Button> closeScreenButton_, sellButton_;
  engine::Ref<ItemInfoViewJewelCell> jewelCell_;
  std::shared_ptr<Jewel> jewel_;
  engine::Ref<FloatyTextManager> floatyText_;
};

}  // namespace corvane

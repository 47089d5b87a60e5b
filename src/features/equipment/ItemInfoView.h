#pragma once

#include <vector>

#include "protocol/equipment.h"
#include "ui/heroes/JewelVis.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class Equipment;
class EquipmentVis;
class FloatyTextManager;
class ItemInfoView;

/// A price to pay: the button for who can, and its twin, which leads to the store.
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

/// The piece itself: to put on, take off and upgrade.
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
  engine::Ref<engine::SceneObject> floatyTextParent_;  // over which upgrades tell what they brought
  engine::Ref<FloatyTextManager> floatyText_;
};

/// One of its sockets, or a jewel alone.
class ItemInfoViewJewelCell : public JewelVis {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Without an owner the jewel is alone, and can only be upgraded.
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

/// All about a piece of equipment, with what can be done with it.
class ItemInfoView : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetItem(std::shared_ptr<Character> forCharacter, std::shared_ptr<Equipment> item,
               engine::Ref<FloatyTextManager> floatyText);
  const std::shared_ptr<Equipment>& GetItem() const { return item_; }
  void Refresh();
  void HideScreen();
  /// Marks a socket for which a jewel is being chosen; -1 none.
  void SetSelectedJewelSlot(std::int32_t slotNum);
  engine::Callbacks<> onHidden;

 private:
  engine::Ref<engine::Text> nameText_, sellButtonText_;
  engine::Ref<engine::Button> closeScreenButton_, sellButton_;
  engine::Ref<ItemInfoViewItemCell> itemCell_;
  std::vector<engine::Ref<ItemInfoViewJewelCell>> jewelCells_;
  std::shared_ptr<Character> forCharacter_;
  std::shared_ptr<Equipment> item_;
  engine::Ref<FloatyTextManager> floatyText_;
};

/// The same of a jewel that lies in the inventory.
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

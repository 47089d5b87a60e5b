#pragma once

#include "features/heroes/BarracksManager.h"
#include "protocol/equipment.h"
#include "ui/RunningTutorials.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class CharacterChooserScrollViewController;
class CharacterPortraitContainer;
class EquipJewelScrollView;
class EquippedItemsPanel;
class FloatyTextManager;
class InventoryArtifactScrollView;
class InventoryEquipmentScrollView;
class InventoryJewelScrollView;
class ItemInfoView;
class JewelInfoView;
class TabButtonGroup;

/// "Equipment": a hero's equipment and the inventory.
class EquipmentDialogControllerV2 : public ScreenController, public IEquipmentScreen, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStarted() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenDidHideDialog() override;

  void InitializeEquipmentScreen(std::shared_ptr<Character> hero, QxEquipment_SlotType slot) override;
  void InitializeEquipmentScreenWithStringData(const std::string& extraData, QxEquipment_SlotType slot) override;
  bool FocusOnCharacter(std::string_view baseXMLName) override;

 private:
  void OnHeroTypeSelected();
  void UpdateCharacterChooser();
  void SelectedCharacter(const std::shared_ptr<Character>& hero);
  void ShowLoaded(const std::shared_ptr<Character>& hero);
  void ShowChooser(bool shown);

  void SetSelectedSlotType(QxEquipment_SlotType slot);
  void FilterBy(QxEquipment_SlotType slot);
  void ShowItem(const std::shared_ptr<Character>& hero, const std::shared_ptr<class Equipment>& piece);
  void ShowJewels(bool shown);

  void Refresh();
  void RefreshCapText();
  void UpdateJewelsTab();
  void CloseDialogs();

  engine::Ref<EquippedItemsPanel> equippedItemsPanel_;
  engine::Ref<ItemInfoView> itemInfoView_;
  engine::Ref<JewelInfoView> jewelInfoView_;
  engine::Ref<InventoryEquipmentScrollView> inventoryEquipmentScrollView_, inventoryCrownScrollView_;
  engine::Ref<InventoryArtifactScrollView> inventoryArtifactScrollView_;
  engine::Ref<InventoryJewelScrollView> inventoryJewelScrollView_;
  engine::Ref<EquipJewelScrollView> equipJewelsScrollView_;
  engine::Ref<CharacterPortraitContainer> characterContainer_;
  engine::Ref<engine::Text> characterNameText_, changeHeroButtonText_, equipmentCapText_;
  engine::Ref<engine::Button> changeHeroButton_, sellItemsModeButton_, unequipAll_, autoUpgrade_, autoEquip_;
  engine::Ref<engine::SceneObject> chooserArea_, inventory_;
  engine::Ref<CharacterChooserScrollViewController> characterChooser_;
  engine::Ref<TabButtonGroup> heroTypeTabGroup_, equipmentTypeTabGroup_;
  engine::Ref<FloatyTextManager> floatyText_;

  std::shared_ptr<Character> focusedCharacter_, wanted_;
  HeroBarracksType selectedHeroType_ = HeroBarracksType::RGBOC;
  QxEquipment_SlotType slotFilter_{};
};

}  // namespace corvane

#include "features/equipment/EquipmentDialogControllerV2.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/AutoEquip.h"
#include "features/equipment/AutoUpgrade.h"
#include "features/equipment/EquippedItemsPanel.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/ItemInfoView.h"
#include "features/equipment/UpgradeDialogs.h"
#include "features/equipment/events.h"
#include "features/inventory/EquipJewelScrollView.h"
#include "features/inventory/EquipmentInventoryPanel.h"
#include "features/inventory/InventoryLists.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "protocol/item.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManager.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;
using enum QxEquipment_SlotType;

namespace {
constexpr const char* heroTypePreference = "equipmentHeroTypeTab";
constexpr const char* spirits = "otherHeroes";
}  // namespace

void EquipmentDialogControllerV2::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("equippedItemsPanel", equippedItemsPanel_);
  bind("itemInfoView", itemInfoView_);
  bind("inventoryCrownJewelItemInfoView", jewelInfoView_);
  bind("inventory", inventory_, Need::Optional);
  bind("inventoryEquipmentScrollView", inventoryEquipmentScrollView_);
  bind("inventoryArtifactScrollView", inventoryArtifactScrollView_);
  bind("inventoryCrownScrollView", inventoryCrownScrollView_);
  bind("inventoryJewelScrollView", inventoryJewelScrollView_);
  bind("equipJewelsScrollView", equipJewelsScrollView_);
  bind("characterContainer", characterContainer_);
  bind("characterNameText", characterNameText_, Need::Optional);
  bind("changeHeroButton", changeHeroButton_);
  bind("changeHeroButtonText", changeHeroButtonText_, Need::Optional);
  bind("chooserArea", chooserArea_, Need::Optional);
  bind("characterChooser", characterChooser_);
  bind("sellItemsModeButton", sellItemsModeButton_, Need::Optional);
  bind("equipmentCapText", equipmentCapText_, Need::Optional);
  bind("_unequipAll", unequipAll_, Need::Optional);
  bind("_autoUpgrade", autoUpgrade_, Need::Optional);
  bind("_autoEquip", autoEquip_, Need::Optional);
  bind("_heroTypeTabGroup", heroTypeTabGroup_);
  bind("_equipmentTypeTabGroup", equipmentTypeTabGroup_);
  bind("floatyTextManager", floatyText_, Need::Optional);
  ExpectTabs(heroTypeTabGroup_, {"normalHeroes", spirits});
  ExpectTabs(equipmentTypeTabGroup_, {{"equipment", &inventoryEquipmentScrollView_->Object()},
                                      {"artifacts", &inventoryArtifactScrollView_->Object()},
                                      {"crowns", &inventoryCrownScrollView_->Object()},
                                      {"jewels", &inventoryJewelScrollView_->Object()}});
}

void EquipmentDialogControllerV2::OnCreated() {
  changeHeroButton_->onClick.Add([this] { ShowChooser(!characterChooser_->Object().ActiveInTree()); });
  if (unequipAll_)
    unequipAll_->onClick.Add([this] {
      if (focusedCharacter_) DoUnEquip(focusedCharacter_->GetEquipment(), focusedCharacter_->uniqueID);
    });
  if (autoEquip_) autoEquip_->onClick.Add([this] { ShowAutoEquip(focusedCharacter_); });
  if (autoUpgrade_) autoUpgrade_->onClick.Add([this] { ShowAutoUpgradeEquipment(focusedCharacter_); });
  if (sellItemsModeButton_)
    sellItemsModeButton_->onClick.Add([] { ScreenDirector::Director().PushDialogWithKey("EquipmentSellDialog"); });
  heroTypeTabGroup_->onSelected.Add([this] { OnHeroTypeSelected(); });
  equipmentTypeTabGroup_->onSelected.Add([this] { RefreshCapText(); });
  equippedItemsPanel_->onSlotTapped.Add([this](EquippedItemSlot& slot) {
    const auto piece = slot.GetEquipment();
    if (!piece) return SetSelectedSlotType(slot.slot);
    FilterBy(slot.slot);
    ShowItem(focusedCharacter_, piece);
  });
  itemInfoView_->onHidden.Add([this] {
    SafeSetActive(equippedItemsPanel_, !characterChooser_->Object().ActiveInTree());
    // The inventory was filtered to replacements for the equipped item. Show everything again.
    if (itemInfoView_->GetItem() && itemInfoView_->GetItem()->IsEquipped()) FilterBy(none);
  });

  Listen<CharacterRosterChangeMessage>([this](const auto&) {
    characterChooser_->RecreateAllCells();
    if (focusedCharacter_ && !LocalPlayer().checkHeroIDExists(focusedCharacter_->uniqueID))
      InitializeEquipmentScreen(nullptr, none);
  });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) { Refresh(); });
  Listen<EquipmentEquippedEvent>([this](const auto&) {
    CloseDialogs();
    Refresh();
  });
  // Another "Equipment" screen may cover this one. Only the visible one shows details.
  Listen<ShowItemInfoViewEvent>([this](const ShowItemInfoViewEvent& event) {
    if (Object().ActiveInTree()) ShowItem(event.equipped ? event.character : focusedCharacter_, event.item);
  });
  equippedItemsPanel_->onSlotHeld.Add([](EquippedItemSlot& slot) {
    ScreenDirector::Director().PushDialogWithKey(
        "EquipmentInventory", [type = slot.slot](EquipmentInventoryDialog& dialog) { dialog.panel->setSlot(type); });
  });
  Listen<ShowJewelInfoViewEvent>([this](const ShowJewelInfoViewEvent& event) {
    if (!Object().ActiveInTree()) return;
    if (event.jewel->abilityKey.empty())
      return ScreenDirector::Director().PushDialogWithKey(
          "JewelUpgradeDialog", [jewel = event.jewel](JewelUpgradeDialog& dialog) { dialog.SetJewel(jewel); });
    CloseDialogs();
    SafeSetActive(jewelInfoView_, true);
    jewelInfoView_->SetJewel(event.jewel, floatyText_);
  });
  Listen<ShowInventoryJewelScrollViewEvent>([this](const ShowInventoryJewelScrollViewEvent& event) {
    if (!Object().ActiveInTree()) return;
    ShowJewels(true);
    equipJewelsScrollView_->InitializeForSlot(event.slotNum, event.type, event.forItem);
  });
  Listen<EquipJewelResponseEvent>([this](const auto&) {
    ShowJewels(false);
    itemInfoView_->SetSelectedJewelSlot(-1);
    Refresh();
  });
  Listen<CloseEquipJewelScollViewEvent>([this](const auto&) { ShowJewels(false); });
  Listen<ClosedEquipJewelScrollViewEvent>([this](const auto&) { ShowJewels(false); });
}

void EquipmentDialogControllerV2::BeginScreen() {
  inventoryCrownScrollView_->SetInventorySlotTypeFilter(crown);
  CloseDialogs();
  ShowChooser(false);
  const bool showsSpirits = engine::Preferences::GetInt(heroTypePreference) == 1;
  heroTypeTabGroup_->setSelectedByData(showsSpirits ? spirits : "normalHeroes");
  RefreshCapText();
}

void EquipmentDialogControllerV2::OnStarted() {
  if (!wanted_) InitializeEquipmentScreen(nullptr, none);
}

/// Heroes and items may have changed on other screens.
void EquipmentDialogControllerV2::ScreenDidAppear() {
  if (focusedCharacter_) Refresh();
}

/// Dialogs can change equipment, even if they fail halfway.
void EquipmentDialogControllerV2::ScreenDidHideDialog() {
  if (Session::Current().HasLocalPlayer()) ScreenDidAppear();
}

void EquipmentDialogControllerV2::InitializeEquipmentScreen(std::shared_ptr<Character> hero,
                                                            QxEquipment_SlotType slot) {
  if (!hero) hero = characterChooser_->GetCharacterDisplayedAtIndex(0);
  if (hero) {
    SelectedCharacter(hero);
    characterChooser_->SetSelectedCharacterIDs({hero->uniqueID});
  }
  SetSelectedSlotType(slot);
}

void EquipmentDialogControllerV2::InitializeEquipmentScreenWithStringData(const std::string& extraData,
                                                                          QxEquipment_SlotType slot) {
  const std::size_t bar = extraData.find('|');
  const std::string id = extraData.substr(0, bar);
  InitializeEquipmentScreen(QxGukey::IsGukey(id) ? LocalPlayer().getHeroByID(QxGukey(id), true) : nullptr, slot);
  if (bar != std::string::npos) equipmentTypeTabGroup_->setSelectedByData(extraData.substr(bar + 1));
}

bool EquipmentDialogControllerV2::FocusOnCharacter(std::string_view baseXMLName) {
  const auto& heroes = LocalPlayer().getAllHeroes();
  const auto hero = std::ranges::find(heroes, baseXMLName, &Character::BaseXMLName);
  if (hero == heroes.end()) return false;
  InitializeEquipmentScreen(*hero, none);
  return true;
}

// --- hero ---

void EquipmentDialogControllerV2::OnHeroTypeSelected() {
  const TabButton* tab = heroTypeTabGroup_->CurrentlySelectedTabButton();
  const bool showsSpirits = tab && tab->tabData == spirits;
  selectedHeroType_ = showsSpirits ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  engine::Preferences::SetInt(heroTypePreference, showsSpirits);
  UpdateCharacterChooser();
}

void EquipmentDialogControllerV2::UpdateCharacterChooser() {
  const auto heroes = [this] {
    auto own = LocalPlayer().getAllHeroes();
    std::erase_if(own, [this](const auto& hero) { return GetBarracksType(*hero) != selectedHeroType_; });
    return own;
  };
  characterChooser_->Init({.maxSelected = 1,
                           .optionsContext = ScreenKey(),
                           .selectFunc =
                               [this](const auto& hero, bool selected) {
                                 if (selected) SelectedCharacter(hero);
                               },
                           .listFunc = heroes,
                           .filters = {std::make_shared<CharacterFilter_Delegate>(
                               std::vector<CharacterFilter_Delegate::Condition>{&Character::IsUsableInCombat})}});
}

void EquipmentDialogControllerV2::SelectedCharacter(const std::shared_ptr<Character>& hero) {
  wanted_ = hero;
  Character::LoadEquipmentIfNeeded({hero}, Bound(this, [this, hero] {
                                     if (hero == wanted_) ShowLoaded(hero);
                                   }));
}

void EquipmentDialogControllerV2::ShowLoaded(const std::shared_ptr<Character>& hero) {
  const bool isOther = std::exchange(focusedCharacter_, hero) != hero;
  ShowChooser(false);
  if (!isOther) return;
  equippedItemsPanel_->SetFocusedCharacter(hero);
  inventoryArtifactScrollView_->SetFocusedHero(*hero);
  CloseDialogs();
  Refresh();
}

void EquipmentDialogControllerV2::ShowChooser(bool shown) {
  if (shown) CloseDialogs();
  NullSafeSetTextFromLocOverride(changeHeroButtonText_,
                                 shown ? "equipment_inventory_change_hero_cancel" : "equipment_inventory_change_hero");
  SafeSetActive(chooserArea_, shown);
  SafeSetActive(characterChooser_, shown);
  SafeSetActive(equippedItemsPanel_, !shown);
}

// --- inventory ---

void EquipmentDialogControllerV2::SetSelectedSlotType(QxEquipment_SlotType slot) {
  if (slot == none) return equippedItemsPanel_->Refresh();
  FilterBy(slot == slotFilter_ ? none : slot);  // selecting the same slot again removes the filter
}

void EquipmentDialogControllerV2::FilterBy(QxEquipment_SlotType slot) {
  slotFilter_ = slot;
  equippedItemsPanel_->SetEquipmentFilterType(slot);
  inventoryEquipmentScrollView_->SetInventorySlotTypeFilter(slot == crown ? none : slot);
  if (slot != none) equipmentTypeTabGroup_->setSelectedByData(slot == crown ? "crowns" : "equipment");
}

void EquipmentDialogControllerV2::ShowItem(const std::shared_ptr<Character>& hero,
                                           const std::shared_ptr<Equipment>& piece) {
  ShowChooser(false);
  SafeSetActive(jewelInfoView_, false);
  SafeSetActive(equippedItemsPanel_, false);
  SafeSetActive(itemInfoView_, true);
  itemInfoView_->SetItem(hero, piece, floatyText_);
}

/// The list of jewels replaces the inventory.
void EquipmentDialogControllerV2::ShowJewels(bool shown) {
  SafeSetActive(equipJewelsScrollView_, shown);
  SafeSetActive(inventory_, !shown);
}

// --- updates ---

void EquipmentDialogControllerV2::Refresh() {
  characterContainer_->setCharacter(focusedCharacter_);
  if (focusedCharacter_) NullSafeSetText(characterNameText_, focusedCharacter_->LocalizedName());
  equippedItemsPanel_->Refresh();
  inventoryEquipmentScrollView_->Refresh();
  inventoryArtifactScrollView_->Refresh();
  inventoryCrownScrollView_->Refresh();
  inventoryJewelScrollView_->Refresh();
  if (itemInfoView_->Object().ActiveInTree()) itemInfoView_->Refresh();
  if (jewelInfoView_->Object().ActiveInTree()) jewelInfoView_->Refresh();
  if (equipJewelsScrollView_->Object().ActiveInTree()) equipJewelsScrollView_->Refresh();
  RefreshCapText();
  UpdateJewelsTab();
  const bool wearsSomething = focusedCharacter_ && focusedCharacter_->GetEquipmentCount() > 0;
  SafeSetActive(unequipAll_, wearsSomething);
  SafeSetActive(autoUpgrade_, wearsSomething);
  SafeSetActive(autoEquip_, !wearsSomething);
}

void EquipmentDialogControllerV2::RefreshCapText() {
  const auto& player = LocalPlayer();
  const TabButton* tab = equipmentTypeTabGroup_->CurrentlySelectedTabButton();
  const bool showsJewels = tab && tab->tabData == "jewels";
  const auto type = showsJewels ? QxItem_InventoryType::Jewel : QxItem_InventoryType::Equipment;
  const std::int32_t count = player.GetInventoryData().GetCurrentNumItems(type);
  const std::int32_t limit = player.GetInventoryData().GetInventoryLimit(type);
  if (limit == InventoryData::UNLIMITED)
    NullSafeSetTextFromLoc(equipmentCapText_, "label_number", {count});
  else
    NullSafeSetTextFromLoc(equipmentCapText_, showsJewels ? "jewel_max" : "equipment_max", {count, limit});
  if (sellItemsModeButton_)
    sellItemsModeButton_->SetInteractable(player.getUnequippedEquipmentCount() + player.getUnequippedJewelCount() > 0);
}

void EquipmentDialogControllerV2::UpdateJewelsTab() {
  for (const auto& tab : equipmentTypeTabGroup_->tabButtonList)
    if (tab->tabData == "jewels") tab->SetInteractable(LocalPlayer().getUnequippedJewelCount() > 0);
  equipmentTypeTabGroup_->RefreshVisualState();
}

void EquipmentDialogControllerV2::CloseDialogs() {
  SafeSetActive(jewelInfoView_, false);
  itemInfoView_->HideScreen();
}

}  // namespace corvane

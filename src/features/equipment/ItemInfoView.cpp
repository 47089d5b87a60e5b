#include "features/equipment/ItemInfoView.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/units/Character.h"
#include "battle/units/StatSums.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/events.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "foundation/Utils.h"
#include "protocol/EnumNames.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/texts/FloatyTextManager.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

template <class Item>
bool CanPayUpgrade(const Item& item) {
  return LocalPlayer().currency.getCurrency(item.GetUpgradeCurrency()) >= item.GetUpgradePrice();
}

/// Returns what the item adds to its main stat, based on its wearer's stats if there is one.
template <class Item>
float StatMod(const Item& item, const Character* wearer) {
  if (!wearer) return item.primaryStat.data;
  StatSums sums;
  item.AddStats(sums);
  const auto& sum = sums[item.primaryStat.targetStat];
  return sum.add + sum.share * wearer->getBaseValue(item.primaryStat.targetStat);
}

/// Shows the gain of an upgrade, such as "+12 Power", above the button. An improved ability comes first.
template <class Item>
void ShowGain(const Item& item, const Character* wearer, float before, const engine::Ref<FloatyTextManager>& texts,
              const engine::Ref<engine::SceneObject>& over) {
  if (!texts || !over) return;
  std::string text;
  if (const auto reached = ReachedAbilityUpgrade(item.abilityKey, item.level)) text = reached->getName();
  const EquipmentStat& stat = item.primaryStat;
  if (stat.equipmentStatType != QxEquipment_StatType::ability) {
    const float gain = StatMod(item, wearer) - before;
    const bool isPercentage = isStatPercentage(stat.targetStat) || (stat.perc && !wearer);
    const std::string name = Localized("statname_" + std::string(convertToString(stat.targetStat, statTypeMembers)));
    if (!text.empty()) text += '\n';
    if (isPercentage)
      text += Localized("equipment_gain_percent", {static_cast<std::int64_t>(RoundToInt32(gain * 100)), name});
    else if (std::abs(gain) < 1 && stat.targetStat == StatType::Speed)
      text += Localized("equipment_gain_part", {gain, name});
    else
      text += Localized("equipment_gain", {static_cast<std::int64_t>(TruncateToInt32(gain)), name});
  }
  if (!text.empty()) texts->factory(FloatyTextType::Normal, text, 0, *over, 45);
}

}  // namespace

// --- upgrade buttons ---

void UpgradeButtons::Bind(engine::Binding& bind) {
  bind("upgradeButton", upgradeButton_);
  bind("undeadUpgradeButton", undeadUpgradeButton_);
  bind("upgradeButtonText", upgradeButtonText_, Need::Optional);
  bind("undeadUpgradeButtonText", undeadUpgradeButtonText_, Need::Optional);
}

void UpgradeButtons::Wire(std::function<void()> upgrade, std::function<void()> offer) {
  upgradeButton_->onClick.Add(std::move(upgrade));
  undeadUpgradeButton_->onClick.Add(std::move(offer));
}

void UpgradeButtons::Hide() {
  SafeSetActive(upgradeButton_, false);
  SafeSetActive(undeadUpgradeButton_, false);
}

void UpgradeButtons::ShowPrice(bool affordable, const std::string& price) {
  SafeSetActive(upgradeButton_, affordable);
  SafeSetActive(undeadUpgradeButton_, !affordable);
  upgradeButton_->SetInteractable(true);
  for (const auto& text : {upgradeButtonText_, undeadUpgradeButtonText_})
    NullSafeSetTextFromLoc(text, "equipment_inventory_upgrade_cost", {price});
}

void UpgradeButtons::ShowHighestLevel() {
  SafeSetActive(upgradeButton_, true);
  SafeSetActive(undeadUpgradeButton_, false);
  upgradeButton_->SetInteractable(false);
  NullSafeSetTextFromLoc(upgradeButtonText_, "equipment_inventory_max_lvl");
}

// --- piece ---

void ItemInfoViewItemCell::Bind(engine::Binding& bind) {
  bind("equipmentVis", equipmentVis_);
  bind("warningText", warningText_, Need::Optional);
  bind("equipButton", equipButton_);
  bind("unequipButton", unequipButton_);
  bind("floatyTextParent", floatyTextParent_, Need::Optional);
  upgrade_.Bind(bind);
}

void ItemInfoViewItemCell::OnCreated() {
  equipButton_->onClick.Add([this] { EquipPiece(equipmentVis_->GetCharacter(), equipmentVis_->GetEquipment()); });
  unequipButton_->onClick.Add([this] {
    if (const auto& piece = equipmentVis_->GetEquipment()) DoUnEquip({piece}, piece->equippedHeroID);
  });
  upgrade_.Wire([this] { OnUpgrade(); },
                [this] {
                  const auto& piece = equipmentVis_->GetEquipment();
                  if (piece && !CanPayUpgrade(*piece))
                    OfferCurrencyForUpgrade(std::string(piece->GetUpgradeCurrency()));
                });
}

void ItemInfoViewItemCell::setEquipment(std::shared_ptr<Character> hero, std::shared_ptr<Equipment> piece,
                                        engine::Ref<FloatyTextManager> floatyText) {
  floatyText_ = floatyText;
  equipmentVis_->setEquipment(hero, piece);
  const bool isWorn = piece->IsEquipped();
  const bool rankSuffices = hero && hero->Rank >= piece->Rank();
  SafeSetActive(unequipButton_, isWorn);
  SafeSetActive(equipButton_, !isWorn && rankSuffices);
  equipButton_->SetInteractable(hero && hero->CanEquipItem(*piece));
  SafeSetActive(warningText_, !isWorn && hero && !rankSuffices);
  NullSafeSetTextFromLoc(warningText_, "equipment_rank_warning", {ToRoman(piece->Rank())});
  if (piece->IsMaxLevel())
    upgrade_.ShowHighestLevel();
  else
    upgrade_.ShowPrice(CanPayUpgrade(*piece), piece->GetUpgradeCostString());
}

void ItemInfoViewItemCell::OnUpgrade() {
  const auto piece = equipmentVis_->GetEquipment();
  if (!piece) return;
  const auto wearer = LocalPlayer().getHeroByID(piece->equippedHeroID);
  UpgradePiece(piece, Bound(this, [this, piece, wearer, before = StatMod(*piece, wearer.get())] {
                 ShowGain(*piece, wearer.get(), before, floatyText_, floatyTextParent_);
               }));
}

// --- jewels ---

void ItemInfoViewJewelCell::Bind(engine::Binding& bind) {
  JewelVis::Bind(bind);
  bind("equipButton", equipButton_, Need::Optional);
  bind("replaceButton", replaceButton_, Need::Optional);
  bind("unequipButton", unequipButton_, Need::Optional);
  bind("warningText", warningText_, Need::Optional);
  bind("selectedFrame", selectedFrame_, Need::Optional);
  bind("floatyTextParent", floatyTextParent_, Need::Optional);
  upgrade_.Bind(bind);
}

void ItemInfoViewJewelCell::OnCreated() {
  for (const auto& button : {equipButton_, replaceButton_})
    if (button) button->onClick.Add([this] { OnEquip(); });
  if (unequipButton_) unequipButton_->onClick.Add([this] { UnequipJewel(GetJewel()); });
  upgrade_.Wire([this] { OnUpgrade(); },
                [this] {
                  const auto& jewel = GetJewel();
                  if (jewel && !CanPayUpgrade(*jewel))
                    OfferCurrencyForUpgrade(std::string(jewel->GetUpgradeCurrency()));
                });
}

void ItemInfoViewJewelCell::SetInfo(ItemInfoView* owner, std::int32_t slotNum, QxEquipment_JewelType jewelType,
                                    engine::Ref<FloatyTextManager> floatyText) {
  owner_ = owner;
  slotNum_ = slotNum;
  jewelType_ = jewelType;
  floatyText_ = floatyText;
}

std::shared_ptr<const AbilityXML> ItemInfoViewJewelCell::setJewel(std::shared_ptr<Jewel> jewel,
                                                                  QxEquipment_JewelType jewelType) {
  auto ability = JewelVis::setJewel(jewel, jewelType);
  const bool hasOthers = owner_ && !LocalPlayer().getJewelsByType(jewelType, true).empty();
  SafeSetActive(equipButton_, owner_ && !jewel);
  if (equipButton_) equipButton_->SetInteractable(hasOthers);
  SafeSetActive(replaceButton_, jewel && hasOthers);
  SafeSetActive(unequipButton_, owner_ && jewel);
  const bool isTooGood = jewel && owner_ && owner_->GetItem()->Rank() < jewel->Rank();
  SafeSetActive(warningText_, isTooGood);
  if (isTooGood) NullSafeSetTextFromLoc(warningText_, "jewel_cannot_equip_rank_warning", {ToRoman(jewel->Rank())});
  if (!jewel) {
    std::string type(convertToString(jewelType));
    std::ranges::transform(type, type.begin(), [](char letter) { return static_cast<char>(std::tolower(letter)); });
    ShowStatText(Localized("jewel_slot_type_" + type));
    upgrade_.Hide();
  } else if (jewel->IsMaxLevel())
    upgrade_.ShowHighestLevel();
  else
    upgrade_.ShowPrice(CanPayUpgrade(*jewel), jewel->GetUpgradeCostString());
  return ability;
}

void ItemInfoViewJewelCell::SetSelected(bool selected) { SafeSetActive(selectedFrame_, selected); }

void ItemInfoViewJewelCell::OnEquip() {
  if (!owner_ || !owner_->GetItem()) return;
  owner_->SetSelectedJewelSlot(slotNum_);
  EventManager::Fire(ShowInventoryJewelScrollViewEvent(owner_->GetItem(), slotNum_, jewelType_));
}

void ItemInfoViewJewelCell::OnUpgrade() {
  const auto jewel = GetJewel();
  if (!jewel) return;
  const auto piece = LocalPlayer().getEquipmentByID(jewel->equippedEquipmentID);
  auto wearer = piece ? LocalPlayer().getHeroByID(piece->equippedHeroID) : nullptr;
  const auto& heroes = LocalPlayer().getAllHeroes();
  if (!wearer && !heroes.empty()) wearer = heroes.front();
  UpgradeJewel(jewel, Bound(this, [this, jewel, wearer, before = StatMod(*jewel, wearer.get())] {
                 ShowGain(*jewel, wearer.get(), before, floatyText_, floatyTextParent_);
               }));
}

// --- piece with its sockets ---

void ItemInfoView::Bind(engine::Binding& bind) {
  bind("nameText", nameText_, Need::Optional);
  bind("closeScreenButton", closeScreenButton_);
  bind("scrollView", scrollView_, Need::Optional);
  bind("itemCell", itemCell_);
  bind("jewelCells", jewelCells_);
  bind("sellButton", sellButton_);
  bind("sellButtonText", sellButtonText_, Need::Optional);
}

void ItemInfoView::OnCreated() {
  closeScreenButton_->onClick.Add([this] { HideScreen(); });
  sellButton_->onClick.Add([this] {
    if (item_)
      SellSingleItem(*item_, item_->stars, item_->rarity == QxEquipment_Rarity::Legendary,
                     Bound(this, [this] { HideScreen(); }));
  });
  Listen<EquipmentUnequippedEvent>([this](const auto&) { HideScreen(); });
  Listen<ClosedEquipJewelScrollViewEvent>([this](const auto&) { SetSelectedJewelSlot(-1); });
  // The player may have bought the missing currency.
  Listen<AccountCurrencyData::Updated>([this](const auto&) {
    if (Object().ActiveInTree()) Refresh();
  });
}

void ItemInfoView::SetItem(std::shared_ptr<Character> forCharacter, std::shared_ptr<Equipment> item,
                           engine::Ref<FloatyTextManager> floatyText) {
  if (scrollView_ && item != item_) scrollView_->ScrollTo({});
  forCharacter_ = std::move(forCharacter);
  item_ = std::move(item);
  floatyText_ = floatyText;
  SetSelectedJewelSlot(-1);
  Refresh();
}

void ItemInfoView::Refresh() {
  if (!item_) return;
  if (!LocalPlayer().getEquipmentByID(item_->uniqueID)) return HideScreen();
  NullSafeSetText(nameText_, item_->name());
  itemCell_->setEquipment(forCharacter_, item_, floatyText_);
  for (std::size_t i = 0; i < jewelCells_.size(); ++i) {
    SafeSetActive(jewelCells_[i], i < item_->jewelSlots.size());
    if (i >= item_->jewelSlots.size()) continue;
    const auto& socket = item_->jewelSlots[i];
    jewelCells_[i]->SetInfo(this, static_cast<std::int32_t>(i), socket.slotType, floatyText_);
    jewelCells_[i]->setJewel(socket.jewel, socket.slotType);
  }
  SafeSetActive(sellButton_, !item_->IsEquipped());
  NullSafeSetTextFromLoc(sellButtonText_, "label_sell_item_single_button", {item_->GetSellPriceString()});
}

void ItemInfoView::HideScreen() {
  if (scrollView_) scrollView_->ScrollTo({});
  Object().SetActive(false);
  onHidden();
  EventManager::Fire(CloseEquipJewelScollViewEvent());
}

void ItemInfoView::SetSelectedJewelSlot(std::int32_t slotNum) {
  for (std::size_t i = 0; i < jewelCells_.size(); ++i)
    jewelCells_[i]->SetSelected(static_cast<std::int32_t>(i) == slotNum);
}

// --- single jewel ---

void JewelInfoView::Bind(engine::Binding& bind) {
  bind("nameText", nameText_, Need::Optional);
  bind("closeScreenButton", closeScreenButton_);
  bind("jewelCell", jewelCell_);
  bind("sellButton", sellButton_);
  bind("sellButtonText", sellButtonText_, Need::Optional);
}

void JewelInfoView::OnCreated() {
  closeScreenButton_->onClick.Add([this] { HideScreen(); });
  sellButton_->onClick.Add([this] {
    if (jewel_) SellSingleItem(*jewel_, jewel_->stars, false, Bound(this, [this] { HideScreen(); }));
  });
  Listen<AccountCurrencyData::Updated>([this](const auto&) {
    if (Object().ActiveInTree()) Refresh();
  });
}

void JewelInfoView::SetJewel(std::shared_ptr<Jewel> jewel, engine::Ref<FloatyTextManager> floatyText) {
  jewel_ = std::move(jewel);
  floatyText_ = floatyText;
  Refresh();
}

void JewelInfoView::Refresh() {
  if (!jewel_) return;
  if (!LocalPlayer().getJewelByID(jewel_->uniqueID, false)) return HideScreen();
  NullSafeSetText(nameText_, jewel_->name());
  jewelCell_->SetInfo(nullptr, 0, jewel_->jewelType, floatyText_);
  jewelCell_->setJewel(jewel_, jewel_->jewelType);
  SafeSetActive(sellButton_, !jewel_->IsEquipped());
  NullSafeSetTextFromLoc(sellButtonText_, "label_sell_item_single_button", {jewel_->GetSellPriceString()});
}

}  // namespace corvane

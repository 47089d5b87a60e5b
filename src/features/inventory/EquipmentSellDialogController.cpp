#include "features/inventory/EquipmentSellDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/events.h"
#include "features/inventory/InventoryLists.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/EnumNames.h"
#include "protocol/item.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void EquipmentSellDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("inventoryEquipmentScrollView", inventoryEquipmentScrollView_);
  bind("inventoryArtifactScrollView", inventoryArtifactScrollView_);
  bind("inventoryCrownsScrollView", inventoryCrownsScrollView_);
  bind("inventoryJewelScrollView", inventoryJewelScrollView_);
  bind("tabs", tabs_);
  bind("sellItemsText", sellItemsText_);
  bind("sellItemsNowButton", sellItemsNowButton_);
  bind("sellResultFloatyText", sellResultText_, engine::Need::Optional);
  bind("slotDropdown", slotDropdown_, engine::Need::Optional);
  ExpectTabs(tabs_, {{"equipment", &inventoryEquipmentScrollView_->Object()},
                     {"artifacts", &inventoryArtifactScrollView_->Object()},
                     {"crowns", &inventoryCrownsScrollView_->Object()},
                     {"jewels", &inventoryJewelScrollView_->Object()}});
}

void EquipmentSellDialogController::OnCreated() {
  maxSellItemsCount_ = static_cast<std::size_t>(std::max(0, GameData::Current().gameDefs.GetOr("max_sell_count", 50)));
  inventoryCrownsScrollView_->SetInventorySlotTypeFilter(QxEquipment_SlotType::crown);
  const BaseInventoryScrollView::Sale sale{
      .isMarked = [this](const QxGukey& item) { return std::ranges::count(marked_, item) > 0; },
      .onTapped = [this](const QxGukey& item) { OnTapped(item); }};
  for (BaseInventoryScrollView* list : Lists()) list->SetSellMode(sale);
  OfferSlots();
  sellItemsNowButton_->onClick.Add([this] { OnSellItemsNowButtonClicked(); });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) {
    ForgetSold();
    for (BaseInventoryScrollView* list : Lists()) list->Refresh();
    UpdateFooter();
  });
  SafeSetActive(sellResultText_, false);
  UpdateFooter();
}

/// Offers a filter by slot.
void EquipmentSellDialogController::OfferSlots() {
  if (!slotDropdown_) return;
  std::vector<std::string> slots{Localized("equipment_panel_all_slots")};
  using enum QxEquipment_SlotType;
  for (const auto slot : {helm, chest, boots, weapon, ring, gloves})
    slots.push_back(Localized("equipment_slot_displayname_" + std::string(convertToString(slot))));
  slotDropdown_->SetOptions(std::move(slots));
  slotDropdown_->onChosen.Add([this](int slot) {
    tabs_->setSelectedByData("equipment");
    inventoryEquipmentScrollView_->SetInventorySlotTypeFilter(static_cast<QxEquipment_SlotType>(slot));
  });
}

std::array<BaseInventoryScrollView*, 4> EquipmentSellDialogController::Lists() const {
  return {inventoryEquipmentScrollView_.Get(), inventoryArtifactScrollView_.Get(), inventoryCrownsScrollView_.Get(),
          inventoryJewelScrollView_.Get()};
}

void EquipmentSellDialogController::EnableStarLevel(int starLevel) {
  for (BaseInventoryScrollView* list : Lists()) list->EnableStarLevel(starLevel);
}

void EquipmentSellDialogController::DisableStarLevel(int starLevel) {
  for (BaseInventoryScrollView* list : Lists()) list->DisableStarLevel(starLevel);
}

void EquipmentSellDialogController::OnTapped(const QxGukey& item) {
  if (std::erase(marked_, item) == 0 && marked_.size() < maxSellItemsCount_) marked_.push_back(item);
  SafeSetActive(sellResultText_, false);
  UpdateFooter();
}

std::shared_ptr<InventoryItem> EquipmentSellDialogController::Find(const QxGukey& item) {
  if (const auto piece = LocalPlayer().getEquipmentByID(item)) return piece->IsEquipped() ? nullptr : piece;
  const auto jewel = LocalPlayer().getJewelByID(item, false);
  return jewel && !jewel->IsEquipped() ? jewel : nullptr;
}

void EquipmentSellDialogController::UpdateFooter() {
  sellItemsNowButton_->SetInteractable(!marked_.empty());
  if (marked_.empty()) return NullSafeSetTextFromLocOverride(sellItemsText_, "equipment_inventory_sell_some_items");
  AccountCurrencyData price;
  for (const QxGukey& id : marked_)
    if (const auto item = Find(id)) price += item->getSellPrice();
  lastSellPrice_ = price.ToPriceString();
  NullSafeSetTextFromLocOverride(
      sellItemsText_, marked_.size() == 1 ? "equipment_inventory_sell_item_for" : "equipment_inventory_sell_items_for",
      {static_cast<std::int64_t>(marked_.size()), static_cast<std::int64_t>(maxSellItemsCount_), lastSellPrice_});
}

/// Also removes items that were sold before the connection was lost.
void EquipmentSellDialogController::ForgetSold() {
  std::erase_if(marked_, [](const QxGukey& id) { return !Find(id); });
}

void EquipmentSellDialogController::OnSellItemsNowButtonClicked() {
  ForgetSold();
  ConfirmSale(marked_, Bound(this, [this] { Sell(); }));
}

void EquipmentSellDialogController::Sell() {
  ForgetSold();  // items can disappear while the player is asked
  if (marked_.empty()) return UpdateFooter();
  QxItem_SellItemsRequest request;
  request.itemIDs = marked_;
  CommsManager::Instance().Request(std::move(request), {.timeout = 30},
                                   Bound(this, [this](ResponseResult result, QxItem_SellItemsResponse* response) {
                                     if (response && response->success) return ShowSold();
                                     if (result != ResponseResult::CANCELLED)
                                       CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("Error selling items");
                                   }));
}

void EquipmentSellDialogController::ShowSold() {
  marked_.clear();
  EventManager::Fire(RefreshEquipmentScreenEvent());
  SafeSetActive(sellResultText_, true);
  NullSafeSetTextFromLoc(sellResultText_, "equipment_inventory_sell_items_price_gained", {lastSellPrice_});
}

}  // namespace corvane

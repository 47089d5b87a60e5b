/*
 * Shows one reward as a tile and keeps track of whether the player wants to sell it. setItem picks
 * the view that fits the item's type and resets the mark; the two buttons then change the mark
 * through SetSell, which also informs the owner's delegate. The tile itself sells nothing.
 * SellMarkedItems later collects the marked, visible tiles and sends a single request for them.
 */
#include "features/rewards/RewardItemPanel.h"

#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/item.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/heroes/ScrollVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// Only scrollVis is required, so a layout may leave out the other views and the buttons. That is
// why each button is tested before its handler is added.
void RewardItemPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("jewelVis", jewelVis_, Optional);
  bind("characterVis", characterVis_, Optional);
  bind("equipmentVis", equipmentVis_, Optional);
  bind("scrollVis", scrollVis_);
  bind("storeItemVis", storeItemVis_, Optional);
  bind("titleTMP", title_, Optional);
  bind("sellButton", sellButton_, Optional);
  bind("sellButtonText", sellButtonText_, Optional);
  bind("undoSellButton", undoSellButton_, Optional);
  if (sellButton_) sellButton_->onClick.Add([this] { SetSell(true); });
  if (undoSellButton_) undoSellButton_->onClick.Add([this] { SetSell(false); });
}

void RewardItemPanel::setItem(std::shared_ptr<InventoryItem> item, bool showSellButton) {
  // The item must be stored first, because CanBeSold examines item_. Resetting the mark keeps a
  // reused tile from selling its new item by mistake; the delegate isn't told about this reset.
  item_ = std::move(item);
  sellItem_ = false;
  showSellButton_ = showSellButton && CanBeSold();
  ShowButtons();
  if (item_) NullSafeSetTextFromLoc(sellButtonText_, "item_reward_sell_with_price", {item_->GetSellPriceString()});

  std::string name;
  // Switches on one view, sets the title and fills the view. If the layout lacks that view, it
  // logs an error and leaves the title alone, but the tooltip still gets the item's name.
  const auto show = [&](const auto& view, const std::string& title, const char* kind, const auto& fill) {
    if (!view) return Logger::Error("missing " + std::string(kind) + " reward");
    SafeSetActive(view, true);
    NullSafeSetText(title_, title);
    fill(*view);
  };
  // The tile may have shown another kind of item before, so all views go off and at most one comes
  // back on. A null item or one of another type leaves them all hidden, with an empty tooltip.
  SafeSetActive(jewelVis_, false);
  SafeSetActive(characterVis_, false);
  SafeSetActive(equipmentVis_, false);
  SafeSetActive(scrollVis_, false);
  SafeSetActive(storeItemVis_, false);
  if (const auto hero = std::dynamic_pointer_cast<Character>(item_)) {
    show(characterVis_, Localized("item_reward_new_hero"), "characterVis for character",
         [&](auto& view) { view.setCharacter(hero); });
    name = hero->LocalizedName();
  } else if (const auto piece = std::dynamic_pointer_cast<Equipment>(item_)) {
    show(equipmentVis_, Localized("item_reward_new_item"), "equipmentVis for equipment",
         [&](auto& view) { view.setEquipment(piece); });
    name = piece->name();
  } else if (const auto jewel = std::dynamic_pointer_cast<Jewel>(item_)) {
    show(jewelVis_, Localized("item_reward_new_jewel"), "jewelVis for jewel",
         [&](auto& view) { view.setJewel(jewel, jewel->jewelType); });
    name = jewel->name();
  } else if (const auto currency = std::dynamic_pointer_cast<CurrencyItem>(item_)) {
    name = currency->localizedName();  // currencies are never marked as new
    show(scrollVis_, name, "scrollVis for currency", [&](auto& view) { view.setScroll(*currency); });
  }
  SafeRequest(toolTip_, name);
}

void RewardItemPanel::showUnlockItem(const std::string& bundleName, const std::string& iconPath,
                                     const std::string& title) {
  // Must come first: it drops the old item with its mark and buttons, and it also hides
  // storeItemVis_, which is switched on next.
  setItem(nullptr, false);
  SafeSetActive(storeItemVis_, true);
  SafeSetSpriteAsync(storeItemVis_, bundleName, iconPath);
  NullSafeSetText(title_, title);
}

bool RewardItemPanel::CanBeSold() const {
  // Casting a null pointer gives null, so a tile without an item can't be sold.
  return dynamic_cast<const Equipment*>(item_.get()) || dynamic_cast<const Jewel*>(item_.get());
}

void RewardItemPanel::ShowButtons() {
  // At most one of the buttons is visible. With selling offered and the item marked, it is the
  // undo button.
  SafeSetActive(sellButton_, showSellButton_ && !sellItem_);
  SafeSetActive(undoSellButton_, showSellButton_ && sellItem_);
}

// Affects just the buttons. A mark that is already set stays and still counts in IsToBeSold.
void RewardItemPanel::SetSellBtnVisibilty(bool isVisible) {
  if (!CanBeSold()) return;
  showSellButton_ = isVisible;
  ShowButtons();
}

void RewardItemPanel::SetSell(bool sell) {
  if (!CanBeSold()) return;
  sellItem_ = sell;
  ShowButtons();
  // Runs on every call, even if the mark hasn't changed, so the delegate must cope with repeated
  // values.
  if (updateItemSellInfoDelegate) updateItemSellInfoDelegate(item_, sell);
}

// IsToBeSold has to be tested first, since it guarantees that item_ isn't null.
bool RewardItemPanel::GetSell(QxItem_InventoryType itemType) const { return IsToBeSold() && item_->type == itemType; }

bool RewardItemPanel::IsToBeSold() const { return sellItem_ && item_ && Object().ActiveSelf(); }

void SellMarkedItems(const std::vector<engine::Ref<RewardItemPanel>>& panels) {
  QxItem_SellItemsRequest request;
  for (const auto& panel : panels)
    if (panel->IsToBeSold()) request.itemIDs.push_back(panel->Item()->uniqueID);
  // Without a marked tile, no request is sent.
  if (request.itemIDs.empty()) return;
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None, .timeout = 10},
                                   [](ResponseResult result, QxItem_SellItemsResponse* response) {
                                     if (response && response->success) return;
                                     Logger::Error("sell item error: " + (response ? response->failReasonStr : ""),
                                                   Logger::LocalAndRemote);
                                     TellFailure(result, response);
                                   });
}

}  // namespace corvane

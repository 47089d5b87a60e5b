/*
 * Lists the player's jewels of one type, best first, to be put into a slot of an item.
 * InitializeForSlot() stores the slot, type and item, then Refresh() sorts the jewels and passes
 * them to the list. Show() gives a cell its jewel together with the stored item and slot, which
 * the cell needs to compare ranks and to equip.
 */
#include "features/inventory/EquipJewelScrollView.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/events.h"
#include "features/inventory/BestFirst.h"
#include "foundation/Utils.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/JewelVis.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void JewelScrollViewCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("jewelVis", jewelVis_);
  bind("equipButton", equipButton_);
  bind("warningText", warningText_, engine::Need::Optional);
}

void JewelScrollViewCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  // Reads the jewel, item and slot at the time of the tap, so a cell that SetJewel() filled again
  // equips its present jewel.
  equipButton_->onClick.Add([this] { EquipJewel(jewelVis_->GetJewel(), item_, slotNum_); });
}

void JewelScrollViewCell::SetJewel(const std::shared_ptr<Jewel>& jewel, const std::shared_ptr<Equipment>& item,
                                   std::int32_t slotNum) {
  item_ = item;
  slotNum_ = slotNum;
  jewelVis_->setJewel(jewel, jewel->jewelType);
  // A jewel of rank 3 fits items of rank 3 and above; for an item of rank 2 the warning replaces
  // the button.
  const bool fits = item->Rank() >= jewel->Rank();
  SetSelectable(false);
  SafeSetActive(equipButton_, fits);
  SafeSetActive(warningText_, !fits);
  if (!fits) NullSafeSetTextFromLoc(warningText_, "jewel_cannot_equip_rank_warning", {ToRoman(jewel->Rank())});
}

void EquipJewelScrollView::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<JewelScrollViewCell>(this);
  bind("closeButton", closeButton_);
  bind("itemNameText", itemNameText_, engine::Need::Optional);
}

void EquipJewelScrollView::OnCreated() {
  closeButton_->onClick.Add([this] {
    // Hidden first, so that listeners of the event find the view closed.
    Object().SetActive(false);
    EventManager::Fire(ClosedEquipJewelScrollViewEvent());
  });
}

void EquipJewelScrollView::InitializeForSlot(std::int32_t slotNum, QxEquipment_JewelType type,
                                             std::shared_ptr<Equipment> forItem) {
  forSlotNum_ = slotNum;
  forJewelType_ = type;
  forItem_ = std::move(forItem);
  if (forItem_) NullSafeSetText(itemNameText_, forItem_->name());
  Refresh();
}

void EquipJewelScrollView::Refresh() {
  // Without an item there is no rank to compare jewels with, so the list is left as it is.
  if (!forItem_) return;
  auto jewels = LocalPlayer().getJewelsByType(forJewelType_, true);
  std::ranges::sort(jewels, JewelList_SortByBest());
  ShowItems(*scrollView_, std::move(jewels));
}

void EquipJewelScrollView::Show(JewelScrollViewCell& cell, const std::shared_ptr<Jewel>& jewel) {
  cell.SetJewel(jewel, forItem_, forSlotNum_);
}

}  // namespace corvane

#include "features/inventory/InventoryLists.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/equipment/events.h"
#include "features/inventory/BestFirst.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

// --- cells ---

void InventoryCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("softCurrencyPriceText", softCurrencyPriceText_, Need::Optional);
  bind("checkMarkImage", checkMarkImage_, Need::Optional);
}

void InventoryCell::ShowSale(bool isForSale, bool isMarked, const std::string& price) {
  SafeSetActive(softCurrencyPriceText_, isForSale);
  SafeSetActive(checkMarkImage_, isMarked);
  if (isForSale) NullSafeSetText(softCurrencyPriceText_, price);
}

void EquipmentScrollViewCell::Bind(engine::Binding& bind) {
  InventoryCell::Bind(bind);
  bind("equipmentVis", equipmentVis);
}

void InventoryJewelCell::Bind(engine::Binding& bind) {
  InventoryCell::Bind(bind);
  bind("jewelVis", jewelVis);
}

// --- what all lists share ---

void BaseInventoryScrollView::OnLateStep() {
  if (!needsRefresh_) return;
  needsRefresh_ = false;
  RefreshList(!std::exchange(filterChanged_, false));
}

void BaseInventoryScrollView::EnableStarLevel(int starLevel) {
  if (starLevels_.insert(starLevel).second) FilterChanged();
}

void BaseInventoryScrollView::DisableStarLevel(int starLevel) {
  if (starLevels_.erase(starLevel) > 0) FilterChanged();
}

void BaseInventoryScrollView::SetSellMode(Sale sale) {
  sale_ = std::move(sale);
  Refresh();
}

void BaseInventoryScrollView::ShowSale(InventoryCell& cell, const QxGukey& item, const std::string& price) const {
  cell.ShowSale(IsSelling(), IsSelling() && sale_.isMarked(item), price);
}

bool BaseInventoryScrollView::MarkedForSale(const QxGukey& item) {
  if (!IsSelling()) return false;
  sale_.onTapped(item);
  scrollView_->ReconfigureAllCells();
  return true;
}

// --- equipment ---

void InventoryEquipmentScrollView::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<EquipmentScrollViewCell>(this);
}

void InventoryEquipmentScrollView::SetInventorySlotTypeFilter(QxEquipment_SlotType slotType) {
  if (std::exchange(slotType_, slotType) != slotType) FilterChanged();
}

void InventoryEquipmentScrollView::SetEnabledSetType(QxEquipment_SetType set) {
  if (std::exchange(setType_, set) != set) FilterChanged();
}

void InventoryEquipmentScrollView::EnableRarity(QxEquipment_Rarity rarity) {
  if (rarities_.insert(rarity).second) FilterChanged();
}

void InventoryEquipmentScrollView::DisableRarity(QxEquipment_Rarity rarity) {
  if (rarities_.erase(rarity) > 0) FilterChanged();
}

bool InventoryEquipmentScrollView::isValidEquipmentForScrollView(const Equipment& piece) const {
  return !piece.IsArtifact() && (slotType_ == QxEquipment_SlotType::none || piece.slot == slotType_);
}

void InventoryEquipmentScrollView::Sort(std::vector<std::shared_ptr<Equipment>>& pieces) const {
  std::ranges::sort(pieces, EquipmentList_SortByBest());
}

void InventoryEquipmentScrollView::RefreshList(bool keepsPlace) {
  std::vector<std::shared_ptr<Equipment>> pieces;
  const auto isWanted = [this](const Equipment& piece) {
    return (setType_ == QxEquipment_SetType::Unknown || piece.setType == setType_) &&
           (rarities_.empty() || rarities_.contains(piece.rarity)) && HasStars(piece.stars);
  };
  for (const auto& piece : LocalPlayer().getAllEquipment())
    if (!piece->IsEquipped() && isWanted(*piece) && isValidEquipmentForScrollView(*piece)) pieces.push_back(piece);
  Sort(pieces);
  if (keepsPlace)
    RefreshItems(*scrollView_, std::move(pieces));
  else
    ShowItems(*scrollView_, std::move(pieces));
}

void InventoryEquipmentScrollView::Show(EquipmentScrollViewCell& cell, const std::shared_ptr<Equipment>& piece) {
  cell.equipmentVis->setEquipment(piece);
  ShowSale(cell, piece->uniqueID, IsSelling() ? piece->GetSellPriceString() : "");
}

void InventoryEquipmentScrollView::Selected(const std::shared_ptr<Equipment>& piece) {
  if (!MarkedForSale(piece->uniqueID)) EventManager::Fire(ShowItemInfoViewEvent(false, nullptr, piece));
}

// --- artifacts ---

void InventoryArtifactScrollView::SetArchetype(std::string archetype) {
  if (std::exchange(archetype_, archetype) != archetype) FilterChanged();
}

bool InventoryArtifactScrollView::isValidEquipmentForScrollView(const Equipment& piece) const {
  return piece.IsArtifact();
}

void InventoryArtifactScrollView::Sort(std::vector<std::shared_ptr<Equipment>>& pieces) const {
  std::ranges::sort(pieces, ArtifactList_SortByBest{archetype_});
}

// --- jewels ---

void InventoryJewelScrollView::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<InventoryJewelCell>(this);
}

void InventoryJewelScrollView::EnableJewelShape(QxEquipment_JewelShape shape) {
  if (shapes_.insert(shape).second) FilterChanged();
}

void InventoryJewelScrollView::DisableJewelShape(QxEquipment_JewelShape shape) {
  if (shapes_.erase(shape) > 0) FilterChanged();
}

void InventoryJewelScrollView::SetEnabledJewelShape(QxEquipment_JewelShape shape) {
  shapes_ = {shape};
  FilterChanged();
}

void InventoryJewelScrollView::RefreshList(bool keepsPlace) {
  auto jewels = LocalPlayer().getUnequippedJewels();
  std::erase_if(jewels, [this](const auto& jewel) {
    return !HasStars(jewel->stars) || (!shapes_.empty() && !shapes_.contains(jewel->GetShape()));
  });
  std::ranges::sort(jewels, JewelList_SortByBest());
  if (keepsPlace)
    RefreshItems(*scrollView_, std::move(jewels));
  else
    ShowItems(*scrollView_, std::move(jewels));
}

void InventoryJewelScrollView::Show(InventoryJewelCell& cell, const std::shared_ptr<Jewel>& jewel) {
  cell.jewelVis->setJewel(jewel, jewel->jewelType);
  cell.SetSelectable(IsSelling() || !jewel->abilityKey.empty());  // the others have no view of their own
  ShowSale(cell, jewel->uniqueID, IsSelling() ? jewel->GetSellPriceString() : "");
}

void InventoryJewelScrollView::Selected(const std::shared_ptr<Jewel>& jewel) {
  if (!MarkedForSale(jewel->uniqueID)) EventManager::Fire(ShowJewelInfoViewEvent(jewel));
}

}  // namespace corvane

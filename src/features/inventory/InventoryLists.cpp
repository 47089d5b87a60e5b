#include "features/inventory/InventoryLists.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "features/equipment/events.h"
#include "features/inventory/BestFirst.h"
#include "features/inventory/events.h"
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

// --- base class of the lists ---

void BaseInventoryScrollView::Bind(engine::Binding& bind) { bind("navigationPanel", navigationPanel_, Need::Optional); }

void BaseInventoryScrollView::OnCreated() {
  Listen<SetNavPanelClickedEvent>([this](const auto&) { navigation_.GlideToTop(); });
}

void BaseInventoryScrollView::OnStep() {
  if (!navigationPanel_ || !scrollView_->ScrollRect()) return;
  KeepRoomForNavigation();
  if (auto& list = *scrollView_->ScrollRect(); navigation_.HasToFollow(list))
    navigation_.Follow(*navigationPanel_, list, HeightOfAll());
}

/// The panel's height depends on its text.
void BaseInventoryScrollView::KeepRoomForNavigation() {
  const float room = navigationPanel_->Object().Size().y;
  const float more = room - std::exchange(roomForNavigation_, room);
  auto* layout = scrollView_->ScrollRect()->Content()->Get<engine::LayoutGroup>();
  if (more == 0 || !layout) return;
  engine::Padding padding = layout->GetPadding();
  padding.top += more;
  layout->SetPadding(padding);
}

/// The list only has cells for visible items, so calculate the height.
float BaseInventoryScrollView::HeightOfAll() {
  const auto cells = scrollView_->GetCells();
  if (cells.empty()) return 0;
  const engine::Vec2 cell = cells.front()->Object().Size();
  const int columns = std::max(static_cast<int>(scrollView_->Object().Size().x / std::max(cell.x, 1.0f)), 1);
  const int items = dynamic_cast<IScrollViewContentControllerDataSource&>(*this).NumberOfCellsInTable();
  return static_cast<float>((items + columns - 1) / columns) * cell.y;
}

void BaseInventoryScrollView::OnLateStep() {
  if (!needsRefresh_) return;
  needsRefresh_ = false;
  const bool keepsPlace = !std::exchange(filterChanged_, false);
  RefreshList(keepsPlace);
  if (keepsPlace || !navigationPanel_) return;
  navigation_.Reset();
  navigationPanel_->Unhide();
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
  BaseInventoryScrollView::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<EquipmentScrollViewCell>(this);
  bind("characterArtifactSortIcon", characterArtifactSortIcon_, Need::Optional);
  bind("emptyIndicator", noItemsMessage_, Need::Optional);
}

void InventoryEquipmentScrollView::SetFocusedHero(const Character& hero) {
  SafeSetSpriteAsync(characterArtifactSortIcon_, "atlas-avatars", hero.Bundle(),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  if (std::exchange(archetype_, hero.Archetype) != hero.Archetype) FilterChanged();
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

bool InventoryEquipmentScrollView::IsOfSet(const Equipment& piece) const {
  if (setType_ == QxEquipment_SetType::none) return piece.GetRequiredArchetype() == archetype_;
  return setType_ == QxEquipment_SetType::Unknown || piece.setType == setType_;
}

void InventoryEquipmentScrollView::RefreshList(bool keepsPlace) {
  NullSafeSetTextFromLocOverride(noItemsMessage_, setType_ == QxEquipment_SetType::Unknown ? TextOfEmptyList()
                                                  : setType_ == QxEquipment_SetType::none
                                                      ? "artifact_no_character_items"
                                                      : "artifact_no_set_items");
  std::vector<std::shared_ptr<Equipment>> pieces;
  const auto isWanted = [this](const Equipment& piece) {
    return IsOfSet(piece) && (rarities_.empty() || rarities_.contains(piece.rarity)) && HasStars(piece.stars);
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

bool InventoryArtifactScrollView::isValidEquipmentForScrollView(const Equipment& piece) const {
  return piece.IsArtifact();
}

void InventoryArtifactScrollView::Sort(std::vector<std::shared_ptr<Equipment>>& pieces) const {
  std::ranges::sort(pieces, ArtifactList_SortByBest{Archetype()});
}

// --- jewels ---

void InventoryJewelScrollView::Bind(engine::Binding& bind) {
  BaseInventoryScrollView::Bind(bind);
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
  auto jewels = shapes_.empty() ? LocalPlayer().getUnequippedJewels() : LocalPlayer().getJewelsByShapes(shapes_, true);
  std::erase_if(jewels, [this](const auto& jewel) { return !HasStars(jewel->stars); });
  std::ranges::sort(jewels, JewelList_SortByBest());
  if (keepsPlace)
    RefreshItems(*scrollView_, std::move(jewels));
  else
    ShowItems(*scrollView_, std::move(jewels));
}

void InventoryJewelScrollView::Show(InventoryJewelCell& cell, const std::shared_ptr<Jewel>& jewel) {
  cell.jewelVis->setJewel(jewel, jewel->jewelType);
  ShowSale(cell, jewel->uniqueID, IsSelling() ? jewel->GetSellPriceString() : "");
}

void InventoryJewelScrollView::Selected(const std::shared_ptr<Jewel>& jewel) {
  if (!MarkedForSale(jewel->uniqueID)) EventManager::Fire(ShowJewelInfoViewEvent(jewel));
}

}  // namespace corvane

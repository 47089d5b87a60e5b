#include "features/inventory/EquipmentInventoryPanel.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/events.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "protocol/EnumNames.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Need;
constexpr const char* optionsPreference = "equipment_panel_options";
constexpr auto sets = static_cast<std::int32_t>(QxEquipment_SetType::none);  // `none` is the last value

}  // namespace

void EquipmentInventoryPanel::Bind(engine::Binding& bind) {
  bind.List("content", content_).Cells<EquipmentScrollViewCell>(this);
  bind("sortStyleDropdown", sortStyleDropdown_);
  bind("filterSetDropdown", filterSetDropdown_);
  bind("sortDirectionButton", sortDirectionButton_);
  bind("sortDirectionImage", sortDirectionImage_, Need::Optional);
  bind("sellButton", sellButton_);
  bind("cancelSellButton", cancelSellButton_);
  bind("sellFooter", sellFooter_, Need::Optional);
  bind("sellFooterButton", sellFooterButton_);
  bind("sellFooterPriceText", sellFooterPriceText_, Need::Optional);
}

void EquipmentInventoryPanel::OnCreated() {
  ReadOptions();
  std::vector<std::string> orders, filters{Localized("equipment_panel_all_sets")};
  for (const char* order : {"stars", "level", "set", "stat"})
    orders.push_back(Localized("equipment_panel_sort_" + std::string(order)));
  for (std::int32_t set = 1; set <= sets; ++set)
    filters.push_back(
        Localized("equipment_set_displayname_" + std::string(convertToString(static_cast<QxEquipment_SetType>(set)))));
  sortStyleDropdown_->SetOptions(std::move(orders), sorter_.style);
  filterSetDropdown_->SetOptions(std::move(filters), filter_);
  const auto changed = [this] {
    SaveOptions();
    refresh();
  };
  sortStyleDropdown_->onChosen.Add([this, changed](int style) {
    sorter_.style = static_cast<EquipmentSorter::Style>(style);
    changed();
  });
  filterSetDropdown_->onChosen.Add([this, changed](int set) {
    filter_ = set;
    changed();
  });
  sortDirectionButton_->onClick.Add([this, changed] {
    sorter_.dir = -sorter_.dir;
    changed();
  });
  sellButton_->onClick.Add([this] { flipSellMode(true); });
  cancelSellButton_->onClick.Add([this] { flipSellMode(false); });
  sellFooterButton_->onClick.Add([this] { confirmSell(); });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) { refresh(); });
  flipSellMode(false);
}

void EquipmentInventoryPanel::setSlot(QxEquipment_SlotType slot) {
  currentSlot_ = slot;
  refresh();
}

void EquipmentInventoryPanel::ReadOptions() {
  const std::string text = engine::Preferences::GetString(optionsPreference);
  if (text.empty()) return SaveOptions();
  Logger::Guard([&] {
    const JsonObject options = JsonObject::Parse(text);
    sorter_.style = static_cast<EquipmentSorter::Style>(std::clamp(options.GetOr("sort", 0), 0, 3));
    sorter_.dir = options.GetOr("dir", 1) < 0 ? -1 : 1;
    filter_ = std::clamp(options.GetOr("filter", 0), 0, sets);
  });
}

void EquipmentInventoryPanel::SaveOptions() const {
  JsonObject options;
  options.Put("sort", static_cast<std::int32_t>(sorter_.style));
  options.Put("dir", sorter_.dir);
  options.Put("filter", filter_);
  engine::Preferences::SetString(optionsPreference, options.ToJson());
}

void EquipmentInventoryPanel::refresh() {
  auto pieces = LocalPlayer().getEquipmentBySlots({currentSlot_});
  std::erase_if(pieces, [this](const auto& piece) {
    return piece->IsEquipped() || (filter_ > 0 && static_cast<std::int32_t>(piece->setType) != filter_);
  });
  std::ranges::stable_sort(pieces, sorter_);
  const auto way = static_cast<float>(sorter_.dir);
  if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
  // Only pieces that the player sees can be sold.
  std::erase_if(sellEquipmentList_,
                [&](const QxGukey& id) { return !std::ranges::count(pieces, id, &Equipment::uniqueID); });
  ShowItems(*content_, std::move(pieces));
  ShowSellAmounts();
}

void EquipmentInventoryPanel::Show(EquipmentScrollViewCell& cell, const std::shared_ptr<Equipment>& piece) {
  cell.equipmentVis->setEquipment(piece);
  cell.ShowSale(sellMode_, std::ranges::count(sellEquipmentList_, piece->uniqueID) > 0, piece->GetSellPriceString());
}

void EquipmentInventoryPanel::Selected(const std::shared_ptr<Equipment>& piece) {
  if (!sellMode_) return onChosen(piece);
  if (std::erase(sellEquipmentList_, piece->uniqueID) == 0) sellEquipmentList_.push_back(piece->uniqueID);
  content_->ReconfigureAllCells();
  ShowSellAmounts();
}

// --- selling ---

void EquipmentInventoryPanel::flipSellMode(bool on) {
  sellMode_ = on;
  sellEquipmentList_.clear();
  SafeSetActive(sellButton_, !on);
  SafeSetActive(cancelSellButton_, on);
  SafeSetActive(sellFooter_, on);
  SafeSetActive(sellFooterButton_, on);
  ShowSellAmounts();
  content_->ReconfigureAllCells();
}

void EquipmentInventoryPanel::ShowSellAmounts() {
  AccountCurrencyData price;
  for (const QxGukey& id : sellEquipmentList_)
    if (const auto piece = LocalPlayer().getEquipmentByID(id)) price += piece->getSellPrice();
  sellFooterButton_->SetInteractable(!sellEquipmentList_.empty());
  NullSafeSetTextFromLocOverride(sellFooterPriceText_,
                                 sellEquipmentList_.empty() ? "equipment_sell" : "equipment_panel_sell",
                                 {static_cast<std::int64_t>(sellEquipmentList_.size()), price.ToPriceString()});
}

void EquipmentInventoryPanel::confirmSell() {
  ConfirmSale(sellEquipmentList_, Bound(this, [this] {
                SellItems(sellEquipmentList_, {});
                flipSellMode(false);  // even if the sale fails
              }));
}

void EquipmentInventoryDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("panel", panel);
}

void EquipmentInventoryDialog::OnCreated() {
  ScreenDialogController::OnCreated();
  panel->onChosen.Add([this](const std::shared_ptr<Equipment>& piece) {
    const ShowItemInfoViewEvent show(false, nullptr, piece);
    DialogDidCancel();
    EventManager::Fire(show);
  });
}

}  // namespace corvane

/*
 * Fills the debug menu from the DebugManager list of the selected tab. Selecting a tab changes
 * selectedTab_ and rebuilds the cells, which ask for their options by index. A tap runs the option
 * with the trimmed text of the input field and then draws the cell again.
 */
#include "debug/DebugScreenController.h"

#include "debug/DebugManager.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "foundation/Culture.h"
#include "foundation/NumberText.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {

void DebugOptionCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("DebugOptionText", debugOptionText_);
}

void DebugOptionCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  // Must be read before the first Show, which may overwrite the colour. Options without a colour
  // of their own get this one back.
  plain_ = debugOptionText_->GetColor();
}

void DebugOptionCell::Show(const DebugOption& option) {
  if (!debugOptionText_) return;  // the option has closed the menu
  debugOptionText_->SetText(Culture::Current().Format(option.Title, {option.GetTitleArgument()}));
  debugOptionText_->SetColor(option.Color.value_or(plain_));
}

void DebugScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("InputField", inputField_);
  bind("tabButtonGroup", tabButtonGroup_);
  ExpectTabs(tabButtonGroup_, {"account", "items", "other", "corvaneRaids"});
  bind.List("scrollView", scrollView_).Cells<DebugOptionCell>(this);
  bind.Action("OnClearTextSelected", [this] { inputField_->SetText({}); });
}

void DebugScreenController::OnCreated() {
  tabButtonGroup_->onSelected.Add([this](const TabButton& tab) {
    // Set before the cells are recreated, because Options() reads it for their number and content.
    selectedTab_ = tab.tabData;
    scrollView_->RecreateAllCells();
    scrollView_->ScrollToIndex(0);
  });
}

const std::vector<DebugOption>& DebugScreenController::Options() const {
  return DebugManager::DebugOptions(selectedTab_);
}

int DebugScreenController::NumberOfCellsInTable() { return static_cast<int>(Options().size()); }

void DebugScreenController::ConfigureCellForIndex(DebugOptionCell& cell, int index) {
  cell.Show(Options().at(static_cast<std::size_t>(index)));
}

void DebugScreenController::CellSelected(DebugOptionCell& cell, int index) {
  // Refers to a static list, so it stays valid even if the action closes this screen.
  const DebugOption& option = Options().at(static_cast<std::size_t>(index));
  option.RunDebugOption(std::string(Trim(inputField_->GetText())));
  // The action may have changed the title's value, such as "On" to "Off".
  cell.Show(option);
}

}  // namespace corvane

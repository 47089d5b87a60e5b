/*
 * Declares the debug menu screen and its cell. The controller keeps the selected tab and supplies
 * the list with options, while the cell only draws the option it is given.
 */
#pragma once

#include <string>
#include <vector>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class InputField;
class Text;
}  // namespace engine

namespace corvane {

class TabButtonGroup;
struct DebugOption;

class DebugOptionCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(const DebugOption& option);

 private:
  engine::Ref<engine::Text> debugOptionText_;
  // The text's colour when the cell was created, used for options that set none.
  engine::Color plain_;
};

/// "Debug": options for testers. A tap runs an option with the typed text.
class DebugScreenController : public ScreenController, public CellsOf<DebugOptionCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(DebugOptionCell& cell, int index) override;
  void CellSelected(DebugOptionCell& cell, int index) override;

 private:
  const std::vector<DebugOption>& Options() const;

  engine::Ref<engine::InputField> inputField_;
  engine::Ref<TabButtonGroup> tabButtonGroup_;
  engine::Ref<ScrollViewContentController> scrollView_;
  // Has to name a category of DebugManager, as it chooses the list shown until a tab is selected.
  std::string selectedTab_ = "account";
};

}  // namespace corvane

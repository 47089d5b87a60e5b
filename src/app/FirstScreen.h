#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "ui/ScreenController.h"
#include "ui/ScrollViewContentController.h"
#include "ui/TabButtonGroup.h"

namespace corvane {

struct HeroRow : ScrollViewContentCell {
  void Bind(engine::Binding& bind) override;
  engine::Ref<engine::Text> caption, detail, value;
};

/// Stands in until the login has its screens: connects to the realm and shows the screen elements at work.
class FirstScreen : public ScreenController, public CellsOf<HeroRow> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

  int NumberOfCellsInTable() override { return 300; }
  void ConfigureCellForIndex(HeroRow& row, int index) override;

  void ShowPage(std::string_view page) { tabs_->setSelectedByData(page); }
  void OpenDialog();

 private:
  engine::Routine ConnectAndLogIn();
  void Say(std::string_view status, bool good);

  engine::Ref<engine::Text> status_;
  engine::Ref<engine::Text> account_;
  engine::Ref<TabButtonGroup> tabs_;
  engine::Ref<ScrollViewContentController> heroes_;
};

}  // namespace corvane

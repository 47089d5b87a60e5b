/*
 * Provides the fixture and the sample list that the list tests share. Open fills the placeholders
 * of a JSON template, builds a Roster from it and activates it. The Roster then acts as data
 * source for its list controller, which asks it for the item count, has it fill each NameCell and
 * reports taps back to it. The counters and the selected list record those calls, so tests can
 * change items, drive the stage and check what happened.
 */
#pragma once

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "ui/Words.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class NameCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override { bind("name", name); }
  void UpdateTimeSensitiveContent() override { ++updates; }
  engine::Ref<engine::Text> name;
  int updates = 0;
};

class Roster : public engine::Component, public CellsOf<NameCell> {
 public:
  void Bind(engine::Binding& bind) override { bind.List("list", list).Cells<NameCell>(this); }
  int NumberOfCellsInTable() override { return items; }
  void ConfigureCellForIndex(NameCell& cell, int index) override {
    // The default of -1 matches no index. The throw comes before the counter, so a broken item
    // does not count as a fill.
    if (index == broken) throw Error("broken item");
    cell.name->SetText("item " + std::to_string(index));
    ++fills;
  }
  void CellSelected(NameCell&, int index) override { selected.push_back(index); }

  engine::Ref<ScrollViewContentController> list;
  int items = 10, broken = -1, fills = 0;
  std::vector<int> selected;
};

/// Cells of 100 units in a window of 300 x 400.
class ListTest : public engine::Stage {
 protected:
  ListTest() {
    SpeakWords({{"paging_text", "{0} of {1}"}});
    engine::Templates::Component<Roster>("Roster");
    // Spare cells can outlive a list in a static cache, so it is emptied here to keep a test from
    // receiving cells of the one before.
    ScrollViewContentController::ClearCache();
  }

  Roster& Open(int items, const std::string& settings = "",
               const std::string& layout = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})",
               const std::string& view = "{}") {
    const auto with = [](std::string text, std::string_view place, std::string_view value) {
      // Only the first match is replaced, and the placeholder must be there, because replace
      // throws when find returns npos.
      return text.replace(text.find(place), place.size(), value);
    };
    // Parsed templates are kept by their three texts, so opening the same kind of list twice
    // builds both from one Template object.
    auto& source = templates[settings + layout + view];
    if (!source)
      source = engine::Template::Parse("Roster",
                                       with(with(with(data, "VIEW", view), "SETTINGS", settings), "LAYOUT", layout));
    Roster& roster = *engine::Templates::Build(*source, &root).Get<Roster>();
    // Set before activation so that the list starts with this count and not with the default of
    // 10.
    roster.items = items;
    roster.Object().SetActive(true);
    driver.Step();
    return roster;
  }
  static bool Shows(Roster& roster, const char* part) { return roster.Object().Find(part)->ActiveSelf(); }
  static std::vector<std::string> Names(const Roster& roster) {
    std::vector<std::string> names;
    for (const NameCell* cell : roster.list->GetCells<NameCell>())
      if (cell->Object().ActiveSelf()) names.push_back(cell->name->GetText());
    return names;
  }
  static engine::SceneObject& CellAt(const Roster& roster, std::size_t i) {
    // The position counts cells, not items; the two differ once a pool of cells has scrolled.
    return roster.list->GetCells().at(i)->Object();
  }
  static float Scrolled(const Roster& roster) { return roster.list->ScrollRect()->Scrolled().y; }

  static constexpr const char* data = R"({
    "place": {"anchors": "stretch"},
    "components": {"Roster": {}},
    "children": [
      {"name": "list", "place": {"anchors": "bottomLeft", "size": [300, 400]},
       "components": {
         "Image": {}, "ScrollView": VIEW,
         "ScrollViewContentController": {
           "cellTemplate": {"components": {"Image": {}}, "children": [
             {"name": "name", "place": {"anchors": "stretch"}, "components": {"Text": {}}}]} SETTINGS}},
       "children": [
         {"name": "content", "place": {"anchors": "stretchTop"}, "components": LAYOUT},
         {"name": "emptyIndicator"},
         {"name": "LoadingDisplayParent"}]},
      {"name": "back", "place": {"position": [0, 200]}, "components": {"Button": {}}},
      {"name": "forward", "place": {"position": [200, 200]}, "components": {"Button": {}}},
      {"name": "page", "components": {"Text": {}}}]})";
  std::map<std::string, std::shared_ptr<const engine::Template>> templates;
};

}  // namespace corvane

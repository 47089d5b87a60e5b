#include "ui/lists/ScrollViewContentController.h"

#include "engine/Templates.h"
#include "engine/scene/Scene.h"
#include "engine/templates/Template.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"
#include "ui/Words.h"

namespace corvane {
namespace {

using engine::Touch;
using engine::Vec2;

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
    ScrollViewContentController::ClearCache();
  }

  Roster& Open(int items, const std::string& settings = "",
               const std::string& layout = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})",
               const std::string& view = "{}") {
    const auto with = [](std::string text, std::string_view place, std::string_view value) {
      return text.replace(text.find(place), place.size(), value);
    };
    auto& source = templates[settings + layout + view];
    if (!source)
      source = engine::Template::Parse("Roster",
                                       with(with(with(data, "VIEW", view), "SETTINGS", settings), "LAYOUT", layout));
    Roster& roster = *engine::Templates::Build(*source, &root).Get<Roster>();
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

TEST_F(ListTest, ShowsTheItemsAndTellsWhichIsTapped) {
  Roster& roster = Open(10);
  EXPECT_EQ(Names(roster).size(), 10u);
  EXPECT_EQ(CellAt(roster, 3).Name(), "NameCell-3");
  EXPECT_TRUE(Touch::ClickOn(CellAt(roster, 2)));
  EXPECT_TRUE(Touch::DragFrom(CellAt(roster, 1), {0, 200}, 10));  // scrolls, and selects nothing
  driver.RunFor(2);
  EXPECT_GT(Scrolled(roster), 200);
  EXPECT_FALSE(Touch::ClickOn(CellAt(roster, 0)));  // out of sight
  EXPECT_TRUE(Touch::ClickOn(CellAt(roster, 6)));
  roster.list->SelectCell(9);
  roster.list->SelectCell(10);
  EXPECT_EQ(roster.selected, (std::vector{2, 6, 9}));
  EXPECT_GT(roster.list->GetCells<NameCell>()[0]->updates, 10);
}

TEST_F(ListTest, FollowsChangesOfItsItems) {
  Roster& roster = Open(10);
  const engine::Ref<engine::SceneObject> first = &CellAt(roster, 0);
  roster.list->ScrollRect()->ScrollTo({0, 250});
  driver.Step();
  int done = 0;
  roster.fills = 0;
  roster.list->RecreateAllCells(false, false, [&] { ++done; });  // as many: the same cells
  EXPECT_EQ(first, &CellAt(roster, 0));
  EXPECT_EQ(roster.fills, 10);
  roster.items = 12;
  roster.list->RecreateAllCells(false, false, [&] { ++done; });
  driver.RunFor(0.2);
  EXPECT_EQ(Names(roster).size(), 12u);
  EXPECT_EQ(done, 2);
  EXPECT_EQ(Scrolled(roster), 250);

  roster.items = 13;
  roster.list->AppendCells(1);
  EXPECT_EQ(Names(roster).back(), "item 12");
  roster.list->AppendCells(1);  // there is none
  EXPECT_EQ(Names(roster).size(), 13u);
  roster.items = 11;
  EXPECT_THROW(roster.list->RemoveCells(14), ArgumentError);
  roster.list->RemoveCells(1);
  EXPECT_EQ(Names(roster).size(), 11u);  // the twelfth is hidden: its item has gone too
  EXPECT_EQ(roster.list->GetCells().size(), 12u);

  roster.items = 0;
  roster.list->RecreateAllCells();
  EXPECT_FALSE(Shows(roster, "emptyIndicator"));
  driver.RunFor(0.1);
  EXPECT_TRUE(Shows(roster, "emptyIndicator"));
  roster.list->SetIsLoading(true);
  driver.Step();
  EXPECT_FALSE(Shows(roster, "emptyIndicator"));
  EXPECT_TRUE(Shows(roster, "LoadingDisplayParent"));
}

TEST_F(ListTest, ManyCellsAreMadeAFewAStep) {
  Roster& roster = Open(400, R"(, "UseTimeBasedCellCreationLimit": false, "RetainCellsInCache": false)");
  ScrollViewContentController& list = *roster.list;
  EXPECT_EQ(list.GetCells().size(), 5u);
  EXPECT_TRUE(list.IsLoading());
  EXPECT_TRUE(Shows(roster, "LoadingDisplayParent"));
  list.SelectCell(20);
  list.ScrollToIndex(20);
  driver.Step();
  EXPECT_EQ(list.GetCells().size(), 10u);

  roster.Object().SetActive(false);  // in the middle of it
  EXPECT_FALSE(list.IsLoading());
  driver.RunFor(1);
  roster.Object().SetActive(true);
  driver.RunFor(0.5);
  EXPECT_TRUE(roster.selected.empty());
  list.SelectCell(20);
  list.ScrollToIndex(20);
  driver.RunFor(3);
  EXPECT_EQ(list.GetCells().size(), 310u);  // and no more
  EXPECT_FALSE(Shows(roster, "LoadingDisplayParent"));
  EXPECT_EQ(roster.selected, std::vector{20});
  EXPECT_EQ(Scrolled(roster), 2000);

  roster.items = 300;
  list.RecreateAllCells(true);
  EXPECT_EQ(list.GetCells().size(), 300u);
}

TEST_F(ListTest, PagesAreTurned) {
  Roster& roster = Open(
      45,
      R"(, "CellsPerPage": 20, "parts": {"pageForwardsBtn": "forward", "pageBackwardsBtn": "back", "pageText": "page"})");
  const auto expect = [&](int first, std::size_t count, const char* label, bool back, bool forward) {
    driver.RunFor(0.2);
    EXPECT_EQ(Names(roster).at(0), "item " + std::to_string(first));
    EXPECT_EQ(Names(roster).size(), count);
    EXPECT_EQ(roster.Object().Find("page")->Get<engine::Text>()->GetText(), label);
    EXPECT_EQ(Shows(roster, "back"), back);
    EXPECT_EQ(Shows(roster, "forward"), forward);
    EXPECT_EQ(Scrolled(roster), 0);
  };
  expect(0, 20, "1 of 3", false, true);
  roster.list->ScrollToIndex(15);
  driver.Step();
  EXPECT_TRUE(Touch::ClickOn(*roster.Object().Find("forward")));
  expect(20, 20, "2 of 3", true, true);
  roster.list->SelectCell(3);
  EXPECT_EQ(roster.selected, std::vector{23});
  roster.list->PageForward();
  roster.list->PageForward();
  expect(40, 5, "3 of 3", true, false);
  roster.items = 38;  // the last page has gone
  roster.list->RecreateAllCells();
  expect(20, 18, "2 of 2", true, false);
  roster.list->PageToIndex(7);
  expect(0, 20, "1 of 2", false, true);
  roster.list->PageBackwards();
  expect(0, 20, "1 of 2", false, true);
}

class RosterOfPages : public Roster, public IScrollViewContentControllerDataSource_Pageable {
 public:
  void PageUpdated(int pageIndex) override {
    page = pageIndex;
    list->RecreateAllCells();
  }
  void ConfigureCellForIndex(NameCell& cell, int index) override {
    Roster::ConfigureCellForIndex(cell, 20 * page + index);
  }
  int page = -1;
};

TEST_F(ListTest, ASourceMayCountWithinThePage) {
  engine::Templates::Component<RosterOfPages>("Roster");
  Roster& roster = Open(45, R"(, "CellsPerPage": 20, "parts": {"pageForwardsBtn": "forward"})");
  EXPECT_EQ(Names(roster).front(), "item 0");
  roster.list->PageToIndex(44);
  driver.RunFor(0.1);
  EXPECT_EQ(Names(roster), (std::vector<std::string>{"item 40", "item 41", "item 42", "item 43", "item 44"}));
}

TEST_F(ListTest, APageOfCellsServesForAllItems) {
  constexpr const char* grid = R"({"GridLayout": {"cellSize": [70, 100], "columns": 4}, "SizeFitter": {}})";
  constexpr const char* column = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})";
  for (const int columns : {1, 4}) {
    Roster& roster = Open(506, R"(, "CellsPerPage": 40)", columns == 1 ? column : grid);
    engine::ScrollView& view = *roster.list->ScrollRect();
    // What the player sees must be right at every moment, however the cells moved.
    const auto expectRightCells = [&] {
      ASSERT_LE(roster.list->GetCells().size(), 40u);
      const int first = static_cast<int>(view.Scrolled().y / 100) * columns;
      ASSERT_EQ(roster.list->FirstShownIndex(), first);
      int shown = 0;
      for (const NameCell* cell : roster.list->GetCells<NameCell>()) {
        const int item = std::stoi(cell->name->GetText().substr(5));
        if (!cell->Object().ActiveSelf() || item < first || item >= first + 4 * columns) continue;
        ASSERT_NEAR(cell->Object().CanvasRect().Top(),
                    400 + view.Scrolled().y - static_cast<float>(item / columns) * 100, 0.5);
        ++shown;
      }
      ASSERT_EQ(shown, std::min(4 * columns, 506 - first));
    };
    const auto scroll = [&](float way) {
      for (int i = 0; i < 150; ++i) {
        view.ScrollTo(view.Scrolled() + Vec2{0, way});
        driver.Step();
        expectRightCells();
      }
    };
    scroll(370);
    EXPECT_EQ(Names(roster).back(), "item 505");
    scroll(-370);
    EXPECT_EQ(Names(roster).front(), "item 0");

    roster.list->ScrollToIndex(300);
    driver.Step();
    expectRightCells();
    EXPECT_TRUE(Touch::ClickOn(*roster.Object().Find("NameCell-301")));
    EXPECT_EQ(roster.selected.back(), 301);
    const float scrolled = Scrolled(roster);
    roster.items = 505;  // one was sold: nothing leaps, no cell is made
    const auto cells = roster.list->GetCells();
    roster.list->RecreateAllCells();
    driver.RunFor(0.2);
    EXPECT_EQ(Scrolled(roster), scrolled);
    EXPECT_EQ(roster.list->GetCells(), cells);
    roster.items = 8;
    roster.list->RecreateAllCells();
    driver.RunFor(1);
    EXPECT_EQ(Names(roster).size(), 8u);
    EXPECT_EQ(Names(roster).front(), "item 0");
    roster.Object().Destroy();
  }
}

TEST_F(ListTest, AViewThatShowsMoreThanAPageGetsMoreCells) {
  Roster& roster = Open(45, R"(, "CellsPerPage": 5)");
  driver.RunFor(0.2);
  EXPECT_EQ(Names(roster).size(), 10u);
}

TEST_F(ListTest, CellsAreKeptForTheNextListOfTheirKind) {
  const char* keeps = R"(, "RetainCellsInCache": true)";
  Roster* roster = &Open(10, keeps);
  std::vector<engine::Ref<engine::SceneObject>> cells;
  for (const auto* cell : roster->list->GetCells()) cells.emplace_back(&cell->Object());
  roster->Object().Destroy();
  driver.Step();
  roster = &Open(8, keeps);
  for (std::size_t i = 0; i < 8; ++i) EXPECT_EQ(cells[i], &CellAt(*roster, i));
  EXPECT_TRUE(Touch::ClickOn(CellAt(*roster, 1)));
  EXPECT_EQ(roster->selected, std::vector{1});
  EXPECT_TRUE(cells[9]);
  ScrollViewContentController::ClearCache();  // the player logged out
  EXPECT_FALSE(cells[9]);
  EXPECT_TRUE(cells[0]);
}

TEST_F(ListTest, TheNextPagesCellsAreMadeAheadOneAStep) {
  Open(45, R"(, "CellsPerPage": 20, "RetainCellsInCache": true)");
  const auto spare = [] {
    for (const engine::SceneObject* object : engine::Scene::Current().Roots())
      if (object->Name() == "ScrollViewContentCellCache") return object->Children().size();
    return std::size_t{0};
  };
  driver.RunFor(0.3);
  EXPECT_GT(spare(), 5u);
  EXPECT_LT(spare(), 15u);
  driver.RunFor(2);
  EXPECT_EQ(spare(), 20u);
}

TEST_F(ListTest, AGrowingListIsFollowedUntilThePlayerScrollsAway) {
  for (const int items : {10, 500}) {
    Roster& roster =
        Open(items, R"(, "SnapToBottom": true)" + std::string(items > 20 ? R"(, "CellsPerPage": 20)" : ""));
    const auto grow = [&] {
      ++roster.items;
      roster.list->AppendCells(1);
      driver.RunFor(2);
      return static_cast<float>(roster.items) * 100 - 400 - Scrolled(roster);  // what lies below
    };
    const auto drag = [&](float way) {
      EXPECT_TRUE(Touch::DragFrom(CellAt(roster, roster.list->GetCells().size() - 1), {0, way}, 20));
    };
    EXPECT_EQ(grow(), 0);
    drag(-20);  // not far enough
    EXPECT_EQ(grow(), 0);
    drag(-150);
    EXPECT_GT(grow(), 200);
    roster.list->BringToBottom();
    EXPECT_EQ(grow(), 0);
    engine::Input::Current().Add({.kind = engine::InputEvent::Kind::Wheel, .position = {100, 100}, .scroll = {0, 2}});
    driver.Step();
    EXPECT_GT(grow(), 200);
    roster.Object().Destroy();
  }
}

TEST_F(ListTest, ErrorsSpoilOnlyWhatTheyConcern) {
  LogLines log;
  Roster& roster = Open(10);
  roster.broken = 4;
  roster.list->RecreateAllCells(true, true);
  EXPECT_TRUE(log.Contain("failed to configure cells in CreateCachedCellsAsync"));
  EXPECT_EQ(roster.list->GetCells().size(), 10u);
  bool done = false;
  roster.list->SetCells(engine::Prototype<NameCell>(), nullptr);
  roster.list->RecreateAllCells(false, false, [&] { done = true; });
  EXPECT_TRUE(log.Contain("Failed to recreate cells, data source is null"));
  EXPECT_TRUE(done);
  driver.RunFor(0.1);

  Roster& many = Open(400, R"(, "UseTimeBasedCellCreationLimit": false)");
  many.list->SetCells(engine::Prototype<NameCell>(), nullptr);  // whoever fills them went away meanwhile
  driver.RunFor(0.1);
  many.list->UpdatePage();
}

TEST_F(ListTest, BringsAnItemIntoView) {
  constexpr const char* column = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})";
  constexpr const char* grid = R"({"GridLayout": {"cellSize": [70, 300], "columns": 4}, "SizeFitter": {}})";
  constexpr const char* row = R"({"HorizontalLayout": {"spacing": 10}, "SizeFitter": {"horizontal": "preferred"}})";
  struct Case {
    const char* layout;
    int items, index;
    Vec2 scrolled;
  };
  for (const Case& c : {Case{column, 10, 3, {0, 300}}, Case{column, 10, 9, {0, 600}}, Case{column, 3, 2, {0, 0}},
                        Case{grid, 10, 5, {0, 250}}, Case{grid, 3, 2, {0, 0}}, Case{row, 10, 4, {440, 0}}}) {
    const bool horizontal = c.layout == row;
    Roster& roster = Open(c.items, "", c.layout, horizontal ? R"({"horizontal": true, "vertical": false})" : "{}");
    roster.list->ScrollToIndex(c.index);
    EXPECT_EQ(roster.list->ScrollRect()->Scrolled(), c.scrolled) << c.layout << c.index;
    driver.RunFor(1);
    EXPECT_EQ(roster.list->ScrollRect()->Scrolled(), c.scrolled) << "settled";
    if (c.layout != grid) {
      roster.list->ScrollToIndex(0);
      const auto slide = roster.list->ScrollToIndexIE(c.index, 20);
      driver.RunFor(0.2);
      EXPECT_EQ(slide.Running(), c.scrolled != Vec2{});
      driver.RunFor(1);
      EXPECT_EQ(roster.list->ScrollRect()->Scrolled(), c.scrolled) << "slid";
    }
    LogLines log;
    roster.list->ScrollToIndex(c.items);
    EXPECT_TRUE(log.Contain("ScrollToIndex called with out of range parameter: " + std::to_string(c.items)));
    roster.Object().Destroy();
  }
}

TEST_F(ListTest, ANewItemGrowsIntoItsPlace) {
  Roster& roster = Open(10);
  engine::SceneObject& cell = CellAt(roster, 6);
  const float height = cell.Size().y;
  const auto entrance = roster.list->ScrollToIndexWithTransition(6, 10, 10);
  driver.RunFor(0.5);
  EXPECT_LT(cell.Size().y, height);
  EXPECT_TRUE(cell.Find("BlankOverlay"));
  driver.RunFor(0.5);
  EXPECT_FALSE(entrance.Running());
  EXPECT_EQ(cell.Size().y, height);
  EXPECT_FALSE(cell.Find("BlankOverlay"));
  EXPECT_EQ(Scrolled(roster), 600);

  roster.list->Transition(6, 10);
  driver.Step();
  roster.Object().SetActive(false);  // cut short
  roster.Object().SetActive(true);
  EXPECT_EQ(cell.Size().y, height);
}

}  // namespace
}  // namespace corvane

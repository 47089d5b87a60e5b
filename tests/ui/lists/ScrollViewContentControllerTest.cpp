/*
 * Checks the list controller on its own: taps, changing item counts, cell creation over several
 * steps, reuse between lists, following the end, errors and scrolling to an item. Each test opens
 * a Roster through the ListTest fixture, changes its items or calls the controller, and then
 * usually steps the driver, because creation, movement and indicators partly take effect only in
 * later steps. Rows are 100 units high in a window of 400 unless a test picks another layout, so
 * offsets can be worked out from item indexes.
 */
#include "ui/lists/ScrollViewContentController.h"

#include "support/LogLines.h"
#include "ui/lists/ListTest.h"

namespace corvane {
namespace {

using engine::Touch;
using engine::Vec2;

TEST_F(ListTest, ShowsItemsAndReportsTaps) {
  Roster& roster = Open(10);
  EXPECT_EQ(Names(roster).size(), 10u);
  EXPECT_EQ(CellAt(roster, 3).Name(), "NameCell-3");
  EXPECT_TRUE(Touch::ClickOn(CellAt(roster, 2)));
  EXPECT_TRUE(Touch::DragFrom(CellAt(roster, 1), {0, 200}, 10));  // scrolls, and selects nothing
  driver.RunFor(2);
  // The list runs on after the drag ends, so it gets further than the 200 units dragged.
  EXPECT_GT(Scrolled(roster), 200);
  EXPECT_FALSE(Touch::ClickOn(CellAt(roster, 0)));  // out of sight
  EXPECT_TRUE(Touch::ClickOn(CellAt(roster, 6)));
  roster.list->SelectCell(9);
  roster.list->SelectCell(10);
  EXPECT_EQ(roster.selected, (std::vector{2, 6, 9}));
  EXPECT_GT(roster.list->GetCells<NameCell>()[0]->updates, 10);
}

TEST_F(ListTest, UpdatesWhenItsItemsChange) {
  Roster& roster = Open(10);
  const engine::Ref<engine::SceneObject> first = &CellAt(roster, 0);
  roster.list->ScrollRect()->ScrollTo({0, 250});
  driver.Step();
  int done = 0;
  roster.fills = 0;
  roster.list->RecreateAllCells(false, false, [&] { ++done; });  // the same number of items keeps the same cells
  EXPECT_EQ(first, &CellAt(roster, 0));
  // The cells are kept but refilled, and this happens within the call, before another step runs.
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
  roster.list->AppendCells(1);  // no item is left
  EXPECT_EQ(Names(roster).size(), 13u);
  roster.items = 11;
  // There are 13 cells at this point, so 14 is more than can be removed.
  EXPECT_THROW(roster.list->RemoveCells(14), ArgumentError);
  roster.list->RemoveCells(1);
  EXPECT_EQ(Names(roster).size(), 11u);  // the twelfth cell is hidden because its item is gone
  EXPECT_EQ(roster.list->GetCells().size(), 12u);

  roster.items = 0;
  roster.list->RecreateAllCells();
  // The indicator is not switched on by the call itself, only in a later step.
  EXPECT_FALSE(Shows(roster, "emptyIndicator"));
  driver.RunFor(0.1);
  EXPECT_TRUE(Shows(roster, "emptyIndicator"));
  roster.list->SetIsLoading(true);
  driver.Step();
  EXPECT_FALSE(Shows(roster, "emptyIndicator"));
  EXPECT_TRUE(Shows(roster, "LoadingDisplayParent"));
}

TEST_F(ListTest, ManyCellsAreCreatedOverSeveralSteps) {
  Roster& roster = Open(400, R"(, "UseTimeBasedCellCreationLimit": false, "RetainCellsInCache": false)");
  ScrollViewContentController& list = *roster.list;
  // Without the time-based limit the list creates a fixed five cells a step, which makes the
  // counts 5 and 10 predictable.
  EXPECT_EQ(list.GetCells().size(), 5u);
  EXPECT_TRUE(list.IsLoading());
  EXPECT_TRUE(Shows(roster, "LoadingDisplayParent"));
  // Cell 20 does not exist yet, so both requests have to wait for it. Deactivating the list drops
  // them, which is why nothing is selected later.
  list.SelectCell(20);
  list.ScrollToIndex(20);
  driver.Step();
  EXPECT_EQ(list.GetCells().size(), 10u);

  roster.Object().SetActive(false);  // while cells are being created
  EXPECT_FALSE(list.IsLoading());
  driver.RunFor(1);
  roster.Object().SetActive(true);
  driver.RunFor(0.5);
  EXPECT_TRUE(roster.selected.empty());
  list.SelectCell(20);
  list.ScrollToIndex(20);
  driver.RunFor(3);
  EXPECT_EQ(list.GetCells().size(), 310u);  // MAXIMUM_CELLS
  EXPECT_FALSE(Shows(roster, "LoadingDisplayParent"));
  EXPECT_EQ(roster.selected, std::vector{20});
  EXPECT_EQ(Scrolled(roster), 2000);

  roster.items = 300;
  // The first argument makes the call create the cells at once; no step runs before the count is
  // checked.
  list.RecreateAllCells(true);
  EXPECT_EQ(list.GetCells().size(), 300u);
}

TEST_F(ListTest, CellsAreReusedByTheNextListOfTheirKind) {
  const char* keeps = R"(, "RetainCellsInCache": true)";
  Roster* roster = &Open(10, keeps);
  std::vector<engine::Ref<engine::SceneObject>> cells;
  for (const auto* cell : roster->list->GetCells()) cells.emplace_back(&cell->Object());
  roster->Object().Destroy();
  driver.Step();
  roster = &Open(8, keeps);
  // Eight of the ten cells move to the new list in their old order; cells 8 and 9 stay behind in
  // the cache.
  for (std::size_t i = 0; i < 8; ++i) EXPECT_EQ(cells[i], &CellAt(*roster, i));
  EXPECT_TRUE(Touch::ClickOn(CellAt(*roster, 1)));
  EXPECT_EQ(roster->selected, std::vector{1});
  EXPECT_TRUE(cells[9]);
  ScrollViewContentController::ClearCache();  // happens at logout
  EXPECT_FALSE(cells[9]);
  // Clearing destroys only the spare cells; cell 0 belongs to the open list and survives.
  EXPECT_TRUE(cells[0]);
}

TEST_F(ListTest, AGrowingListStaysAtItsEndUntilThePlayerScrollsAway) {
  for (const int items : {10, 500}) {
    Roster& roster =
        Open(items, R"(, "SnapToBottom": true)" + std::string(items > 20 ? R"(, "CellsPerPage": 20)" : ""));
    const auto grow = [&] {
      ++roster.items;
      roster.list->AppendCells(1);
      driver.RunFor(2);
      // With 11 items the content is 1100 high, so an offset of 700 leaves nothing hidden.
      return static_cast<float>(roster.items) * 100 - 400 - Scrolled(roster);  // the hidden part below
    };
    const auto drag = [&](float way) {
      EXPECT_TRUE(Touch::DragFrom(CellAt(roster, roster.list->GetCells().size() - 1), {0, way}, 20));
    };
    EXPECT_EQ(grow(), 0);
    drag(-20);  // not far enough
    EXPECT_EQ(grow(), 0);
    drag(-150);
    // The 150 units dragged and the 100 of the new item put more than 200 below the window, so the
    // list no longer follows its end.
    EXPECT_GT(grow(), 200);
    roster.list->BringToBottom();
    EXPECT_EQ(grow(), 0);
    engine::Input::Current().Add({.kind = engine::InputEvent::Kind::Wheel, .position = {100, 100}, .scroll = {0, 2}});
    driver.Step();
    EXPECT_GT(grow(), 200);
    roster.Object().Destroy();
  }
}

TEST_F(ListTest, AnErrorAffectsOnlyItsOwnCell) {
  LogLines log;
  Roster& roster = Open(10);
  roster.broken = 4;
  roster.list->RecreateAllCells(true, true);
  EXPECT_TRUE(log.Contain("failed to configure cells in CreateCachedCellsAsync"));
  EXPECT_EQ(roster.list->GetCells().size(), 10u);
  bool done = false;
  roster.list->SetCells(engine::Prototype<NameCell>(), nullptr);
  // The callback must run even without a data source, or a caller waiting for it would not
  // continue.
  roster.list->RecreateAllCells(false, false, [&] { done = true; });
  EXPECT_TRUE(log.Contain("Failed to recreate cells, data source is null"));
  EXPECT_TRUE(done);
  driver.RunFor(0.1);

  Roster& many = Open(400, R"(, "UseTimeBasedCellCreationLimit": false)");
  many.list->SetCells(engine::Prototype<NameCell>(), nullptr);  // removes the data source while cells are being created
  driver.RunFor(0.1);
  // Nothing is compared here; the test passes if the interrupted creation and this update neither
  // throw nor crash.
  many.list->UpdatePage();
}

TEST_F(ListTest, ScrollsToAnItem) {
  constexpr const char* column = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})";
  constexpr const char* grid = R"({"GridLayout": {"cellSize": [70, 300], "columns": 4}, "SizeFitter": {}})";
  constexpr const char* row = R"({"HorizontalLayout": {"spacing": 10}, "SizeFitter": {"horizontal": "preferred"}})";
  struct Case {
    const char* layout;
    int items, index;
    Vec2 scrolled;
  };
  // A column puts the item at the top as far as the content allows: item 9 would need 900 but
  // stops at 1000 - 400 = 600. In the grid, item 5 lies in the row from 300 to 600, which is
  // centred in the window at 450 - 200 = 250. The horizontal row counts its spacing too: 4 * (100
  // + 10) = 440.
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
      // With a target of 0 there is no way to slide, so the routine must already have ended.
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
  roster.Object().SetActive(false);  // interrupts the transition
  roster.Object().SetActive(true);
  // An interrupted transition must give back the full height, or the cell would stay partly grown
  // in the list.
  EXPECT_EQ(cell.Size().y, height);
}

}  // namespace
}  // namespace corvane

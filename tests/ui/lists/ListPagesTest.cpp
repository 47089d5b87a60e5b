/*
 * Checks lists that show their items in pages or through a limited pool of cells. The tests open a
 * roster through the ListTest fixture with a CellsPerPage setting, turn pages or scroll, let the
 * driver run, and compare the active cells with the item range that belongs there. With page
 * buttons the cells stand for one page; without them the same cells are moved along and refilled
 * as the list scrolls.
 */
#include "engine/scene/Scene.h"
#include "ui/lists/ListTest.h"

namespace corvane {
namespace {

using engine::Touch;
using engine::Vec2;

TEST_F(ListTest, ShowsOnePageAtATime) {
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
  // Scrolling away from the top first lets the next check prove that turning a page returns the
  // list to 0.
  roster.list->ScrollToIndex(15);
  driver.Step();
  EXPECT_TRUE(Touch::ClickOn(*roster.Object().Find("forward")));
  expect(20, 20, "2 of 3", true, true);
  // SelectCell counts within the shown page, so position 3 on the second page reports item 20 + 3
  // = 23.
  roster.list->SelectCell(3);
  EXPECT_EQ(roster.selected, std::vector{23});
  roster.list->PageForward();
  // No further page exists, so this call changes nothing; the last page holds 45 - 40 = 5 items.
  roster.list->PageForward();
  expect(40, 5, "3 of 3", true, false);
  roster.items = 38;  // removes the last page
  // 38 items fill pages of 20 and 18, so the third page is gone and the list falls back to the
  // second.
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
    // The list passes an index within the page, so position 4 on page 2 becomes item 20 * 2 + 4 =
    // 44. PageUpdated must have set the page first, since the initial -1 would give negative
    // items.
    Roster::ConfigureCellForIndex(cell, 20 * page + index);
  }
  int page = -1;
};

TEST_F(ListTest, ADataSourceMayCountWithinThePage) {
  // Registering under the same name makes Open build this class in place of Roster.
  engine::Templates::Component<RosterOfPages>("Roster");
  Roster& roster = Open(45, R"(, "CellsPerPage": 20, "parts": {"pageForwardsBtn": "forward"})");
  EXPECT_EQ(Names(roster).front(), "item 0");
  roster.list->PageToIndex(44);
  driver.RunFor(0.1);
  EXPECT_EQ(Names(roster), (std::vector<std::string>{"item 40", "item 41", "item 42", "item 43", "item 44"}));
}

TEST_F(ListTest, CellsOfOnePageAreReusedForAllItems) {
  constexpr const char* grid = R"({"GridLayout": {"cellSize": [70, 100], "columns": 4}, "SizeFitter": {}})";
  constexpr const char* column = R"({"VerticalLayout": {"expandAcross": true}, "SizeFitter": {}})";
  for (const int columns : {1, 4}) {
    Roster& roster = Open(506, R"(, "CellsPerPage": 40)", columns == 1 ? column : grid);
    engine::ScrollView& view = *roster.list->ScrollRect();
    // Visible cells must be correct in every step, however far the list scrolled.
    const auto expectRightCells = [&] {
      ASSERT_LE(roster.list->GetCells().size(), 40u);
      // The first row in view follows from the offset: 370 with four columns gives row 3 and so
      // item 12.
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
      // Close to the end fewer items remain: with four columns the last offset is 12300, so the
      // first item is 492 and 506 - 492 = 14 cells are expected instead of 16.
      ASSERT_EQ(shown, std::min(4 * columns, 506 - first));
    };
    const auto scroll = [&](float way) {
      // 150 steps of 370 cover 55500 units, more than the 50200 a single column can scroll, so the
      // end is reached.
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
    roster.items = 505;  // removing an item neither scrolls nor creates cells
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

TEST_F(ListTest, AViewTallerThanAPageGetsMoreCells) {
  Roster& roster = Open(45, R"(, "CellsPerPage": 5)");
  driver.RunFor(0.2);
  EXPECT_EQ(Names(roster).size(), 10u);
}

TEST_F(ListTest, CellsOfTheNextPageAreCreatedInAdvance) {
  Open(45, R"(, "CellsPerPage": 20, "RetainCellsInCache": true)");
  const auto spare = [] {
    for (const engine::SceneObject* object : engine::Scene::Current().Roots())
      if (object->Name() == "ScrollViewContentCellCache") return object->Children().size();
    return std::size_t{0};
  };
  driver.RunFor(0.3);
  // Spare cells are built over several steps: some after 0.3 seconds, a full page of 20 in the
  // end.
  EXPECT_GT(spare(), 5u);
  EXPECT_LT(spare(), 15u);
  driver.RunFor(2);
  EXPECT_EQ(spare(), 20u);
}

}  // namespace
}  // namespace corvane

/*
 * Checks where anchors, rows, columns, grids, flows, fitters and canvas scaling put objects. The
 * tests build small trees under the stage's canvas, change a setting and compare rectangles in
 * canvas units. Since y counts upward, the first child of a column has the highest y. Nothing here
 * steps the driver, so reading a size or rectangle right after a change must already give the new
 * layout.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/FlowLayout.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

class LayoutTest : public Stage {
 protected:
  static std::vector<Rect> Places(const std::vector<SceneObject*>& objects) {
    std::vector<Rect> places;
    for (const SceneObject* object : objects) places.push_back(object->CanvasRect());
    return places;
  }
};

TEST_F(LayoutTest, PlacesFollowAnchorsPivotScaleAndRotation) {
  SceneObject& panel = Put(root, {.size = {400, 200}});
  struct Case {
    Place place;
    Rect expected;
  };
  // The panel covers x 440 to 840 and y 260 to 460. In the third case the width is 400 - 20 = 380
  // and the top 460 - 10 = 450, so y is 410. The fourth hangs on the lower right corner: x = 840 -
  // 5 - 30 = 805. A rotated object reports the upright box around it, so 100 by 50 turned by 90
  // degrees gives 50 by 100.
  const Case cases[] = {
      {{.size = {100, 50}}, {590, 335, 100, 50}},
      {Place::Stretched(), {440, 260, 400, 200}},
      {{{0, 1}, {1, 1}, {0.5f, 1}, {0, -10}, {-20, 40}}, {450, 410, 380, 40}},
      {{{1, 0}, {1, 0}, {1, 0}, {-5, 5}, {30, 30}}, {805, 265, 30, 30}},
      {{.size = {100, 50}, .scale = {2, 1}}, {540, 335, 200, 50}},
      {{.size = {100, 50}, .rotation = 90}, {615, 310, 50, 100}},
  };
  for (const Case& c : cases) {
    const Rect got = Put(panel, c.place).CanvasRect();
    EXPECT_NEAR(got.x, c.expected.x, 0.01);
    EXPECT_NEAR(got.y, c.expected.y, 0.01);
    EXPECT_NEAR(got.width, c.expected.width, 0.01);
    EXPECT_NEAR(got.height, c.expected.height, 0.01);
  }
}

TEST_F(LayoutTest, ARowGivesSpareRoomToFlexibleChildren) {
  SceneObject& row = PutBox(root, {0, 0, 500, 100});
  auto& layout = row.Add<HorizontalLayout>();
  layout.SetPadding({10, 20, 5, 5});
  layout.SetSpacing({10, 0});
  layout.SetAlign(HorizontalAlign::Left, VerticalAlign::Middle);
  SceneObject& plain = Put(row, {.size = {100, 40}});
  SceneObject& greedy = Put(row, {.size = {50, 60}});
  SceneObject& hidden = Put(row, {.size = {900, 60}});
  SceneObject& badge = Put(row, {{1, 1}, {1, 1}, {1, 1}, {}, {20, 20}});
  greedy.Add<LayoutElement>().SetFlexible({1, -1});
  hidden.SetActive(false);
  badge.Add<LayoutElement>().SetIgnored(true);
  // Padding leaves 470 units; the gap of 10 and the plain child's 100 leave 360 for the flexible
  // one, which starts at 10 + 100 + 10 = 120. The inactive child takes no room, and the ignored
  // badge stays in its corner.
  EXPECT_EQ(Places({&plain, &greedy, &badge}),
            (std::vector<Rect>{{10, 30, 100, 40}, {120, 20, 360, 60}, {480, 80, 20, 20}}));

  greedy.Get<LayoutElement>()->SetFlexible({0, -1});
  layout.SetAlign(HorizontalAlign::Right, VerticalAlign::Top);
  // Without a flexible child the 160 units of content end at the right padding, x = 480, and both
  // tops lie at 100 - 5 = 95.
  EXPECT_EQ(Places({&plain, &greedy}), (std::vector<Rect>{{320, 55, 100, 40}, {430, 35, 50, 60}}));

  hidden.SetActive(true);  // too wide for the row, but without a minimum children keep the size of their place
  EXPECT_EQ(hidden.Size(), (Vec2{900, 60}));
  auto& element = hidden.Add<LayoutElement>();
  element.SetPreferred({900, -1});
  // A minimum of 0 permits shrinking: 500 less 30 of padding, 20 of gaps and 150 for the other two
  // children leaves 300.
  element.SetMinimum({0, -1});
  EXPECT_EQ(hidden.Size(), (Vec2{300, 60}));
}

TEST_F(LayoutTest, SizesPropagateThroughNestedGroupsAndFitters) {
  SceneObject& list = Put(root, {{0, 1}, {0, 1}, {0, 1}, {}, {300, 0}}, "list");
  auto& column = list.Add<VerticalLayout>();
  column.SetSpacing({0, 10});
  column.SetExpand(false, true);
  list.Add<SizeFitter>();
  SceneObject& first = Put(list, {.size = {400, 50}});  // limited to the width of the list
  SceneObject& row = Put(list, {});
  row.Add<HorizontalLayout>().SetPadding({0, 0, 4, 4});
  SceneObject& cell = Put(row, {.size = {80, 30}});
  // The row is 30 + 4 + 4 = 38 high, so the list needs 50 + 10 + 38 = 98. Its top stays at 720,
  // which puts its lower edge at 622.
  EXPECT_EQ(Places({&list, &first, &cell}),
            (std::vector<Rect>{{0, 622, 300, 98}, {0, 670, 300, 50}, {0, 626, 80, 30}}));

  cell.SetSize({80, 70});
  EXPECT_EQ(list.CanvasRect(), (Rect{0, 582, 300, 138}));
  // The gap goes together with the child, so just the row's 70 + 8 = 78 remains.
  first.Destroy();
  EXPECT_EQ(list.CanvasRect(), (Rect{0, 642, 300, 78}));
}

TEST_F(LayoutTest, ListsGrowOnTallDisplays) {
  // With match 0 the width alone sets the scale, so at a constant width of 1280 a display of 960
  // gives 240 more units of height than one of 720.
  root.Get<Canvas>()->SetMatch(0);
  SceneObject& list = Put(root, {});
  list.Add<LayoutElement>().SetPreferred({300, 200});
  SceneObject& behindTabs = Put(list, Place::Stretched());  // with 40 units of margins
  behindTabs.SetSize({0, -40});
  SceneObject& content = Put(behindTabs, {.size = {300, 1000}});
  behindTabs.Add<ScrollView>().SetContent(&content);
  const auto height = [&](float contentHeight, float displayHeight) {
    content.SetSize({300, contentHeight});
    driver.GetDisplay().SetSize({1280, displayHeight});
    return Layout::PreferredSize(list).y;
  };
  EXPECT_EQ(height(1000, 720), 200);
  EXPECT_EQ(height(1000, 960), 440);  // by all the extra height of the display
  // Content of 260 and margins of 40 need 300, less than the 440 available.
  EXPECT_EQ(height(260, 960), 300);   // until nothing is hidden
  // The preferred height of 200 also holds as the lower limit when the content is short.
  EXPECT_EQ(height(50, 960), 200);
}

TEST_F(LayoutTest, AGridFillsRows) {
  SceneObject& grid = PutBox(root, {0, 0, 350, 400});
  auto& layout = grid.Add<GridLayout>();
  layout.SetCellSize({100, 50});
  layout.SetSpacing({10, 10});
  for (int i = 0; i < 5; ++i) Put(grid, {}, std::to_string(i));
  // Three columns need 3 * 100 + 2 * 10 = 320 of the 350 units; a fourth would need 430. Child 4
  // is therefore second in the second row, at y = 400 - 50 - 10 - 50 = 290.
  EXPECT_EQ(Places({grid.Find("0"), grid.Find("2"), grid.Find("4")}),
            (std::vector<Rect>{{0, 350, 100, 50}, {220, 350, 100, 50}, {110, 290, 100, 50}}));
  // The preferred width puts all five cells in one row, 5 * 100 + 4 * 10, while the wished height
  // is asked for a given width and counts two rows.
  EXPECT_EQ(Layout::PreferredSize(grid).x, 540);
  EXPECT_EQ(Layout::WishedHeight(grid, 350).preferred, 110);
  layout.SetColumns(2);
  EXPECT_EQ(grid.Find("4")->CanvasRect(), (Rect{0, 230, 100, 50}));
}

TEST_F(LayoutTest, AFlowAlignsItsRows) {
  SceneObject& flow = Put(root, {{0, 0}, {0, 0}, {0, 0}, {}, {100, 100}});
  auto& group = flow.Add<FlowLayout>();
  group.SetSpacing({10, 10});
  for (const Vec2 size : {Vec2{40, 20}, Vec2{40, 40}, Vec2{50, 30}}) Put(flow, {.size = size});
  const auto places = [&] {
    std::vector<Rect> rects;
    for (SceneObject* child : flow.Children()) rects.push_back(child->CanvasRect());
    return rects;
  };
  // The first two children take 40 + 10 + 40 = 90 of 100 units, so the third wraps. The first row
  // is as high as its tallest child, 40, and the next begins 10 below it, at y = 50.
  EXPECT_EQ(places(), (std::vector<Rect>{{0, 80, 40, 20}, {50, 60, 40, 40}, {0, 20, 50, 30}}));
  group.SetAlign(HorizontalAlign::Right, VerticalAlign::Middle);
  // Vertical alignment acts within each row: the child 20 high moves to the middle of its row of
  // 40, but the rows themselves stay at the top.
  EXPECT_EQ(places(), (std::vector<Rect>{{10, 70, 40, 20}, {60, 60, 40, 40}, {50, 20, 50, 30}}));
}

TEST_F(LayoutTest, ADisabledGroupLeavesItsChildrenInPlace) {
  SceneObject& column = PutBox(root, {0, 0, 100, 300});
  auto& layout = column.Add<VerticalLayout>();
  SceneObject& first = Put(column, {.size = {100, 50}});
  SceneObject& second = Put(column, {.size = {100, 50}});
  EXPECT_EQ(second.CanvasRect().y, 200);
  layout.SetEnabled(false);
  first.SetActive(false);
  // A group that is off must not close the gap left by the hidden child; switching it on again
  // does, moving the second child up by 50.
  EXPECT_EQ(second.CanvasRect().y, 200);
  layout.SetEnabled(true);
  EXPECT_EQ(second.CanvasRect().y, 250);
}

TEST_F(LayoutTest, HiddenObjectsHaveCurrentSizes) {
  SceneObject& panel = PutBox(root, {0, 0, 400, 200});
  panel.SetActive(false);
  SceneObject& inner = Put(panel, Place::Stretched());
  SceneObject& text = Put(inner, Place::Stretched());
  EXPECT_EQ(text.Size(), (Vec2{400, 200}));
  // The new size must pass through two stretched levels although the panel is inactive.
  panel.SetSize({300, 100});
  EXPECT_EQ(text.Size(), (Vec2{300, 100}));
}

TEST_F(LayoutTest, TheCanvasScalesToItsReferenceResolution) {
  Canvas& canvas = *root.Get<Canvas>();
  struct Case {
    Vec2 display;
    float match;
    Vec2 size;
  };
  // The second display has a scale of 2340 / 1280 by width, so its height is 1080 / 1.828 =
  // 590.77; by height the scale is 1.5 and the width 1560. When both ratios agree, as in the first
  // case, the match makes no difference.
  for (const Case& c : {Case{{2560, 1440}, 0.5f, {1280, 720}}, Case{{2340, 1080}, 0, {1280, 590.77f}},
                        Case{{2340, 1080}, 1, {1560, 720}}, Case{{640, 720}, 0, {1280, 1440}}}) {
    driver.GetDisplay().SetSize(c.display);
    canvas.SetMatch(c.match);
    EXPECT_NEAR(root.Size().x, c.size.x, 0.1);
    EXPECT_NEAR(root.Size().y, c.size.y, 0.1);
  }
}

}  // namespace
}  // namespace engine

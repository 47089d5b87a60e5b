/*
 * Tests a segmented bar, a radial bar and two star widgets, which are built from small JSON
 * templates. Build() registers the widget type, serves its template through a short-lived loader
 * and returns the widget on an active object. The tests then set amounts or stars and compare
 * which children are visible as a string such as "x-x", along with sizes, fill amounts and
 * colours.
 */
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Stage.h"
#include "foundation/Errors.h"
#include "ui/controls/MultiRadialFill.h"
#include "ui/controls/SegmentedBar.h"
#include "ui/heroes/StarWidget.h"

namespace corvane {
namespace {

using engine::Image;
using engine::SceneObject;

class BarsAndStarsTest : public engine::Stage {
 protected:
  /// Returns a letter for each child: 'x' if it is shown, '-' if it is hidden.
  static std::string Shown(const SceneObject& parent) {
    std::string shown;
    for (const SceneObject* child : parent.Children()) shown += child->ActiveSelf() ? 'x' : '-';
    return shown;
  }
  template <class Widget>
  Widget& Build(const char* name, const std::string& json) {
    engine::Templates::Register<Widget>(name);
    // The lambda refers to name and json, which may end with the caller's expression, so the
    // loader has to be taken away again before this method returns.
    engine::Templates::SetLoader(
        [&](std::string_view key) { return key == name ? std::optional(json) : std::nullopt; });
    SceneObject& object = engine::Templates::Build(name, &root);
    engine::Templates::SetLoader({});
    object.SetActive(true);
    return *object.Get<Widget>();
  }
};

// Returns the JSON of a group whose children are named by their index: a count of 2 gives "part0"
// and "part1", both with the same components.
std::string Children(const char* group, int count, const char* components = R"("Image": {})") {
  std::string json = R"({"name": ")" + std::string(group) + R"(", "children": [)";
  for (int i = 0; i < count; ++i)
    json += std::string(i ? "," : "") + R"({"name": "part)" + std::to_string(i) + R"(", "components": {)" + components +
            "}}";
  return json + "]}";
}

TEST_F(BarsAndStarsTest, SegmentsShareTheBar) {
  auto& bar = Build<SegmentedBar>(
      "SegmentedBar", R"({"place": {"size": [220, 20]}, "components": {"HorizontalLayout": {"padding": [10, 0]},
      "SegmentedBar": {"parts": {"bars": ["a", "b", "c"]}}},
      "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}]})");
  ASSERT_EQ(bar.GetNumberOfSegments(), 3u);
  // A segment with amount 0 is hidden and takes no room. The padding leaves 220 - 2 * 10 = 200, so
  // the two halves are 100 wide each.
  bar.SetAmountsForSegments(std::vector{0.5f, 0.0f, 0.5f});
  EXPECT_EQ(Shown(bar.Object()), "x-x");
  EXPECT_EQ(bar.Object().Find("a")->Size().x, 100);
  EXPECT_EQ(bar.Object().Find("c")->Size().x, 100);
  EXPECT_THROW(bar.SetAmountsForSegments(std::vector{0.0f, 0.2f, 0.3f, 0.5f}), ArgumentError);
  // The call throws because of the fourth amount, yet the first three, 0.0, 0.2 and 0.3, have been
  // applied.
  EXPECT_EQ(Shown(bar.Object()), "-xx");
  // Three segments have the indexes 0 to 2, so 3 is the first invalid one.
  EXPECT_THROW(bar.SetColorForSegment(3, {}), ArgumentError);
  // Fewer colours than segments are accepted.
  bar.SetColorsForSegments(std::vector{engine::Color{1, 2, 3}});
  EXPECT_EQ(bar.Object().Find("a")->Get<Image>()->GetColor(), (engine::Color{1, 2, 3}));
}

TEST_F(BarsAndStarsTest, SlicesOfARadialBarFollowEachOther) {
  auto& fill = Build<MultiRadialFill>("MultiRadialFill", R"({"children": [)" + Children("radialFills", 3) + "]}");
  const auto children = fill.Object().Find("radialFills")->Children();
  const auto amount = [&](std::size_t i) { return children[i]->Get<Image>()->FillAmount(); };
  // Amounts go to the children from last to first, as running sums: the last gets 0.25 and the
  // first 0.25 + 0.5 = 0.75. The -1 hides the middle child and adds nothing to the sum.
  fill.setFills(std::vector{0.25f, -1.0f, 0.5f});
  EXPECT_EQ(Shown(*fill.Object().Find("radialFills")), "x-x");  // the last child is on top and gets the first amount
  EXPECT_FLOAT_EQ(amount(2), 0.25f);
  EXPECT_FLOAT_EQ(amount(0), 0.75f);
  fill.incrementFills(0.1f);
  EXPECT_FLOAT_EQ(amount(2), 0.35f);
  // A single amount uses only the top child and hides the others.
  fill.setFill(0.5f);
  EXPECT_EQ(Shown(*fill.Object().Find("radialFills")), "--x");
}

TEST_F(BarsAndStarsTest, ShowsStarsOrARankBadge) {
  using enum StarRankWidgetColor;
  auto& single =
      Build<StarRankWidget>("StarRankWidget", R"({"children": [{"name": "rankImage", "components": {"Image": {}}},
      {"name": "normalTypeImage", "components": {"Image": {"color": "#FF0000"}}}, )" +
                                                  Children("starImages", 6) + "]}");
  auto& rows = Build<StarRankWidget2>(
      "StarRankWidget2",
      R"({"children": [{"name": "rankImage", "components": {"Image": {}}}, )" + Children("starImages", 18) + "]}");
  struct Case {
    int stars, rank;
    StarRankWidgetColor color;
    const char* single;
    int row;  // the visible one of the 18 objects, or -1
    bool badge;
  };
  // The visible index is six times the place of the colour (LowRank 0, Normal 1, HighRank 2) plus
  // stars - 1, so HighRank with 6 stars gives 12 + 5 = 17. With 7 or -1 stars nothing is visible,
  // and rank 3 shows the badge instead of stars.
  const Case cases[] = {{4, 1, LowRank, "xxxx--", 3, false},  {6, 1, HighRank, "xxxxxx", 17, false},
                        {1, 1, Normal, "x-----", 6, false},   {7, 1, Normal, "------", -1, false},
                        {-1, 1, Normal, "------", -1, false}, {5, 3, Normal, "------", -1, true}};
  for (const Case& c : cases) {
    std::string row(18, '-');
    if (c.row >= 0) row[std::size_t(c.row)] = 'x';
    // Both widgets run through the same cases by way of their base class; the casts give the list
    // a single pointer type.
    for (StarWidget* widget : {static_cast<StarWidget*>(&single), static_cast<StarWidget*>(&rows)}) {
      widget->SetStars(c.stars, c.rank, c.color);
      EXPECT_EQ(Shown(*widget->Object().Find("starImages")), widget == &single ? c.single : row) << c.stars;
      const SceneObject& badge = *widget->Object().Find("rankImage");
      EXPECT_EQ(badge.ActiveSelf(), c.badge);
      EXPECT_EQ(badge.Size().y, c.badge ? 125 : 100);
    }
  }
  // The last case was Normal, whose colour comes from normalTypeImage.
  EXPECT_EQ(single.Object().Find("part0")->Get<Image>()->GetColor(), (engine::Color{255, 0, 0}));
}

}  // namespace
}  // namespace corvane

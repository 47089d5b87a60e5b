/*
 * Checks a column of icons in which those beyond the end of the view are made transparent, using
 * three icons of 50 units in a view of 100. The test reorders, scrolls and deactivates icons, and
 * lets the driver run after each change before it reads the opacity, the marker for further icons
 * or whether scrolling is still enabled.
 */
#include "ui/lists/SoftEnds.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

struct SoftEndsTest : engine::Stage {
  SoftEndsTest() { RegisterWidgets(); }
};

TEST_F(SoftEndsTest, IconsBeyondTheEndAreHiddenUntilTheyScrollIntoView) {
  engine::SceneObject& view = engine::Templates::Build(*engine::Template::Parse("Column", R"({
    "place": {"size": [50, 100]},
    "components": {"ScrollView": {"parts": {"content": "icons"}}, "SoftEnds": {}},
    "children": [
      {"name": "icons", "place": {"anchors": "stretchTop", "size": 0}, "components": {"VerticalLayout": {}, "SizeFitter": {}},
       "children": [{"name": "a", "place": {"size": 50}}, {"name": "b", "place": {"size": 50}}, {"name": "c", "place": {"size": 50}}]},
      {"name": "more", "active": false}]})"),
                                                       &root);
  view.SetActive(true);
  const auto opacity = [&](const char* icon) {
    const auto* group = view.Find(icon)->Get<engine::CanvasGroup>();
    // An icon without a CanvasGroup has not been faded and counts as fully opaque.
    return group ? group->Opacity() : 1;
  };
  driver.RunFor(0.1);
  EXPECT_EQ(opacity("b"), 1);
  EXPECT_EQ(opacity("c"), 0);
  EXPECT_TRUE(view.Find("more")->ActiveSelf());

  view.Find("c")->SetSiblingIndex(0);  // icons may be reordered
  driver.RunFor(0.1);
  EXPECT_EQ(opacity("c"), 1);
  EXPECT_EQ(opacity("b"), 0);

  // 50 is the largest offset, 150 - 100, so nothing is left beyond the end and the marker
  // disappears.
  view.Get<engine::ScrollView>()->ScrollTo({0, 50});
  driver.RunFor(0.1);
  EXPECT_EQ(opacity("b"), 1);
  EXPECT_FALSE(view.Find("more")->ActiveSelf());

  for (const char* icon : {"a", "b"}) view.Find(icon)->SetActive(false);
  driver.RunFor(2);
  EXPECT_FALSE(view.Get<engine::ScrollView>()->Enabled()) << "taps must reach the scene behind";
}

}  // namespace
}  // namespace corvane

/*
 * Checks that a label wider than its frame scrolls in a loop while a short one stays still. A
 * child of the label follows it at the distance of one loop, and it exists just as long as the
 * text is too long. New text is given through the marquee, and a driver step lets it take effect.
 */
#include "ui/texts/TextMarqueeComponent.h"

#include "engine/Binding.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class TextMarqueeComponentTest : public engine::Stage {};

TEST_F(TextMarqueeComponentTest, OnlyTextsThatAreTooLongMove) {
  RegisterWidgets();
  engine::SceneObject& frame = engine::Templates::Build(
      *engine::Template::Parse("test", R"({"place": {"size": [200, 50]}, "components": {"TextMarqueeComponent": {}},
        "children": [{"name": "textLabel", "place": {"anchors": "stretch"},
                      "components": {"Text": {"text": "short", "size": 20, "wrap": false, "overflow": "overflow"}}}]})"),
      &root);
  frame.SetActive(true);
  auto& marquee = *frame.Get<TextMarqueeComponent>();
  engine::SceneObject& label = *frame.Find("textLabel");
  // Looks the follower up anew on each call, because it comes and goes with the text.
  const auto follower = [&] { return label.Find("textLabel-TextMarqueeExtender"); };
  driver.RunFor(1);
  EXPECT_EQ(label.GetPlace().position.x, 0);
  EXPECT_EQ(follower(), nullptr);

  marquee.SetText("a name that is much longer than its frame");
  driver.Step();
  ASSERT_TRUE(follower());
  // One loop is the width of the text plus a gap of 1.
  const float loop = label.Get<engine::Text>()->PreferredSize().x + 1;
  EXPECT_FLOAT_EQ(follower()->GetPlace().position.x, loop);
  driver.RunFor(2);
  // The label moves left by 40 a second, and the step before these 2 seconds counts too.
  EXPECT_NEAR(label.GetPlace().position.x, -40 * (2 + engine::Driver::StepSeconds), 0.1);
  // After one more loop the label is back near -80. Had it not restarted, it would be a whole loop
  // further left, beyond -280.
  driver.RunFor(loop / 40);
  EXPECT_GT(label.GetPlace().position.x, -100);  // it has started again

  marquee.SetText("short");
  driver.Step();
  EXPECT_EQ(label.GetPlace().position.x, 0);
  EXPECT_EQ(follower(), nullptr);
}

}  // namespace
}  // namespace corvane

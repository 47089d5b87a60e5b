/*
 * Checks that a tree of widgets can be dimmed and then put back exactly as it was. The template
 * has the dimmer at its top, a card that is dimmed together with its children, and one child that
 * is excluded along with what lies below it. The test sets dimmerState and then runs one driver
 * step before it reads colours and texts.
 */
#include "ui/screens/UIDimmer.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

using engine::Color;
using engine::Image;
using engine::Text;

class UIDimmerTest : public engine::Stage {};

TEST_F(UIDimmerTest, DimsTreesAndRestoresThemExactly) {
  RegisterWidgets();
  engine::SceneObject& top = engine::Templates::Build(
      *engine::Template::Parse("test", R"({"components": {"UIDimmer": {"colorDivider": "#80808000",
          "parts": {"dimmerObjectsIncludingChildern": ["card"], "excludeObjects": ["kept"]}}},
        "children": [{"name": "card", "components": {"Image": {"color": "#90A0B0"}}, "children": [
          {"name": "plain", "components": {"Text": {"text": "<sprite=\"s\" name=\"gold\">", "color": "#FFFFFF"}}},
          {"name": "colored", "components": {"Text": {"text": "5 <SPRITE color=#FF0000FF name=a><sprite color=#00FF00FF name=b>", "color": "#FFFFFF"}}},
          {"name": "kept", "components": {"Image": {"color": "#FFFFFF"}}, "children": [
            {"name": "below", "components": {"Image": {"color": "#FFFFFF"}}}]}]}]})"),
      &root);
  top.SetActive(true);
  const auto color = [&](const char* name) { return top.Find(name)->Get<engine::Graphic>()->GetColor(); };
  const auto text = [&](const char* name) { return top.Find(name)->Get<Text>()->GetText(); };
  const std::string plain = text("plain"), colored = text("colored");
  auto& dimmer = *top.Get<UIDimmer>();
  // The second round starts from restored widgets, so it fails if the first left a colour or a tag
  // slightly changed.
  for (int round = 0; round < 2; ++round) {
    dimmer.dimmerState = UIDimmer::DimmerState::Dimmed;
    driver.Step();
    // The divider #808080 takes 128 off each colour channel: 144, 160, 176 become 16, 32, 48, and
    // white becomes 127.
    EXPECT_EQ(color("card"), (Color{16, 32, 48}));
    EXPECT_EQ(color("plain"), (Color{127, 127, 127}));
    EXPECT_EQ(text("plain"), "<sprite color=#7F7F7FFF=\"s\" name=\"gold\">");
    // A sprite's own colour is replaced by the dimmed colour of the text, not dimmed itself:
    // #FF0000FF becomes #7F7F7FFF rather than #7F0000FF. The case of the tag is kept.
    EXPECT_EQ(text("colored"), "5 <SPRITE color=#7F7F7FFF name=a><sprite color=#7F7F7FFF name=b>");
    EXPECT_EQ(color("kept"), Color{});
    EXPECT_EQ(color("below"), Color{});
    dimmer.dimmerState = UIDimmer::DimmerState::FullBright;
    driver.Step();
    EXPECT_EQ(color("card"), (Color{144, 160, 176}));
    EXPECT_EQ(text("plain"), plain);
    EXPECT_EQ(text("colored"), colored);
  }
}

}  // namespace
}  // namespace corvane

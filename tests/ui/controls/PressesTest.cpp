/*
 * Feeds pointer events to small scenes and checks what buttons, press triggers, scrolling lists,
 * press animations, event controllers and gradients make of them. Most tests queue raw events and
 * step the driver by hand, because the outcome depends on how many steps lie between press and
 * release. Others click through the touch helper, and the gradient test reads the drawn pixels.
 * Components named in a template are registered before that template is built.
 */
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"
#include "ui/controls/FireEventController.h"
#include "ui/controls/Gradient.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/PressAndReleaseTrigger.h"
#include "ui/controls/TweenAdditions.h"
#include "ui/events.h"

namespace corvane {
namespace {

using engine::InputEvent;
using engine::Vec2;

class PressesTest : public engine::Stage {
 protected:
  // Just queues the event; a following step delivers it. The default point lies on the objects
  // that the tests put in the lower left corner.
  void Send(InputEvent::Kind kind, int pointer = 0, Vec2 at = {50, 50}) {
    engine::Input::Current().Add({.kind = kind, .pointer = pointer, .position = at});
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) driver.Step();
  }
  /// Presses for this many steps and returns the events of the trigger.
  template <class Trigger = LongPressEventTrigger>
  std::string Press(int steps, float threshold = 0.5f, const std::function<void()>& meanwhile = {}) {
    // Registering either trigger class under the same name lets one template serve both.
    engine::Templates::Component<Trigger>("Trigger");
    const auto source = engine::Template::Parse(
        "Test",
        R"({"place": {"anchors": "bottomLeft"}, "components": {"Image": {}, "Trigger": {"durationThreshold": )" +
            std::to_string(threshold) + "}}}");
    engine::SceneObject& object = engine::Templates::Build(*source, &root);
    object.SetActive(true);
    std::string said;
    auto& trigger = *object.Get<Trigger>();
    trigger.onLongPress.Add([&] { said += "long "; });
    trigger.onShortPress.Add([&] { said += "short "; });
    // The step that delivers the press counts as the first of `steps`, and the release is
    // delivered in one step more. Steps taken by `meanwhile` come on top of the count.
    Send(InputEvent::Kind::PointerDown);
    Steps(1);
    if (meanwhile) meanwhile();
    Steps(steps - 1);
    Send(InputEvent::Kind::PointerUp);
    Steps(1);
    // The handlers refer to the local `said`, and a trigger left behind would also lie under the
    // next press.
    object.Destroy();
    return said;
  }
};

// `lastShort` is the longest hold in steps that still counts as short. The limits fit thirty steps
// a second with halves rounded to even: 0.5 s gives 15, 0.55 s gives 16.5 and so 16, 0.45 s gives
// 13.5 and so 14, 0.25 s gives 7.5 and so 8.
TEST_F(PressesTest, APressIsLongOrShort) {
  struct Case {
    float threshold;
    int lastShort;
  };
  for (const Case& c : {Case{0.5f, 15}, Case{0.55f, 16}, Case{0.45f, 14}, Case{0.25f, 8}}) {
    EXPECT_EQ(Press(c.lastShort, c.threshold), "short ") << c.threshold;
    EXPECT_EQ(Press(c.lastShort + 1, c.threshold), "long ") << c.threshold;
    EXPECT_EQ(Press(c.lastShort + 30, c.threshold), "long ") << c.threshold;
  }
  // These 12 steps stretch a press of 14 to 26 steps in all, which would be long by the limit of
  // 15. Counted from the second finger's touch it is 2 + 13 = 15 steps, just short, while a press
  // of 18 reaches 2 + 17 = 19 and is long.
  const auto secondFinger = [this] {
    Steps(10);
    Send(InputEvent::Kind::PointerDown, 1, {600, 600});
    Steps(1);
    Send(InputEvent::Kind::PointerUp, 1, {600, 600});
    Steps(1);
  };
  EXPECT_EQ(Press(14, 0.5f, secondFinger), "short ");  // the second finger restarts the press
  EXPECT_EQ(Press(18, 0.5f, secondFinger), "long ");
}

TEST_F(PressesTest, ADragIsNotAPress) {
  const auto drag = [this] {
    Send(InputEvent::Kind::PointerMove, 0, {90, 50});
    Steps(1);
  };
  EXPECT_EQ(Press<LongPressEventTriggerWithDrag>(5, 0.5f, drag), "");
  // Holding on well past the threshold after the move must not turn the drag into a long press.
  EXPECT_EQ(Press<LongPressEventTriggerWithDrag>(40, 0.5f, drag), "");

  // The surrounding list scrolls unless the trigger handles drags.
  engine::SceneObject& window = PutBox(root, {0, 0, 300, 200}, "window");
  // Content 600 high in a window of 200 leaves room to scroll, and the cell sits at its top, in
  // view from the start.
  engine::SceneObject& content = Put(window, {{0, 1}, {1, 1}, {0.5f, 1}, {}, {0, 600}}, "content");
  auto& view = window.Add<engine::ScrollView>();
  view.SetContent(&content);
  engine::SceneObject& cell = PutBox(content, {0, 400, 300, 200}, "cell");
  auto& trigger = cell.Add<LongPressEventTriggerWithDrag>();
  int presses = 0, drags = 0;
  trigger.onShortPress.Add([&] { ++presses; });
  engine::Touch::DragFrom(cell, {0, 80});
  EXPECT_GT(view.Scrolled().y, 50);
  EXPECT_EQ(presses, 0);
  // Back to the start, so that an offset of 0 after the next drag shows that the list stayed put.
  view.ScrollTo({});
  // Adding a drag handler is the one difference from the first drag: now the trigger keeps the
  // movement and the list gets none.
  trigger.onDrag.Add([&](const engine::PointerEvent&) { ++drags; });
  engine::Touch::DragFrom(cell, {0, 80});
  EXPECT_EQ(view.Scrolled().y, 0);
  EXPECT_GT(drags, 2);
}

TEST_F(PressesTest, StoppingAListOrALongPressIsNotAClick) {
  engine::SceneObject& window = PutBox(root, {0, 0, 300, 200}, "window");
  engine::SceneObject& content = Put(window, {{0, 1}, {1, 1}, {0.5f, 1}, {}, {0, 6000}}, "content");
  window.Add<engine::ScrollView>().SetContent(&content);
  engine::SceneObject& cell = PutBox(content, {0, 0, 300, 6000}, "cell");
  int clicks = 0;
  cell.Add<engine::Button>().onClick.Add([&] { ++clicks; });
  // Returns the clicks of this tap alone, since the exchange resets the counter for the next one.
  const auto tap = [&](int steps) {
    Send(InputEvent::Kind::PointerDown);
    Steps(steps);
    Send(InputEvent::Kind::PointerUp);
    Steps(1);
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(tap(2), 1);
  Send(InputEvent::Kind::PointerDown);
  // The comma keeps the step inside the loop, so the four moves to 80, 110, 140 and 170 arrive in
  // separate steps and the list is still moving when the finger lifts.
  for (float y = 80; y < 200; y += 30) Send(InputEvent::Kind::PointerMove, 0, {50, y}), Steps(1);
  Send(InputEvent::Kind::PointerUp);
  Steps(2);
  EXPECT_EQ(tap(2), 0) << "the tap stopped a scrolling list";
  // The list now rests, so the same tap clicks again.
  EXPECT_EQ(tap(2), 1);

  auto& trigger = cell.Add<LongPressEventTrigger>();
  EXPECT_EQ(tap(30), 1) << "nothing handles long presses";
  // An empty handler is enough, because it is the presence of a listener that turns a long hold
  // from a click into a long press.
  trigger.onLongPress.Add([] {});
  EXPECT_EQ(tap(30), 0);
  // Ten steps stay below the trigger's default threshold, so a listener for long presses does not
  // cost the button its ordinary clicks.
  EXPECT_EQ(tap(10), 1);
}

TEST_F(PressesTest, AButtonPlaysItsAnimationWhenPressed) {
  engine::Templates::Component<TweenAdditions>("TweenAdditions");
  engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", R"({
    "place": {"anchors": "bottomLeft"}, "components": {"Image": {}, "TweenAdditions": {"buttonDownAnimID": "down", "animTemplate":
      {"components": {"TweenAnimation": {"id": "down", "to": 0.5, "duration": 0.2, "playAtOnce": false}}}}}})"),
                                                         &root);
  object.SetActive(true);
  // Longer than the 0.2 s animation, so the unchanged scale shows that it does not start by
  // itself.
  driver.RunFor(0.5);
  EXPECT_EQ(object.GetPlace().scale, (Vec2{1, 1}));
  // The first round leaves the scale at 0.5. The second round finds it between 0.5 and 1 again, so
  // a new press plays the animation from its beginning.
  for (int i = 0; i < 2; ++i) {
    engine::Touch::ClickOn(object);
    EXPECT_GT(object.GetPlace().scale.x, 0.5f);
    EXPECT_LT(object.GetPlace().scale.x, 1);
    driver.RunFor(0.5);
    EXPECT_EQ(object.GetPlace().scale, (Vec2{0.5f, 0.5f}));
  }
  // The animation's template must leave no child objects on the button.
  EXPECT_TRUE(object.Children().empty());
}

TEST_F(PressesTest, AButtonOfATemplateFiresAnEvent) {
  engine::Templates::Component<FireEventController>("FireEventController");
  // The button's "onClick" names a method found on the same object, and "eventName" picks the
  // event by its class name, so neither needs code of its own.
  engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", R"({"components": {
    "Image": {}, "Button": {"onClick": "FireEvent"},
    "FireEventController": {"eventName": "GuildOpenSetFriendlyDefenseScreenEvent"}}})"),
                                                         &root);
  object.SetActive(true);
  int fired = 0;
  const auto listener = EventManager::Listen<GuildOpenSetFriendlyDefenseScreenEvent>([&](const auto&) { ++fired; });
  LogLines log;
  EXPECT_TRUE(engine::Touch::ClickOn(object));
  EXPECT_EQ(fired, 1);
  EXPECT_TRUE(log.Contain("FireEventController.FireEvent ( GuildOpenSetFriendlyDefenseScreenEvent )"));
}

TEST_F(PressesTest, AGradientColoursTheGraphicOfItsObject) {
  engine::Templates::Component<Gradient>("Gradient");
  const auto colorsOf = [&](const std::string& settings) {
    engine::SceneObject& object = engine::Templates::Build(
        *engine::Template::Parse("Test", R"({"place": {"anchors": "bottomLeft"}, "components": {"Image": {},
          "Gradient": {"StartColor": "#000000", "EndColor": "#C8C8C8")" +
                                             settings + "}}}"),
        &root);
    object.SetActive(true);
    driver.Step();
    const engine::Pixels picture = driver.GetDisplay().Picture();
    // The picture's rows run from the top with four bytes a pixel, while y here counts from the
    // bottom. At (50, 99) the row is 719 - 99 = 620 and the byte (620 * 1280 + 50) * 4.
    const auto redAt = [&](int x, int y) { return int(picture.data[std::size_t((719 - y) * 1280 + x) * 4]); };
    // Top, bottom, left, a quarter across and right of the image, in the order of the expected
    // lists.
    const std::vector<int> colors{redAt(50, 99), redAt(50, 0), redAt(0, 50), redAt(24, 50), redAt(99, 50)};
    // Removed so that the next gradient is not drawn together with this one.
    object.Destroy();
    return colors;
  };
  const auto expectNear = [](const std::vector<int>& colors, const std::vector<int>& wanted) {
    for (std::size_t i = 0; i < colors.size(); ++i) EXPECT_NEAR(colors[i], wanted[i], 3) << i;
  };
  // Without a type the colour runs from the start at the top to the end, 0xC8 = 200, at the
  // bottom, so the points at half height all read 100.
  expectNear(colorsOf(""), {0, 200, 100, 100, 100});
  expectNear(colorsOf(R"(, "GradientType": "horizontal")"), {100, 100, 0, 50, 200});
  // The offset moves the colours by a quarter of 200: the middle falls from 100 to 50, the quarter
  // point from 50 to 0 and the right edge from 200 to 150, while the left edge stays at 0.
  expectNear(colorsOf(R"(, "GradientType": "horizontal", "Offset": 0.25)"), {50, 50, 0, 0, 150});
}

}  // namespace
}  // namespace corvane

/*
 * Checks tooltips from the press on a control to the release that hides them. The fixture builds
 * one manager, whose tooltip object is shared by the controls; a test places a control, gives its
 * controller texts with SafeRequest and then sends touches to its centre. Further tests cover
 * controllers that wait for a long press, the clicks that reading a tooltip must not cause, and a
 * tap target that brings its own label.
 */
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "ui/Words.h"
#include "ui/texts/GenericTooltip.h"
#include "ui/texts/ToolTipXController.h"
#include "ui/texts/ToolTipXManager.h"

namespace corvane {
namespace {

using engine::InputEvent;
using engine::Rect;
using engine::Vec2;

// Stands for a widget that is handed its controller and passes texts on to it. The reference stays
// empty until a ToolTipXController is added to the same object.
struct Reward : engine::Component, IToolTipXInjectable {
  void InjectTTX(ToolTipXController& given) override { controller = &given; }
  engine::Ref<ToolTipXController> controller;
};

class TooltipsTest : public engine::Stage {
 protected:
  TooltipsTest() {
    engine::Templates::Component<ToolTipXManager>("ToolTipXManager");
    engine::Templates::Build("ToolTipXManager", &root).SetActive(true);
  }
  // Puts the control first among the root's children, ahead of the manager that was built before
  // it.
  template <class Controller>
  Controller& Control(Rect at) {
    engine::SceneObject& object = PutBox(root, at);
    object.SetSiblingIndex(0);
    return object.Add<Controller>();
  }
  // The event carries a position and no target, so nothing else may cover the control's centre.
  // The step makes the input take effect before the test goes on.
  void Touch(InputEvent::Kind kind, const engine::Component& control) {
    engine::Input::Current().Add({.kind = kind, .position = control.Object().CanvasRect().Center()});
    driver.Step();
  }
  engine::SceneObject& tooltip() { return *root.Find("tooltip"); }
};

TEST_F(TooltipsTest, AppearAboveTheirControlWithinTheDisplay) {
  SpeakWords({{"gold_name", "Gold"}, {"gold_hint", "Buys what a hero needs"}});
  struct Case {
    Rect control;
    bool left, right, top;  // where it touches the edge of the display
  };
  // The display is 1280 by 720 and y grows upwards. The third control ends at 1250 + 30 = 1280, so
  // its tooltip is pushed in to touch the right edge. The last one ends at 690 + 30 = 720, which
  // leaves no room above it, so its tooltip is moved down and no longer starts at the control's
  // top.
  for (const Case& c : {Case{{600, 300, 80, 80}, false, false, false}, Case{{0, 300, 40, 80}, true, false, false},
                        Case{{1250, 300, 30, 30}, false, true, false}, Case{{600, 690, 60, 30}, false, false, true}}) {
    auto& control = Control<ToolTipXController>(c.control);
    Touch(InputEvent::Kind::PointerDown, control);
    EXPECT_FALSE(tooltip().ActiveSelf()) << "it has no texts yet";
    // Ends the press without texts, so that the next one is a new press.
    Touch(InputEvent::Kind::PointerUp, control);
    // The last argument has both strings looked up as keys, so the caption reads "Gold".
    SafeRequest(&control, "gold_name", "gold_hint", true);
    Touch(InputEvent::Kind::PointerDown, control);
    ASSERT_TRUE(tooltip().ActiveSelf());
    EXPECT_EQ(tooltip().Find("caption")->Get<engine::Text>()->GetText(), "Gold");
    const Rect box = tooltip().CanvasRect();
    EXPECT_EQ(std::abs(box.x) < 0.01f, c.left);
    EXPECT_EQ(std::abs(box.Right() - 1280) < 0.01f, c.right);
    EXPECT_EQ(std::abs(box.Top() - 720) < 0.01f, c.top);
    EXPECT_EQ(std::abs(box.y - c.control.Top()) < 0.01f, !c.top);
    Touch(InputEvent::Kind::PointerUp, control);
    EXPECT_FALSE(tooltip().ActiveSelf());
  }
}

TEST_F(TooltipsTest, WidgetsProvideTheirTexts) {
  auto& control = Control<Reward>({100, 100, 100, 100});
  // No controller has been injected yet, so this request must simply be dropped.
  SafeRequest(control.controller, "nobody shows this");
  control.Object().Add<ToolTipXController>();
  SafeRequest(control.controller, "Ore");
  Touch(InputEvent::Kind::PointerDown, control);
  EXPECT_TRUE(tooltip().Find("caption")->ActiveSelf());
  // A request without a second text hides the description instead of leaving it blank.
  EXPECT_FALSE(tooltip().Find("desc")->ActiveSelf());
  EXPECT_LT(tooltip().Size().x, 200);  // as wide as its text
  control.Object().Destroy();          // while it is pressed
  EXPECT_FALSE(tooltip().ActiveSelf());
}

TEST_F(TooltipsTest, ReadingATooltipDoesNotClick) {
  auto& control = Control<ToolTipXController>({100, 100, 100, 100});
  int clicks = 0;
  control.Object().Add<engine::Button>().onClick.Add([&] { ++clicks; });
  // Returns the clicks of this press alone, as the exchange sets the counter back to 0 for the
  // next.
  const auto hold = [&](double seconds) {
    Touch(InputEvent::Kind::PointerDown, control);
    driver.RunFor(seconds);
    Touch(InputEvent::Kind::PointerUp, control);
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(hold(1), 1) << "it has no texts yet";
  SafeRequest(&control, "Ore");
  // Once there is a text, holding for a second counts as reading and not as a click, while a tap
  // of 0.1 seconds still clicks.
  EXPECT_EQ(hold(1), 0);
  EXPECT_EQ(hold(0.1), 1);
}

TEST_F(TooltipsTest, CanWaitForALongPress) {
  auto& trigger = Control<LongPressEventTrigger>({100, 100, 100, 100});
  auto& control = trigger.Object().Add<ToolTipXControllerLongPress>();
  SafeRequest(&control, "Ore");
  Touch(InputEvent::Kind::PointerDown, control);
  EXPECT_FALSE(tooltip().ActiveSelf());
  // The press alone showed nothing; a second of holding is enough to count as long.
  driver.RunFor(1);
  EXPECT_TRUE(tooltip().ActiveSelf());
  Touch(InputEvent::Kind::PointerUp, control);
  EXPECT_FALSE(tooltip().ActiveSelf());
}

TEST_F(TooltipsTest, AnIconExplainsItselfOnALongPress) {
  SpeakWords({{"order_hint", "Whom to attack first?"}});
  engine::Templates::Component<ToolTipXControllerLongPress>("ToolTipXControllerLongPress");
  // The hint is a key into the words, and the icon needs no SafeRequest from code to show it.
  const auto icon = engine::Template::Parse("Icon", R"({
    "place": {"size": 76},
    "components": {"Image": {}, "Button": {}, "ToolTipXControllerLongPress": {"hint": "order_hint"}}})");
  engine::SceneObject& object = engine::Templates::Build(*icon, &root);
  object.SetSiblingIndex(0);
  object.SetActive(true);
  auto& button = *object.Get<engine::Button>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  Touch(InputEvent::Kind::PointerDown, button);
  driver.RunFor(1);
  EXPECT_EQ(tooltip().Find("caption")->Get<engine::Text>()->GetText(), "Whom to attack first?");
  Touch(InputEvent::Kind::PointerUp, button);
  // The press that opened the tooltip is not a click, but an ordinary click on the icon afterwards
  // still reaches the button.
  EXPECT_EQ(clicks, 0);
  EXPECT_TRUE(engine::Touch::ClickOn(object));
  EXPECT_EQ(clicks, 1);
}

TEST_F(TooltipsTest, ATapTargetCanShowItsOwnLabel) {
  engine::Templates::Component<GenericTooltipTapTarget>("GenericTooltipTapTarget");
  engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", R"({
    "components": {"Image": {}, "GenericTooltipTapTarget": {"itemName": "Ore"}},
    "children": [{"name": "tooltip", "children": [{"name": "title", "components": {"Text": {}}}]}]})"),
                                                         &root);
  object.SetActive(true);
  // Found below the object and not through tooltip(), which searches from the root, where the
  // manager's tooltip also is.
  const engine::SceneObject& label = *object.Find("tooltip");
  // The template does not mark the label as inactive, so it is hidden by the tap target until a
  // press.
  EXPECT_FALSE(label.ActiveSelf());
  Touch(InputEvent::Kind::PointerDown, *object.Get<GenericTooltipTapTarget>());
  EXPECT_TRUE(label.ActiveSelf());
  EXPECT_EQ(label.GetInChildren<engine::Text>()->GetText(), "Ore");
  Touch(InputEvent::Kind::PointerUp, *object.Get<GenericTooltipTapTarget>());
  EXPECT_FALSE(label.ActiveSelf());
}

}  // namespace
}  // namespace corvane

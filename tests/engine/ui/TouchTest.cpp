/*
 * Checks how pointer events and the back key reach the interface: what may be tapped, when a press
 * becomes a click or a drag, and how toggles and sliders respond. Events are either queued by hand
 * and handled in a step, or sent through helpers that also report whether the object could be
 * reached. Buttons from the fixture share one click counter, so the tests tell a missed tap from a
 * hit by its value.
 */
#include "engine/ui/Touch.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Toggle.h"

namespace engine {
namespace {

// Logs presses and drags as words, so that a test can compare their order in one string. Moves add
// up in a sum instead, which keeps the log the same however many steps a drag takes.
class Recorder : public Component, public PressListener, public DragListener {
 public:
  void OnPointerDown(const PointerEvent&) override { heard += "down "; }
  void OnPointerUp(const PointerEvent& event) override { heard += event.cancelled ? "cancelled " : "up "; }
  void OnDragBegin(const PointerEvent&) override { heard += "begin "; }
  void OnDrag(const PointerEvent& event) override { moved += event.delta; }
  void OnDragEnd(const PointerEvent&) override { heard += "end "; }
  std::string heard;
  Vec2 moved;
};

class TouchTest : public Stage {
 protected:
  SceneObject& AddButton(SceneObject& parent, Rect at) {
    SceneObject& object = PutBox(parent, at, "button");
    object.Add<Button>().onClick.Add([this] { ++clicks; });
    return object;
  }
  void Send(InputEvent::Kind kind, Vec2 at) {
    Input::Current().Add({.kind = kind, .position = at});
    driver.Step();
  }
  int clicks = 0;
};

TEST_F(TouchTest, ClicksOnlyWhatAPlayerCouldTap) {
  SceneObject& window = PutBox(root, {100, 100, 300, 300}, "window");
  SceneObject& button = AddButton(window, {250, 100, 100, 60});
  Button& control = *button.Get<Button>();
  // Tries the helper and the raw events, so a false result means that neither way reached the
  // button. The button covers x 350 to 450 and the window ends at 400, so the point at 395 lies in
  // both.
  const auto clicked = [&] {
    clicks = 0;
    Touch::ClickOn(button);
    Send(InputEvent::Kind::PointerDown, {395, 230});  // the same place, without the checks of ClickOn
    Send(InputEvent::Kind::PointerUp, {395, 230});
    return clicks > 0;
  };
  EXPECT_TRUE(clicked());

  SceneObject& cover = PutBox(root, {0, 0, 1280, 720}, "cover");
  EXPECT_FALSE(clicked());
  EXPECT_FALSE(Touch::ClickOn(button));
  cover.Get<Image>()->SetStopsTaps(false);
  EXPECT_TRUE(clicked());
  cover.Get<Image>()->SetStopsTaps(true);
  cover.Add<CanvasGroup>().SetStopsTaps(false);
  EXPECT_TRUE(clicked());

  control.SetInteractable(false);
  EXPECT_FALSE(clicked());
  control.SetInteractable(true);
  auto& group = window.Add<CanvasGroup>();
  group.SetInteractable(false);
  EXPECT_FALSE(clicked());
  // The control's own switch is on, but its state must also reflect the group around it.
  EXPECT_EQ(control.GetState(), Control::State::Disabled);
  group.SetInteractable(true);
  group.SetOpacity(0);
  EXPECT_FALSE(clicked());
  group.SetOpacity(1);
  EXPECT_TRUE(clicked());

  button.SetPosition({270, 100});  // its centre now lies outside the window
  EXPECT_TRUE(clicked());
  window.Add<Mask>();
  // Asks the helper alone: the raw tap at 395 would still hit the part of the button that the mask
  // leaves visible, while the centre at 420 is hidden.
  EXPECT_FALSE(Touch::ClickOn(button));
  window.SetActive(false);
  EXPECT_FALSE(clicked());
}

TEST_F(TouchTest, AClickMustEndWhereItBegan) {
  AddButton(root, {0, 0, 100, 100});
  AddButton(root, {200, 0, 100, 100});
  Send(InputEvent::Kind::PointerDown, {50, 50});
  Send(InputEvent::Kind::PointerMove, {250, 50});
  // Neither button gets a click: the first lost the finger, and the second never saw the press.
  Send(InputEvent::Kind::PointerUp, {250, 50});
  EXPECT_EQ(clicks, 0);
  Send(InputEvent::Kind::PointerDown, {50, 50});
  Send(InputEvent::Kind::PointerMove, {250, 50});
  Send(InputEvent::Kind::PointerMove, {50, 50});
  // Leaving the button does not end the press, so coming back before the release still counts.
  Send(InputEvent::Kind::PointerUp, {50, 50});
  EXPECT_EQ(clicks, 1);
  Send(InputEvent::Kind::PointerDown, {50, 50});
  Send(InputEvent::Kind::PointerCancel, {50, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(TouchTest, ADragCancelsThePress) {
  SceneObject& list = PutBox(root, {0, 0, 400, 400}, "list");
  Recorder& outer = list.Add<Recorder>();
  SceneObject& cell = AddButton(list, {0, 0, 400, 100});
  SceneObject& portrait = PutBox(cell, {0, 0, 100, 100});
  struct Pressed : Component, PressListener {
    void OnPointerUp(const PointerEvent& event) override { cancelled = event.cancelled; }
    // Empty until a release arrives, so a missing release is not mistaken for one without
    // cancelling.
    std::optional<bool> cancelled;
  };
  Pressed& pressed = portrait.Add<Pressed>();

  EXPECT_TRUE(Touch::DragFrom(portrait, {5, 0}));  // a trembling finger
  EXPECT_EQ(pressed.cancelled, false);
  EXPECT_EQ(clicks, 1);  // the press went to the portrait, the click to the cell around it
  EXPECT_EQ(outer.heard, "");

  EXPECT_TRUE(Touch::DragFrom(portrait, {0, 100}));
  EXPECT_EQ(pressed.cancelled, true);
  EXPECT_EQ(clicks, 1);
  // There is no "down" or "cancelled" here: the press belonged to the portrait, while the drag
  // went up to the list.
  EXPECT_EQ(outer.heard, "begin end ");
  // The whole path counts, including the distance covered before the press turned into a drag.
  EXPECT_EQ(outer.moved, (Vec2{0, 100}));
}

TEST_F(TouchTest, AnObjectMayBeDestroyedWhileItIsPressed) {
  SceneObject& button = AddButton(root, {0, 0, 100, 100});
  // Runs between the fixture's handler and the one below. Both of those must count, so destroying
  // the button may not stop the remaining handlers.
  button.Get<Button>()->onClick.Add([&] { button.Destroy(); });
  button.Get<Button>()->onClick.Add([this] { ++clicks; });
  Touch::ClickOn(button);
  EXPECT_EQ(clicks, 2);

  SceneObject& other = AddButton(root, {0, 0, 100, 100});
  Send(InputEvent::Kind::PointerDown, {50, 50});
  // The press has lost its object, so the release must neither click nor reach the destroyed
  // button.
  other.Destroy();
  Send(InputEvent::Kind::PointerUp, {50, 50});
  EXPECT_EQ(clicks, 2);
}

TEST_F(TouchTest, TheBackKeyAsksTheNewestHandlerFirst) {
  std::string asked;
  const StepHold first = Touch::OnBackKey([&] { return asked += "first ", true; });
  StepHold second = Touch::OnBackKey([&] { return asked += "second ", false; });
  const StepHold third = Touch::OnBackKey([&]() -> bool { throw corvane::Error("broken"); });
  Touch::Press(Key::Back);
  // The newest handler throws, which counts as not handled. The second declines by returning
  // false, and the first then accepts.
  EXPECT_EQ(asked, "second first ");
  // Dropping the hold removes its handler, so the next press goes from the throwing one straight
  // to the first.
  second = nullptr;
  Touch::Press(Key::Back);
  EXPECT_EQ(asked, "second first first ");
}

TEST_F(TouchTest, TogglesAndSlidersFollowTheFinger) {
  SceneObject& box = PutBox(root, {0, 200, 100, 100});
  SceneObject& check = PutBox(box, {0, 0, 10, 10});
  Toggle& toggle = box.Add<Toggle>();
  toggle.SetCheck(&check);
  std::vector<float> told;
  toggle.onChanged.Add([&](bool on) { told.push_back(on); });
  Touch::ClickOn(box);
  EXPECT_TRUE(toggle.IsOn() && check.ActiveSelf());
  Touch::ClickOn(box);
  EXPECT_FALSE(toggle.IsOn() || check.ActiveSelf());
  // The second argument keeps the change silent, which is why the list below still ends with the 0
  // from the second tap.
  toggle.SetOn(true, false);
  EXPECT_EQ(told, (std::vector<float>{1, 0}));

  SceneObject& bar = PutBox(root, {0, 0, 200, 40});
  SceneObject& fill = PutBox(bar, {0, 0, 0, 40});
  Slider& slider = bar.Add<Slider>();
  slider.SetParts(&fill, nullptr);
  slider.SetRange(0, 10);
  slider.SetWholeNumbers(true);
  told.clear();
  slider.onChanged.Add([&](float value) { told.push_back(value); });
  Touch::DragFrom(bar, {60, 0}, 2);
  // The press at the centre gives 5. Two moves of 30 units reach 130 and 160 of 200, that is 6.5,
  // rounded to 7, and then 8.
  EXPECT_EQ(told, (std::vector<float>{5, 7, 8}));
  // The fill shows the value as a share of the bar: 8 / 10 of 200.
  EXPECT_EQ(fill.Size().x, 160);
  slider.SetReadOnly(true);
  EXPECT_FALSE(Touch::DragFrom(bar, {-60, 0}) && slider.Value() != 8);
}

}  // namespace
}  // namespace engine

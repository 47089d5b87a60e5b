/*
 * Scrolls a list by code, finger and wheel and checks how far its content moved, who receives the
 * drag and what happens at the ends. Ten cells give a content of 1000 units in a window of 400, so
 * 600 units can be scrolled. The tests measure this through the content's top edge, and step the
 * driver after input so that events, inertia and the return from beyond an end take effect.
 */
#include "engine/ui/ScrollView.h"

#include "engine/ui/Button.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"

namespace engine {
namespace {

/// Ten cells of 100 units in a window of 400.
class ScrollViewTest : public Stage {
 protected:
  ScrollViewTest() {
    view.SetContent(&content);
    content.Add<VerticalLayout>();
    content.Add<SizeFitter>();
    for (int i = 0; i < 10; ++i) AddCell();
  }
  void AddCell() {
    SceneObject& cell = Put(content, {.size = {300, 100}}, "cell");
    cell.Add<Image>();
    cell.Add<Button>().onClick.Add([this] { ++clicks; });
  }
  float Offset() { return content.CanvasRect().Top() - 400; }  // how far the content is scrolled

  SceneObject& window = PutBox(root, {0, 0, 300, 400}, "window");
  // Hangs from the window's top edge, so new cells extend it downward; its width follows the
  // window and its height comes from the fitter.
  SceneObject& content = Put(window, {{0, 1}, {1, 1}, {0.5f, 1}, {}, {0, 0}}, "content");
  ScrollView& view = window.Add<ScrollView>();
  int clicks = 0;
};

TEST_F(ScrollViewTest, PositionsStartAtTheLowerLeftEnd) {
  // A y of 1 is the top of the list and 0 its end, the reverse of the offset: 0.5 gives 300 of
  // 600.
  EXPECT_EQ(view.NormalizedPosition(), (Vec2{0, 1}));
  view.SetNormalizedPosition({0, 0});
  EXPECT_EQ(Offset(), 600);
  view.SetNormalizedPosition({0, 0.5f});
  EXPECT_EQ(Offset(), 300);
  AddCell();  // content grows downward without scrolling
  EXPECT_EQ(Offset(), 300);
  // Eleven cells leave 700 units to scroll; 300 of them are above, so 1 - 300 / 700 = 4 / 7
  // remains.
  EXPECT_NEAR(view.NormalizedPosition().y, 4.0f / 7, 1e-4);
  content.DestroyChildren();
  // One cell is shorter than the window, so nothing can scroll: the position reads as the top at
  // once, and the content has settled there a second later.
  AddCell();
  EXPECT_EQ(view.NormalizedPosition(), (Vec2{0, 1}));
  driver.RunFor(1);
  EXPECT_EQ(Offset(), 0);
}

TEST_F(ScrollViewTest, OnlyTheLatestFingerScrolls) {
  // Steps after every event, so that no two moves are handled together.
  const auto send = [this](int finger, InputEvent::Kind kind, float y) {
    Input::Current().Add({.kind = kind, .pointer = finger, .position = {100, y}});
    driver.Step();
  };
  using enum InputEvent::Kind;
  send(0, PointerDown, 100);
  send(0, PointerMove, 120);
  send(1, PointerDown, 200);
  send(1, PointerMove, 220);
  send(1, PointerMove, 250);
  const float scrolled = Offset();
  send(0, PointerMove, 121);  // a resting thumb trembles
  EXPECT_EQ(Offset(), scrolled);
  send(0, PointerUp, 121);
  send(1, PointerMove, 280);
  // The second finger keeps the scroll after the first is lifted, and its 250 to 280 counts in
  // full with no jump.
  EXPECT_EQ(Offset(), scrolled + 30);
  send(1, PointerUp, 280);

  // This time the first finger has not dragged before the second takes over, and its later moves
  // still must not start a scroll.
  send(0, PointerDown, 100);
  send(1, PointerDown, 280);
  send(1, PointerMove, 250);
  const float before = Offset();
  send(0, PointerMove, 130);  // the thumb slips
  send(0, PointerMove, 140);
  EXPECT_EQ(Offset(), before);
  send(1, PointerMove, 240);
  EXPECT_EQ(Offset(), before - 10);
  for (const int finger : {0, 1}) send(finger, PointerUp, 240);
}

TEST_F(ScrollViewTest, ADragScrollsInsteadOfClicking) {
  std::vector<Vec2> told;
  view.onMoved.Add([&](Vec2 position) { told.push_back(position); });
  // Ten moves of 13 units; the finger starts on a button, whose click has to be given up.
  EXPECT_TRUE(Touch::DragFrom(*content.Children()[1], {0, 130}, 10));
  EXPECT_EQ(clicks, 0);
  EXPECT_GT(Offset(), 100);
  EXPECT_GT(view.Velocity().y, 0);
  const float released = Offset();
  driver.RunFor(5);
  EXPECT_GT(Offset(), released);
  EXPECT_EQ(view.Velocity(), Vec2{});
  EXPECT_EQ(told.back(), view.NormalizedPosition());
  // A list at rest must stop reporting, or listeners would run on every step.
  const std::size_t count = told.size();
  driver.RunFor(1);
  EXPECT_EQ(told.size(), count);
}

TEST_F(ScrollViewTest, ContentMayGrowWhileItIsDragged) {
  // Each report lengthens the content, so the same offset becomes another share of the range. The
  // drag must go on in units: 117 is nine of the ten moves of 13.
  view.onMoved.Add([this] { AddCell(); });
  EXPECT_TRUE(Touch::DragFrom(*content.Children()[1], {0, 130}, 10));
  EXPECT_NEAR(Offset(), 117, 15);
  EXPECT_NEAR(view.Velocity().y, 390, 100);
}

TEST_F(ScrollViewTest, TheMovementTypeDecidesWhatHappensAtTheEnds) {
  using enum ScrollView::Movement;
  struct Case {
    ScrollView::Movement movement;
    bool beyond, comesBack;
  };
  for (const Case& c : {Case{Elastic, true, true}, Case{Clamped, false, true}, Case{Unrestricted, true, false}}) {
    view.SetMovement(c.movement);
    // Each case starts at the top, because the one before may have left the list elsewhere.
    // Pulling down then gives a negative offset.
    view.SetNormalizedPosition({0, 1});
    Touch::DragFrom(*content.Children()[1], {0, -100});
    EXPECT_EQ(Offset() < -20, c.beyond);
    driver.RunFor(5);
    EXPECT_EQ(Offset() == 0, c.comesBack);
  }
}

TEST_F(ScrollViewTest, TheWheelStopsAtTheEnds) {
  Input::Current().Add({.kind = InputEvent::Kind::Wheel, .position = {150, 200}, .scroll = {0, -1}});
  driver.Step();
  EXPECT_GT(Offset(), 0);
  // Far more than the first turn added, yet the list stops exactly at 0.
  Input::Current().Add({.kind = InputEvent::Kind::Wheel, .position = {150, 200}, .scroll = {0, 30}});
  driver.Step();
  EXPECT_EQ(Offset(), 0);
}

TEST_F(ScrollViewTest, CellsOutsideTheWindowAreNeitherTappedNorPainted) {
  EXPECT_FALSE(Touch::ClickOn(*content.Children()[6]));
  DrawList list;
  Canvas::PaintAll(list);
  // The window and four visible cells make five images, or 20 vertices at four each; painting all
  // ten cells would take 44.
  EXPECT_LT(list.Vertices().size(), 7 * 4u);
  view.SetNormalizedPosition({0, 0});
  EXPECT_TRUE(Touch::ClickOn(*content.Children()[6]));
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, DragsAcrossANestedViewScrollTheOuterOne) {
  SceneObject& strip = *content.Children()[1];
  // Twice as wide as its cell, so the inner view has 300 units to scroll sideways and none
  // vertically.
  SceneObject& inner = PutBox(strip, {0, 0, 600, 100});
  ScrollView& sideways = strip.Add<ScrollView>();
  sideways.SetContent(&inner);
  sideways.SetAxes(true, false);
  Touch::DragFrom(strip, {0, 80});
  EXPECT_GT(Offset(), 50);
  EXPECT_EQ(sideways.NormalizedPosition().x, 0);
  view.SetNormalizedPosition({0, 1});
  Touch::DragFrom(strip, {-80, 0});
  EXPECT_GT(sideways.NormalizedPosition().x, 0.1f);
  EXPECT_EQ(Offset(), 0);
}

}  // namespace
}  // namespace engine

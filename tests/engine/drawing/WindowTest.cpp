/*
 * Runs a real Driver on SDL's dummy video driver, so that windows work without a screen. The tests
 * push SDL events or call SDL directly, let Step pass them on, and then look at the callbacks, the
 * input state and the picture read back.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"

namespace engine {
namespace {

TEST(Window, ShowsPicturesAndReportsSystemEvents) {
  // The hint must come before the Driver, because SDL reads it when video starts.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  Driver driver({.size = {64, 48}});
  Display& display = driver.GetDisplay();
  EXPECT_EQ(display.Size(), (Vec2{64, 48}));

  DrawList list;
  list.Box(nullptr, {0, 0, 32, 48}, {}, {255, 0, 0, 255});
  display.Show(list);
  const Pixels picture = display.Picture();
  EXPECT_EQ(picture.data[0], 255);
  // Pixel 40 of the top row lies to the right of the box, which is 32 wide.
  EXPECT_EQ(picture.data[40 * 4], 0);

  std::vector<std::string> heard;
  const auto focus = driver.OnFocus([&](bool focused) { heard.push_back(focused ? "focus" : "no focus"); });
  const auto memory = driver.OnLowMemory([&] { heard.push_back("low memory"); });
  const auto resized = display.OnResize([&] { heard.push_back("repaint"); });
  // Events from opening the window are used up here, so that the list below holds just the pushed
  // ones.
  driver.Step();
  heard.clear();
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  for (const auto kind : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED, SDL_WINDOWEVENT_EXPOSED}) {
    event.window.event = static_cast<Uint8>(kind);
    SDL_PushEvent(&event);
  }
  event.type = SDL_APP_LOWMEMORY;
  SDL_PushEvent(&event);
  event.type = SDL_MOUSEBUTTONDOWN;
  event.button.which = 0;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = 3;
  event.button.y = 47;
  SDL_PushEvent(&event);
  driver.Step();
  EXPECT_EQ(heard, (std::vector<std::string>{"no focus", "focus", "repaint", "low memory"}));
  // Positions are pixel centres counted from the bottom: x is 3 + 0.5, y is 48 - 47 - 0.5.
  EXPECT_EQ(Input::Current().PointerPosition(), (Vec2{3.5f, 0.5f}));

  EXPECT_TRUE(display.IsWatched());
  // SDL numbers windows from 1, so this relies on the driver's window being the first.
  SDL_Window* const window = SDL_GetWindowFromID(1);
  SDL_HideWindow(window);
  EXPECT_FALSE(display.IsWatched());
  heard.clear();
  SDL_ShowWindow(window);
  driver.Step();
  EXPECT_TRUE(display.IsWatched());
  EXPECT_FALSE(heard.empty()) << "it must be repainted";

  heard.clear();
  display.SetSize({100, 50});
  // No Step runs in between: SetSize itself must call the listener, and just once.
  EXPECT_EQ(heard, std::vector<std::string>{"repaint"});
  EXPECT_EQ(display.Size(), (Vec2{100, 50}));
  display.Show(list);
  EXPECT_EQ(display.Picture().width, 100);
}

TEST(Window, TheKeyboardComesBackAfterThePlayerHasClosedIt) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  Driver driver({.size = {64, 48}});
  SceneObject& root = SceneObject::Create("root");
  root.Add<Canvas>();
  auto& field = SceneObject::Create("field", &root).Add<InputField>();
  // The second round shows that a field which lost its focus this way can open the keyboard again.
  for (int i = 0; i < 2; ++i) {
    field.Activate();
    driver.Step();
    EXPECT_TRUE(SDL_IsTextInputActive()) << i;
    SDL_StopTextInput();  // as a phone does for its back key
    driver.Step();
    EXPECT_FALSE(field.IsFocused()) << i;
  }
}

}  // namespace
}  // namespace engine

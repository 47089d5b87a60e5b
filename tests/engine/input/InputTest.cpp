/*
 * Feeds made-up SDL events through EventReader into Input and compares the queued results as short
 * texts. Input has two stages: Add queues an event, and Take hands out the queue and brings the
 * remembered keys and pointers up to date. State therefore has to be read after Take.
 */
#include "engine/input/Input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/input/EventReader.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

/// Describes events in short texts such as "down0 10,20".
std::vector<std::string> Told(const std::vector<InputEvent>& events) {
  static constexpr const char* names[] = {"down", "move", "up", "cancel", "wheel", "press", "release", "text"};
  std::vector<std::string> result;
  for (const InputEvent& event : events) {
    std::string text = names[int(event.kind)];
    // The comparison relies on the order of the enum: the four pointer kinds come before Wheel.
    if (event.kind < InputEvent::Kind::Wheel)
      text += std::to_string(event.pointer) + " " + std::to_string(int(event.position.x)) + "," +
              std::to_string(int(event.position.y));
    else if (event.kind == InputEvent::Kind::Wheel)
      text += " " + std::to_string(int(event.scroll.y));
    else if (event.kind != InputEvent::Kind::Text)
      text += " " + std::to_string(int(event.key));
    result.push_back(text + (event.text.empty() ? "" : " " + event.text));
  }
  return result;
}

// SDL_Event is a union, so motion and button events must fill different members; the button
// argument has no effect on a motion.
SDL_Event Mouse(Uint32 type, int x, int y, Uint32 which = 0, Uint8 button = SDL_BUTTON_LEFT) {
  SDL_Event event{};
  event.type = type;
  if (type == SDL_MOUSEMOTION) {
    event.motion.which = which;
    event.motion.x = x;
    event.motion.y = y;
  } else {
    event.button.which = which;
    event.button.button = button;
    event.button.x = x;
    event.button.y = y;
  }
  return event;
}

// SDL gives finger positions as fractions of the window from 0 to 1, with y pointing down.
SDL_Event Finger(Uint32 type, SDL_FingerID id, float x, float y) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.fingerId = id;
  event.tfinger.x = x;
  event.tfinger.y = y;
  return event;
}

SDL_Event Press(SDL_Keycode code, bool repeat = false, Uint32 type = SDL_KEYDOWN) {
  SDL_Event event{};
  event.type = type;
  event.key.keysym.sym = code;
  event.key.repeat = repeat;
  return event;
}

TEST(Input, ConvertsSystemEventsInOrder) {
  SDL_Event typed{}, wheel{};
  typed.type = SDL_TEXTINPUT;
  std::strcpy(typed.text.text, "ß");
  wheel.type = SDL_MOUSEWHEEL;
  wheel.wheel.preciseY = -2;
  const struct {
    const char* name;
    std::vector<SDL_Event> events;
    std::vector<std::string> told;
  } cases[] = {
      {"the mouse, in pixels from the bottom; only its left button counts",
       {Mouse(SDL_MOUSEMOTION, 0, 0), Mouse(SDL_MOUSEBUTTONDOWN, 50, 99), Mouse(SDL_MOUSEBUTTONDOWN, 1, 1, 0, 3),
        Mouse(SDL_MOUSEBUTTONUP, 99, 0), wheel},
       {"move0 1,199", "down0 101,1", "up0 199,199", "wheel -2"}},
      {"fingers keep their number until they are lifted, and emulated mouse events are ignored",
       {Finger(SDL_FINGERDOWN, 77, 0, 0), Mouse(SDL_MOUSEBUTTONDOWN, 0, 0, SDL_TOUCH_MOUSEID),
        Finger(SDL_FINGERDOWN, 5, 0.5f, 0.75f), Finger(SDL_FINGERUP, 77, 0, 0), Finger(SDL_FINGERMOTION, 5, 1, 1),
        Finger(SDL_FINGERDOWN, 78, 0.5f, 0.5f)},
       {"down0 0,200", "down1 100,50", "up0 0,200", "move1 200,0", "down0 100,100"}},
      {"keys: Escape and the phone's button go back; only keys that edit text repeat",
       {Press(SDLK_ESCAPE), Press(SDLK_ESCAPE, true), Press(SDLK_AC_BACK), Press(SDLK_BACKSPACE, true), Press(SDLK_F1),
        typed},
       {"press 0", "press 0", "press 2", "press 16 F1", "text ß"}},
  };
  for (const auto& c : cases) {
    EventReader reader;
    Input input;
    // The window is 100 wide and high and the target 200, so positions double. A mouse at (50, 99)
    // becomes ((50 + 0.5) * 2, (100 - 99 - 0.5) * 2) = (101, 1). A finger at (0.5, 0.75) has no
    // half pixel to add and becomes (100, 50). Read returns true even for events that add nothing,
    // such as the right button.
    for (const SDL_Event& event : c.events) EXPECT_TRUE(reader.Read(event, {100, 100}, {200, 200}, input));
    // Finger 78 is told as pointer 0 because lifting finger 77 freed that number, while finger 5
    // stays pointer 1.
    EXPECT_EQ(Told(input.Take()), c.told) << c.name;
    EXPECT_TRUE(input.Take().empty());
  }
}

TEST(Input, RemembersPressedKeysAndPointers) {
  using enum InputEvent::Kind;
  Input input;
  // Without a pointer number the event belongs to pointer 0.
  input.Add({.kind = PointerDown, .position = {1, 2}});
  input.Add({.kind = PointerDown, .pointer = 1, .position = {3, 4}});
  input.Add({.kind = PointerMove, .position = {5, 6}});
  input.Add({.kind = KeyDown, .key = Key::Left});
  input.Add({.kind = KeyDown, .key = Key::Back});
  input.Add({.kind = KeyUp, .key = Key::Back});
  // The key is still in the queue, so the state does not know it yet.
  EXPECT_FALSE(input.WentDown(Key::Back));
  input.Take();
  EXPECT_EQ(input.PointerCount(), 2);
  EXPECT_EQ(input.PointerPosition(), (Vec2{5, 6}));
  EXPECT_EQ(input.PointerPosition(1), (Vec2{3, 4}));
  EXPECT_TRUE(input.WentDown(Key::Back));  // pressed and released within one step
  EXPECT_FALSE(input.IsDown(Key::Back));
  EXPECT_EQ(input.Axis("Horizontal"), -1);
  EXPECT_EQ(input.Axis("Vertical"), 0);
  EXPECT_THROW(input.Axis("Mouse X"), corvane::KeyError);

  input.Add({.kind = PointerUp, .position = {7, 8}});
  input.Take();
  EXPECT_EQ(input.PointerCount(), 1);
  // A lifted pointer no longer counts, but the place where it was lifted can still be read.
  EXPECT_EQ(input.PointerPosition(), (Vec2{7, 8}));
  // WentDown covers the events of one Take; IsDown lasts until the key is released.
  EXPECT_FALSE(input.WentDown(Key::Back));
  EXPECT_TRUE(input.IsDown(Key::Left));
}

}  // namespace
}  // namespace engine

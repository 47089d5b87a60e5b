/*
 * Translates SDL events into InputEvents and adds them to Input. Read picks the case and converts
 * positions to pixels from the lower left corner, ReadKey handles keys and pasting, and PointerOf
 * maps SDL's finger ids to small pointer numbers. Those numbers are the only state kept between
 * calls, so the events of one display should pass through the same reader in order.
 */
#include "engine/input/EventReader.h"

#include <SDL.h>

#include "engine/input/Input.h"

namespace engine {

namespace {

constexpr std::int64_t noFinger = -1;

struct NamedKey {
  SDL_Keycode code;
  Key key;
  bool repeats = false;
};
constexpr NamedKey keys[] = {
    {SDLK_ESCAPE, Key::Back},
    {SDLK_AC_BACK, Key::Back},
    {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter},
    {SDLK_BACKSPACE, Key::Backspace, true},
    {SDLK_DELETE, Key::Delete, true},
    {SDLK_LEFT, Key::Left, true},
    {SDLK_RIGHT, Key::Right, true},
    {SDLK_UP, Key::Up, true},
    {SDLK_DOWN, Key::Down, true},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_TAB, Key::Tab},
    {SDLK_SPACE, Key::Space},
    {SDLK_F2, Key::F2},
    {SDLK_F3, Key::F3},
    {SDLK_F4, Key::F4},
    {SDLK_F12, Key::F12},
};

void ReadKey(const SDL_KeyboardEvent& event, Input& input) {
  const bool down = event.type == SDL_KEYDOWN;
  // Pasting arrives as ordinary text while a field is edited. The function returns even if the
  // clipboard is empty, so this key press is not reported as a key as well.
  if (down && event.keysym.sym == SDLK_v && (event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) && input.TextField()) {
    if (char* const copied = SDL_GetClipboardText()) {
      if (*copied) input.Add({.kind = InputEvent::Kind::Text, .text = copied});
      SDL_free(copied);
    }
    return;
  }
  InputEvent result{.kind = down ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp};
  const auto known =
      std::find_if(std::begin(keys), std::end(keys), [&](const NamedKey& key) { return key.code == event.keysym.sym; });
  // Holding Backspace keeps sending KeyDown, but holding Enter or a key outside the table sends it
  // once.
  if (event.repeat && (known == std::end(keys) || !known->repeats)) return;
  if (known != std::end(keys))
    result.key = known->key;
  else
    result.text = SDL_GetKeyName(event.keysym.sym);
  input.Add(std::move(result));
}

}  // namespace

// A finger keeps its number until it is lifted, and the lowest free number is reused. With fingers
// 7 and 9 down as pointers 0 and 1, lifting 7 frees 0 for the next finger while 9 stays 1.
int EventReader::PointerOf(std::int64_t finger) {
  auto place = std::find(fingers_.begin(), fingers_.end(), finger);
  if (place == fingers_.end()) place = std::find(fingers_.begin(), fingers_.end(), noFinger);
  // Insertion can move the whole vector, so the iterator has to be replaced by the returned one.
  if (place == fingers_.end()) place = fingers_.insert(place, finger);
  *place = finger;
  return static_cast<int>(place - fingers_.begin());
}

bool EventReader::Read(const SDL_Event& event, Vec2 window, Vec2 pixels, Input& input) {
  using enum InputEvent::Kind;
  // SDL counts y from the top in window units. With a window 100 high and 200 pixels, y = 0
  // becomes (100 - 0 - 0.5) * 200 / 100 = 199. The window size must not be zero.
  const auto mouse = [&](int x, int y) {  // the centre of the pixel under the mouse
    return Vec2{(float(x) + 0.5f) * pixels.x / window.x, (window.y - float(y) - 0.5f) * pixels.y / window.y};
  };
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // Ignore mouse events that SDL generates for fingers.
      if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
        input.Add({.kind = event.type == SDL_MOUSEBUTTONDOWN ? PointerDown : PointerUp,
                   .position = mouse(event.button.x, event.button.y)});
      // Skipped buttons and generated events also count as handled.
      return true;
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID)
        input.Add({.kind = PointerMove, .position = mouse(event.motion.x, event.motion.y)});
      return true;
    case SDL_MOUSEWHEEL: {
      // SDL reports reversed values for flipped scrolling; the sign turns them back.
      const float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f;
      input.Add({.kind = Wheel,
                 .position = input.PointerPosition(),
                 .scroll = Vec2{event.wheel.preciseX, event.wheel.preciseY} * sign});
      return true;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      const int pointer = PointerOf(event.tfinger.fingerId);
      // Finger positions run from 0 to 1, so they need only the pixel size: y = 0.25 on 200 pixels
      // becomes 150.
      input.Add({.kind = event.type == SDL_FINGERDOWN     ? PointerDown
                         : event.type == SDL_FINGERMOTION ? PointerMove
                                                          : PointerUp,
                 .pointer = pointer,
                 .position = {event.tfinger.x * pixels.x, (1 - event.tfinger.y) * pixels.y}});
      // The slot is emptied rather than erased, because erasing would renumber the fingers after
      // it.
      if (event.type == SDL_FINGERUP) fingers_[std::size_t(pointer)] = noFinger;
      return true;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      ReadKey(event.key, input);
      return true;
    case SDL_TEXTINPUT:
      input.Add({.kind = Text, .text = event.text.text});
      return true;
    default:
      return false;
  }
}

}  // namespace engine

/*
 * Queues input events and tracks what is held down. Add updates the held keys and pointers at
 * once, while Take hands over the queue and fixes what WentDown reports until the next Take. A key
 * pressed and released between two calls of Take is therefore no longer down but still counts for
 * WentDown.
 */
#include "engine/input/Input.h"

#include "foundation/Errors.h"

namespace engine {

Input& Input::Current() {
  static Input input;
  return input;
}

void Input::Add(InputEvent event) {
  using enum InputEvent::Kind;
  const auto pointer =
      std::find_if(pointers_.begin(), pointers_.end(), [&](const auto& held) { return held.first == event.pointer; });
  const bool held = pointer != pointers_.end();
  switch (event.kind) {
    case PointerDown:
      if (!held) pointers_.emplace_back(event.pointer, event.position);
      [[fallthrough]];
    case PointerMove:
      // Uses the iterator only if the pointer was already held, because the insertion above can
      // invalidate it. A second PointerDown for a held pointer just moves it.
      if (held) pointer->second = event.position;
      lastPosition_ = event.position;
      break;
    case PointerUp:
    case PointerCancel:
      if (held) pointers_.erase(pointer);
      lastPosition_ = event.position;
      break;
    case KeyDown:
      // Repeated KeyDown events must not add the key twice.
      if (!IsDown(event.key)) down_.push_back(event.key);
      break;
    case KeyUp:
      std::erase(down_, event.key);
      break;
    case Wheel:
    case Text:
      break;
  }
  events_.push_back(std::move(event));
}

std::vector<InputEvent> Input::Take() {
  wentDown_.clear();
  for (const InputEvent& event : events_)
    if (event.kind == InputEvent::Kind::KeyDown) wentDown_.push_back(event.key);
  // Leaves an empty queue, so events added from now on belong to the next call.
  return std::exchange(events_, {});
}

Vec2 Input::PointerPosition(int pointer) const {
  for (const auto& [held, position] : pointers_)
    if (held == pointer) return position;
  return lastPosition_;
}

bool Input::IsDown(Key key) const { return std::find(down_.begin(), down_.end(), key) != down_.end(); }

bool Input::WentDown(Key key) const { return std::find(wentDown_.begin(), wentDown_.end(), key) != wentDown_.end(); }

float Input::Axis(std::string_view name) const {
  // Opposite keys cancel out: with Left and Right both down the result is 1 - 1 = 0.
  const auto between = [this](Key less, Key more) { return float(IsDown(more)) - float(IsDown(less)); };
  if (name == "Horizontal") return between(Key::Left, Key::Right);
  if (name == "Vertical") return between(Key::Down, Key::Up);
  throw corvane::KeyError("Unknown input axis " + std::string(name));
}

}  // namespace engine

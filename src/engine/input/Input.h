#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

enum class Key : std::uint8_t {
  Back,
  Enter,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Tab,
  Space,
  F2,
  F3,
  F4,
  F12,
  Other
};

/// What the player did, in order. Positions are in pixels from the lower left corner.
struct InputEvent {
  enum class Kind : std::uint8_t { PointerDown, PointerMove, PointerUp, PointerCancel, Wheel, KeyDown, KeyUp, Text };
  Kind kind = Kind::PointerMove;
  int pointer = 0;  ///< 0 is the mouse or the first finger
  Vec2 position{};
  Vec2 scroll{};         ///< of the wheel, in notches
  Key key = Key::Other;  ///< held down, the keys that edit a text come again and again
  std::string text{};    ///< typed, UTF-8; for Key::Other the key's name
};

/// Collects events from the display, or from a test, and keeps what is held down. The screen elements take the events
/// in the Input phase of each step.
class Input {
 public:
  static Input& Current();

  void Add(InputEvent event);
  std::vector<InputEvent> Take();

  int PointerCount() const { return static_cast<int>(pointers_.size()); }  ///< fingers or buttons now down
  /// Those now down, by number, the first to touch first.
  const std::vector<std::pair<int, Vec2>>& Pointers() const { return pointers_; }
  /// Of one that is not down: where the last one was seen.
  Vec2 PointerPosition(int pointer = 0) const;
  bool IsDown(Key key) const;
  bool WentDown(Key key) const;  ///< in this step, that is among the events taken last
  /// "Horizontal" and "Vertical", from -1 to 1; other names throw KeyError.
  float Axis(std::string_view name) const;

  /// While a text is being edited, the device shows its keyboard.
  void StartText(Rect field) { textField_ = field; }
  void StopText() { textField_.reset(); }
  const std::optional<Rect>& TextField() const { return textField_; }

 private:
  std::vector<InputEvent> events_;
  std::vector<std::pair<int, Vec2>> pointers_;
  Vec2 lastPosition_;
  std::vector<Key> down_;
  std::vector<Key> wentDown_;
  std::optional<Rect> textField_;
};

}  // namespace engine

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

/// An input event. Positions are in pixels from the lower left corner.
struct InputEvent {
  enum class Kind : std::uint8_t { PointerDown, PointerMove, PointerUp, PointerCancel, Wheel, KeyDown, KeyUp, Text };
  Kind kind = Kind::PointerMove;
  int pointer = 0;  ///< 0 is the mouse or the first finger
  Vec2 position{};
  Vec2 scroll{};         ///< of the mouse wheel, in notches
  Key key = Key::Other;  ///< editing keys repeat while they are held down
  std::string text{};    ///< typed text in UTF-8; for Key::Other the name of the key
};

/// Collects events from the display or a test and knows which keys and pointers are down. Screen elements receive the
/// events in the Input phase of each step.
class Input {
 public:
  static Input& Current();

  void Add(InputEvent event);
  std::vector<InputEvent> Take();

  int PointerCount() const { return static_cast<int>(pointers_.size()); }
  /// The pointers that are down with their numbers, in the order of their first touch.
  const std::vector<std::pair<int, Vec2>>& Pointers() const { return pointers_; }
  /// For pointers that are not down, returns the last position.
  Vec2 PointerPosition(int pointer = 0) const;
  bool IsDown(Key key) const;
  bool WentDown(Key key) const;  ///< during this step
  /// Returns -1 to 1 for "Horizontal" and "Vertical". Throws KeyError for other names.
  float Axis(std::string_view name) const;

  /// The device shows its keyboard while a text is edited.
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

#pragma once

#include <functional>

#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Brings what the player does to the elements, in the Input phase of each step.
class Touch {
 public:
  static SceneObject* Focused();
  /// Null takes the focus away.
  static void Focus(SceneObject* object);

  /// How many fingers touch the display; a pressed mouse counts as one.
  static int Count();

  /// What the fingers now on the display do was no tap: lifting them clicks nothing.
  static void DropClicks();

  /// The back key asks the latest one first, until one says that it dealt with it.
  [[nodiscard]] static StepHold OnBackKey(std::function<bool()> callback);
  /// Keys and typed text, before anything else sees them. True keeps them from the others.
  [[nodiscard]] static StepHold OnKey(std::function<bool(const InputEvent&)> callback);

  /// For tests: touches the display at the object's centre as a player would, and lets the steps pass that it takes.
  /// False when something else lies in front there, or the object does not show; then nothing is touched.
  static bool ClickOn(SceneObject& object);
  /// The same from there along a way in canvas units, in so many steps.
  static bool DragFrom(SceneObject& object, Vec2 way, int steps = 5);
  static void Type(std::string_view text);
  static void Press(Key key);

 private:
  friend class Elements;
  static void Start();
  static void Stop();
  static void TakeEvents();
};

}  // namespace engine

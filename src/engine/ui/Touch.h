#pragma once

#include <functional>

#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Passes the player's input to the elements in the Input phase of each step.
class Touch {
 public:
  static SceneObject* Focused();
  /// Null removes the focus.
  static void Focus(SceneObject* object);

  /// Returns the number of fingers on the display. A pressed mouse counts as one.
  static int Count();

  /// Prevents the current presses from becoming clicks.
  static void DropClicks();

  /// Calls the newest callback first when the back key is pressed, until one returns true.
  [[nodiscard]] static StepHold OnBackKey(std::function<bool()> callback);
  /// Receives keys and typed text first. Returning true hides them from other code.
  [[nodiscard]] static StepHold OnKey(std::function<bool(const InputEvent&)> callback);

  /// For tests: taps the centre of the object like a player and runs the necessary steps. Returns false if the object
  /// is hidden or covered.
  static bool ClickOn(SceneObject& object);
  /// Like ClickOn, but presses for a second.
  static bool Hold(SceneObject& object);
  /// Drags from the centre of the object by a distance in canvas units.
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

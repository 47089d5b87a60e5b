#pragma once

#include <string>

#include "engine/Callbacks.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Base of what the player can operate: shows whether it is pressed or out of use.
class Control : public Element, public PressListener, public HoverListener {
 public:
  enum class State : std::uint8_t { Normal, Highlighted, Pressed, Disabled };

  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;

  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  /// Also asks the canvas groups above.
  bool CanBeUsed() const;

  State GetState() const { return state_; }
  /// Whether the tint of the states below is shown; off for classes that show states by themselves.
  void SetTints(bool tints);
  /// What the states tint; the object's own graphic when nothing else was set.
  void SetTarget(Graphic* target) { target_ = target; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  /// The state changed, or must be shown again at once.
  virtual void ShowState(State state);
  void Refresh();

 private:
  friend class CanvasGroup;
  bool interactable_ = true;
  bool tints_ = true;
  bool down_ = false;
  bool over_ = false;
  State state_ = State::Normal;
  Ref<Graphic> target_;
};

}  // namespace engine

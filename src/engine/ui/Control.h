#pragma once

#include <functional>
#include <string>

#include "engine/Callbacks.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Base of what the player can operate: shows whether it is pressed or out of use.
class Control : public Element, public PressListener, public HoverListener {
 public:
  enum class State : std::uint8_t { Normal, Highlighted, Pressed, Disabled };

  /// Who makes the sound that a template gives its control, "tap" where it says nothing.
  static void SetSoundPlayer(std::function<void(const std::string& sound)> player);

  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;

  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  /// Also asks the canvas groups above.
  bool CanBeUsed() const;

  /// The action of its template that it calls when it is used; empty for none.
  const std::string& Action() const { return action_; }
  State GetState() const { return state_; }
  /// Whether it is painted darker while pressed, and grey while out of use; off for who shows that in another way.
  void SetTints(bool tints);
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  /// The state changed.
  virtual void ShowState(State) {}
  void Refresh();
  /// The player used it.
  void PlaySound() const;
  void CallAction() const;
  std::string action_;

 private:
  friend class CanvasGroup;
  std::string sound_ = "tap";
  bool interactable_ = true;
  bool tints_ = true;
  bool down_ = false;
  bool over_ = false;
  State state_ = State::Normal;
};

}  // namespace engine

#pragma once

#include <functional>
#include <string>

#include "engine/Callbacks.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine {

/// Base of interactive elements. Shows whether they are pressed or disabled.
class Control : public Element, public PressListener, public HoverListener {
 public:
  enum class State : std::uint8_t { Normal, Highlighted, Pressed, Disabled };

  /// Sets the function that plays the sounds of controls. The default sound is "tap".
  static void SetSoundPlayer(std::function<void(const std::string& sound)> player);

  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;

  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  /// Also checks the canvas groups above.
  bool CanBeUsed() const;

  /// The name of the action in the template, or an empty text.
  const std::string& Action() const { return action_; }
  State GetState() const { return state_; }
  /// Darkens pressed controls and greys out disabled ones. Turn it off for controls with their own effects.
  void SetTints(bool tints);
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  /// Called when the state changes.
  virtual void ShowState(State) {}
  void Refresh();
  /// Plays the sound of a used control.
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

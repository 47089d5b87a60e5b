#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Settings for its object and everything below it.
class CanvasGroup : public Element {
 public:
  void Bind(Binding& bind) override;
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  float Opacity() const { return opacity_; }
  void SetOpacity(float opacity);
  /// If false, controls are disabled and look so.
  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  /// If false, pointers reach the objects behind.
  bool StopsTaps() const { return stopsTaps_; }
  void SetStopsTaps(bool stops);

 private:
  float opacity_ = 1;
  bool interactable_ = true;
  bool stopsTaps_ = true;
};

}  // namespace engine

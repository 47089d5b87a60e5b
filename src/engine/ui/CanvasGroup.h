#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Holds for its object and all beneath it.
class CanvasGroup : public Element {
 public:
  void Bind(Binding& bind) override;
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  float Opacity() const { return opacity_; }
  void SetOpacity(float opacity);
  /// False: controls are out of use and show it.
  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  /// False: pointers pass through to what lies behind.
  bool StopsTaps() const { return stopsTaps_; }
  void SetStopsTaps(bool stops);

 private:
  float opacity_ = 1;
  bool interactable_ = true;
  bool stopsTaps_ = true;
};

}  // namespace engine

#pragma once

#include "engine/Binding.h"

namespace corvane {

/// What stands over a list of items and slides out of the way while it is scrolled. The list tells it how far.
class InventoryNavigationPanel : public engine::Component {
 public:
  void OnStarted() override;
  void OnStep() override;

  /// From 0, hidden, to 1: it slides there.
  void SetScrollVisibility(float pct);
  void Hide() { SetScrollVisibility(0); }
  void Unhide() { SetScrollVisibility(1); }
  float GetVisibilityPct() const;

 private:
  void internalSetScrollVisibility(float pct);

  float scrollVisibilityTarget_ = 1;
  float initialY_ = 0;
  float maxScrollAmount_ = 0;  ///< how far it moves when it hides; 0 until it has its place
};

}  // namespace corvane

#pragma once

#include "engine/Binding.h"

namespace engine {
class ScrollView;
}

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
  float MaxScrollAmount() const;  ///< how far it moves when it hides

  float scrollVisibilityTarget_ = 1;
  float initialY_ = 0;
};

/// Moves the panel as its list is scrolled: out of the way downwards, and back when the player turns round.
class NavigationFollowsList {
 public:
  /// False as long as nothing moves.
  bool HasToFollow(const engine::ScrollView& list) const;
  /// The list's height is that of all its items.
  void Follow(InventoryNavigationPanel& panel, engine::ScrollView& list, float height);
  void Reset() { *this = {}; }
  void GlideToTop() {
    Reset();
    glides_ = true;
  }

 private:
  // From 1 at the top to 0 at the end: where it was, and where the last way up or down ended.
  float previous_ = 1, endOfWayUp_ = 1, endOfWayDown_ = 1;
  float scrolled_ = 0;
  bool glides_ = false;
};

}  // namespace corvane

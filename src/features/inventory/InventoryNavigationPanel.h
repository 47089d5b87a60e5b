#pragma once

#include "engine/Binding.h"

namespace engine {
class ScrollView;
}

namespace corvane {

/// A panel above a list of items that slides away while the list is scrolled.
class InventoryNavigationPanel : public engine::Component {
 public:
  void OnStarted() override;
  void OnStep() override;

  /// Slides to this position, from 0 (hidden) to 1.
  void SetScrollVisibility(float pct);
  void Hide() { SetScrollVisibility(0); }
  void Unhide() { SetScrollVisibility(1); }
  float GetVisibilityPct() const;

 private:
  void internalSetScrollVisibility(float pct);
  float MaxScrollAmount() const;  ///< distance that it moves to hide

  float scrollVisibilityTarget_ = 1;
  float initialY_ = 0;
};

/// Moves the panel while its list is scrolled: hides it on the way down and shows it again on the way up.
class NavigationFollowsList {
 public:
  /// Returns false if nothing moves.
  bool HasToFollow(const engine::ScrollView& list) const;
  /// `height` is the total height of all items.
  void Follow(InventoryNavigationPanel& panel, engine::ScrollView& list, float height);
  void Reset() { *this = {}; }
  void GlideToTop() {
    Reset();
    glides_ = true;
  }

 private:
  // Positions in the list, from 1 (top) to 0 (end): the last one, and where the player last changed direction.
  float previous_ = 1, endOfWayUp_ = 1, endOfWayDown_ = 1;
  float scrolled_ = 0;
  bool glides_ = false;
};

}  // namespace corvane

#pragma once

#include "engine/ui/LayoutGroup.h"

namespace engine {

/// Places children in rows, each in its preferred size, and aligns them in their row.
class FlowLayout : public LayoutGroup {
 public:
  bool GetWish(Axis axis, float width, Wish& wish) const override;

 protected:
  void PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const override;

 private:
  /// Returns positions from the upper left corner. y is the lower edge of each child and points up, so it is negative.
  std::vector<Rect> Flow(const std::vector<const SceneObject*>& children, float width) const;
};

}  // namespace engine

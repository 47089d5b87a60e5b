#pragma once

#include "engine/ui/LayoutGroup.h"

namespace engine {

/// Children side by side, each as large as it likes to be, in as many rows as they need, and aligned within each.
class FlowLayout : public LayoutGroup {
 public:
  bool GetWish(Axis axis, float width, Wish& wish) const override;

 protected:
  void PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const override;

 private:
  /// From the upper left corner of the room downward, y being the lower edge of each.
  std::vector<Rect> Flow(const std::vector<const SceneObject*>& children, float width) const;
};

}  // namespace engine

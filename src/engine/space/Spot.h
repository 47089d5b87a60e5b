#pragma once

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {

/// About the vertical, by so many degrees.
Vec3 Turned(Vec3 v, float yaw);

/// Where an object stands in space: x to the right, y up, z away from the viewer; a figure is about 2 high. A spot
/// carries those of all objects beneath it: moves them, turns them about the vertical, scales and tints them.
class Spot : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "x", "y", "z", "yaw", "scale", "alpha", "tint", "additive", "whole", "order"

  /// The nearest one, on the object itself or above it; null when there is none.
  static Spot* Of(const SceneObject& object);

  // --- within the spot above ---
  Vec3 position;
  /// Degrees, counter-clockwise from above. At 0 a figure looks to the right and a camera away from the viewer.
  float yaw = 0;
  float scale = 1;
  float roll = 0;  ///< degrees by which what stands here leans back, as an arrow that flies up

  // --- in the world ---
  Vec3 WorldPosition() const { return ToWorld({}); }
  void SetWorldPosition(Vec3 point);
  float WorldYaw() const;
  void SetWorldYaw(float degrees);
  float WorldScale() const;
  Vec3 ToWorld(Vec3 own) const;
  Vec3 FromWorld(Vec3 point) const;
  /// Turns so that a figure looks at the point.
  void Face(Vec3 worldPoint);
  /// The same, and leans towards it.
  void PointAt(Vec3 worldPoint);
  /// Degrees by which a figure looks from one point at another.
  static float YawBetween(Vec3 from, Vec3 to);

  // --- how all that stands here looks ---
  Color tint{};
  float alpha = 1;
  bool additive = false;
  /// What stands here is painted as one: its parts keep their own order and nothing comes between them.
  bool whole = false;
  std::int32_t order = 0;  ///< of painting, before depth; of what is whole
};

}  // namespace engine

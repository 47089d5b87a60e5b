#pragma once

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {

/// Rotates around the vertical axis by this many degrees.
Vec3 Turned(Vec3 v, float yaw);

/// The position of an object in space. x points right, y up, and z away from the viewer. A figure is about 2 units
/// high. A spot also moves, rotates, scales and tints the spots of all objects below it.
class Spot : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "x", "y", "z", "yaw", "scale", "alpha", "tint", "additive", "whole", "order"

  /// Returns the nearest spot on the object or above it, or null.
  static Spot* Of(const SceneObject& object);

  // --- relative to the parent spot ---
  Vec3 position;
  /// Degrees, counter-clockwise from above. At 0 a figure looks right and a camera looks away from the viewer.
  float yaw = 0;
  float scale = 1;
  float roll = 0;  ///< degrees; tilts pictures, for example of an arrow that flies up

  // --- in the world ---
  Vec3 WorldPosition() const { return ToWorld({}); }
  void SetWorldPosition(Vec3 point);
  float WorldYaw() const;
  void SetWorldYaw(float degrees);
  float WorldScale() const;
  Vec3 ToWorld(Vec3 own) const;
  Vec3 FromWorld(Vec3 point) const;
  /// Turns a figure towards the point.
  void Face(Vec3 worldPoint);
  /// Also tilts towards it.
  void PointAt(Vec3 worldPoint);
  /// Returns the yaw of a figure at `from` that looks at `to`.
  static float YawBetween(Vec3 from, Vec3 to);

  // --- appearance of everything below ---
  Color tint{};
  float alpha = 1;
  bool additive = false;
  /// Draws everything below this spot together, with its own order and nothing in between.
  bool whole = false;
  std::int32_t order = 0;  ///< drawing order, which takes precedence over depth; only for `whole` spots
};

}  // namespace engine

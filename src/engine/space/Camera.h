#pragma once

#include "engine/space/Spot.h"

namespace engine {

struct Ray {
  Vec3 origin;
  Vec3 direction;
};

/// Looks into space from its object's Spot, or from the origin when it has none. Viewport points run from 0 to 1 from
/// the lower left corner, screen points are pixels from there; their z is the distance from the camera.
class Camera : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "pitch", "fieldOfView", "orthographicSize", "order", "layers"

  /// The first active one tagged "MainCamera"; null when there is none.
  static Camera* Main();
  /// The active one of the highest order among those beneath the object; among equals the one activated last.
  static Camera* Foremost(const SceneObject& world);

  float pitch = 0;             ///< degrees; upwards above 0
  float fieldOfView = 40;      ///< degrees, from the lower to the upper edge
  float orthographicSize = 0;  ///< half the height that it sees, without perspective; 0: with perspective
  std::int32_t order = 0;
  std::uint32_t layers = ~0u;  ///< a bit for each layer that it sees
  Vec3 shake;                  ///< for a moment, beside its place

  Vec3 Position() const;
  Vec2 PixelSize() const;  ///< of the view that it paints into, or else of the display
  void SetPixelSize(Vec2 pixels) { pixels_ = pixels; }

  Vec3 WorldToViewportPoint(Vec3 point) const;
  Vec3 WorldToScreenPoint(Vec3 point) const;
  Vec3 ViewportToWorldPoint(Vec3 point) const;
  Vec3 ScreenToWorldPoint(Vec3 point) const;
  Ray ScreenPointToRay(Vec2 point) const;

 private:
  Vec2 pixels_;
};

}  // namespace engine

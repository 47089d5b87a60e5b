#pragma once

#include <algorithm>

#include "engine/space/Spot.h"

namespace engine {

/// Layers by the names that the game gives them. Taps in battle are for those on "Rift"; the figures of a short shot
/// stand on "ActionCameraHidden", which only its camera sees. What happens to the others is on "RiftEffects".
struct Layers {
  static constexpr int Rift = 8;
  static constexpr int ActionCameraHidden = 9;
  static constexpr int RiftEffects = 10;
  static int Named(std::string_view name);  ///< -1 for one that nobody knows
};

struct Ray {
  Vec3 origin;
  Vec3 direction;
};

/// What a camera sees, worked out for a moment: from the world to a picture and back. The picture measures 1 by 1 from
/// its lower left corner; z is the distance along the line of sight.
struct Projection {
  Vec3 eye, right, up, forward;
  float aspect = 1;
  float zoom = 1;       ///< of half the picture's height: at a distance of 1, or at any without perspective
  bool isFlat = false;  ///< without perspective

  Vec3 ToPicture(Vec3 point) const;
  Vec3 ToWorld(Vec3 picture) const;
  /// How much of the picture's height one unit takes at that distance.
  float HeightOfUnit(float distance) const { return zoom / (isFlat ? 2 : 2 * std::max(distance, nearest)); }
  static constexpr float nearest = 0.1f;
};

/// Looks into space from its object's Spot, or from the origin when it has none. Viewport points run from 0 to 1 from
/// the lower left corner, screen points are pixels from there; their z is the distance from the camera.
class Camera : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void Bind(Binding& bind) override;  ///< its values, and "hiddenLayers"

  /// The active one of the highest order among those beneath the object; among equals the one activated last.
  static Camera* Foremost(const SceneObject& world);

  float pitch = 0;             ///< degrees; upwards above 0
  float fieldOfView = 40;      ///< degrees, from the lower to the upper edge
  float leastAspect = 0;       ///< a picture narrower than that shows as much of the sides, and more above and below
  float orthographicSize = 0;  ///< half the height that it sees, without perspective; 0: with perspective
  std::int32_t order = 0;
  std::uint32_t layers = ~0u;  ///< a bit for each layer that it sees
  Vec3 shake;                  ///< for a moment, beside its place

  Vec3 Position() const;
  Projection Look() const;
  Vec2 PixelSize() const;  ///< of the view that it paints into, or else of the display

  Vec3 WorldToViewportPoint(Vec3 point) const;
  Vec3 WorldToScreenPoint(Vec3 point) const;
  Vec3 ViewportToWorldPoint(Vec3 point) const;
  Vec3 ScreenToWorldPoint(Vec3 point) const;
  Ray ScreenPointToRay(Vec2 point) const;
};

}  // namespace engine

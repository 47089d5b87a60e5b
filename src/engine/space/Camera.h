#pragma once

#include <algorithm>

#include "engine/space/Spot.h"

namespace engine {

/// Layers by name. In battles, only objects on "Rift" react to taps. The figures of a short close-up are on
/// "ActionCameraHidden", which only its camera shows. The effects of the others are on "RiftEffects".
struct Layers {
  static constexpr int Rift = 8;
  static constexpr int ActionCameraHidden = 9;
  static constexpr int RiftEffects = 10;
  static int Named(std::string_view name);  ///< -1 for unknown names
};

struct Ray {
  Vec3 origin;
  Vec3 direction;
};

/// Converts between the world and a picture for the current moment. The picture measures 1 by 1 from its lower left
/// corner. z is the distance along the line of sight.
struct Projection {
  Vec3 eye, right, up, forward;
  float aspect = 1;
  float zoom = 1;       ///< relative to half the height of the picture, at distance 1
  bool isFlat = false;  ///< true without perspective

  Vec3 ToPicture(Vec3 point) const;
  Vec3 ToWorld(Vec3 picture) const;
  /// Returns the height of one unit at this distance, as a fraction of the picture.
  float HeightOfUnit(float distance) const { return zoom / (isFlat ? 2 : 2 * std::max(distance, nearest)); }
  static constexpr float nearest = 0.1f;
};

/// A camera at its object's Spot, or at the origin if it has none. Viewport points go from 0 to 1 from the lower left
/// corner, screen points are in pixels. Their z is the distance from the camera.
class Camera : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void Bind(Binding& bind) override;  ///< its values and "hiddenLayers"

  /// Returns the active camera with the highest order below the object. If several are equal, returns the one activated
  /// last.
  static Camera* Foremost(const SceneObject& world);

  float pitch = 0;             ///< degrees; positive looks up
  float fieldOfView = 40;      ///< degrees, vertical
  float leastAspect = 0;       ///< narrower pictures keep this width and show more above and below
  float orthographicSize = 0;  ///< half of the visible height without perspective; 0 uses perspective
  std::int32_t order = 0;
  std::uint32_t layers = ~0u;  ///< one bit for each visible layer
  Vec3 shake;                  ///< temporary offset

  Vec3 Position() const;
  Projection Look() const;
  Vec2 PixelSize() const;  ///< size of its view, or of the display

  Vec3 WorldToViewportPoint(Vec3 point) const;
  Vec3 WorldToScreenPoint(Vec3 point) const;
  Vec3 ViewportToWorldPoint(Vec3 point) const;
  Vec3 ScreenToWorldPoint(Vec3 point) const;
  Ray ScreenPointToRay(Vec2 point) const;
};

}  // namespace engine

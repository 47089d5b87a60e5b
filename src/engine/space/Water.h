#pragma once

#include "engine/space/SpaceGraphic.h"

namespace engine {

/// Water on the ground with long and short waves. The waves lift it, distort its sprite, and change its colour from
/// `color` at the lowest points to "crest" at the highest.
/// ```
/// { "Spot": { "z": 12 }, "WaterSolid": { "size": [40, 10], "color": "#2F5F8C", "crest": "#5F9FBC",
///   "waveScale": [0.2, 0.7], "waveSpeed": [20000, 12000], "height": 0.2 } }
/// ```
/// "waveScale" is the number of long and short waves per unit. "waveSpeed" is the distance in units that they move in
/// 20000 seconds. "soft" makes the water an ellipse that fades towards its edge, over this fraction of its radius.
/// "steps" is the number of parts along each side. A short wave needs about four of them.
class WaterSolid : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

 protected:
  struct Wave {
    float rise;   // height from -1 to 1
    Vec2 slope;   // direction in which the water rises, in the same range
    float there;  // opacity from 0 to 1; lower at soft edges
  };
  Wave At(Vec2 point) const;
  Rect Where() const { return {-size_.x / 2, -size_.y / 2, size_.x, size_.y}; }

  Vec2 size_{1, 1};
  float pull_ = 0;
  std::int32_t steps_ = 24;

 private:
  LazySprite sprite_;
  Color crest_;
  Vec2 waveScale_, waveSpeed_, waveOffset_;
  float height_ = 0, soft_ = 0;
  double seconds_ = 0;
};

/// Clear water. Everything painted before it shows through, distorted by the waves by up to "pull" units. The surface
/// is painted over it like other water, so its colours should be almost transparent.
class WaterRefract final : public WaterSolid {
 public:
  void Paint(SpacePainter& painter) const override;
};

}  // namespace engine

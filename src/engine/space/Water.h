#pragma once

#include "engine/space/SpaceGraphic.h"

namespace engine {

/// Water on the ground with long and short waves. They change its height, move its sprite and change its colour between
/// `color` in the troughs and "crest".
/// ```
/// { "Spot": { "z": 12 }, "WaterSolid": { "size": [40, 10], "color": "#2F5F8C", "crest": "#5F9FBC",
///   "waveScale": [0.2, 0.7], "waveSpeed": [20000, 12000], "height": 0.2 } }
/// ```
/// "waveScale" is the number of long and short waves per unit, "waveSpeed" their distance in 20000 seconds. With "soft"
/// the water is an ellipse whose edge fades out over this width. "steps" is the number of parts on each side: a short
/// wave needs about four.
class WaterSolid : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

 protected:
  struct Wave {
    float rise;   // from -1 to 1
    Vec2 slope;   // from -1 to 1
    float there;  // opacity from 0 to 1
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

/// Clear water: shows what was drawn before it, distorted by up to "pull" units. Its own surface is drawn on top, so
/// its colours should be faint.
class WaterRefract final : public WaterSolid {
 public:
  void Paint(SpacePainter& painter) const override;
};

}  // namespace engine

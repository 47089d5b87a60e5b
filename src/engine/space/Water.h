#pragma once

#include "engine/space/SpaceGraphic.h"

namespace engine {

/// A sheet of water on the ground, over which long and short waves run. They lift it, pull its sprite to and fro and
/// change its colour from `color` in the troughs to "crest".
/// ```
/// { "Spot": { "z": 12 }, "WaterSolid": { "size": [40, 10], "color": "#2F5F8C", "crest": "#5F9FBC",
///   "waveScale": [0.2, 0.7], "waveSpeed": [20000, 12000], "height": 0.2 } }
/// ```
/// "waveScale" is how many long and short waves there are in a unit, "waveSpeed" how far they run in 20000 seconds.
/// With "soft" the sheet is an ellipse whose outer part, that large, fades away. "steps" is how finely it is divided:
/// a short wave needs some four of them.
class WaterSolid : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

 protected:
  struct Wave {
    float rise;   // from -1 to 1
    Vec2 slope;   // the same
    float there;  // how much of the water there is, from 0 to 1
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

/// Clear water: whatever was painted before it shows through, bent by the waves by up to "pull" units. The surface on
/// top of that is painted like other water, so its colours need to be faint.
class WaterRefract final : public WaterSolid {
 public:
  void Paint(SpacePainter& painter) const override;
};

}  // namespace engine

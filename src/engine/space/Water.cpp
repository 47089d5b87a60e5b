/*
 * Animates and draws water as a sum of four sine waves. Each step turns the elapsed time into a
 * wave offset, and painting hands the painter a callback that asks At for height, slope and
 * opacity at a point. WaterRefract first bends what lies behind it with the same waves, then
 * paints the usual surface on top.
 */
#include "engine/space/Water.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/space/SpacePainter.h"

namespace engine {

void WaterSolid::Bind(Binding& bind) {
  SpaceGraphic::Bind(bind);
  sprite_.Bind(bind);
  bind.Value("size", size_, size_);
  bind.Value("crest", crest_, color);
  bind.Value("waveScale", waveScale_, waveScale_);
  bind.Value("waveSpeed", waveSpeed_, waveSpeed_);
  bind.Value("height", height_, height_);
  bind.Value("pull", pull_, pull_);
  bind.Value("soft", soft_, soft_);
  bind.Value("steps", steps_, steps_);
}

void WaterSolid::OnStep() {
  seconds_ += Driver::Current().DeltaTime();
  const double time = seconds_ * 0.001 / 20;
  // Counts waves, not units: speed 20000 and scale 0.2 give 0.2 waves after one second. Whole
  // waves are dropped, which a sine cannot show, so the float stays within -0.5 to 0.5 and keeps
  // its precision.
  const auto offset = [time](float speed, float scale) {
    return static_cast<float>(std::remainder(double(speed) * double(scale) * time, 1.0));
  };
  waveOffset_ = {offset(waveSpeed_.x, waveScale_.x), offset(waveSpeed_.y, waveScale_.y)};
}

WaterSolid::Wave WaterSolid::At(Vec2 point) const {
  struct Train {
    Vec2 way;
    float Vec2::*kind;
    float part;
  };
  // The parts add up to 1, which keeps the rise within -1 to 1.
  static constexpr Train trains[] = {{{0.8f, 0.6f}, &Vec2::x, 0.35f},
                                     {{-0.5f, 0.87f}, &Vec2::x, 0.25f},
                                     {{0.3f, -0.95f}, &Vec2::y, 0.2f},
                                     {{-0.97f, -0.26f}, &Vec2::y, 0.2f}};
  Wave wave{0, {}, 1};
  for (const Train& train : trains) {
    const float along = point.x * train.way.x + point.y * train.way.y;
    const float angle = 2 * std::numbers::pi_v<float> * (along * waveScale_.*train.kind - waveOffset_.*train.kind);
    wave.rise += train.part * std::sin(angle);
    wave.slope += train.way * (train.part * std::cos(angle));
  }
  if (soft_ > 0) {
    // This is 1 on the ellipse that touches the sides. With soft 0.25, a point at 0.9 gets (1 -
    // 0.9) / 0.25 = 0.4.
    const float outwards = std::hypot(point.x / size_.x, point.y / size_.y) * 2;
    wave.there = std::clamp((1 - outwards) / soft_, 0.0f, 1.0f);
  }
  return wave;
}

void WaterSolid::Paint(SpacePainter& painter) const {
  const Sprite* sprite = sprite_.Get();
  // A sprite that is named but not available hides the water. Without a name, the water is painted
  // without a sprite.
  if (!sprite && !sprite_.Name().empty()) return;
  painter.Sheet(sprite, Where(), steps_, [this](Vec2 point) {
    const Wave wave = At(point);
    return SpacePainter::Ripple{wave.rise * wave.there * height_, wave.slope * (wave.there * pull_),
                                Lerp(color, crest_, (wave.rise + 1) / 2).WithAlpha(wave.there)};
  });
}

void WaterRefract::Paint(SpacePainter& painter) const {
  painter.Bend(Where(), steps_, [this](Vec2 point) {
    const Wave wave = At(point);
    return SpacePainter::Ripple{0, wave.slope * (wave.there * pull_), Color{}.WithAlpha(wave.there)};
  });
  WaterSolid::Paint(painter);
}

}  // namespace engine

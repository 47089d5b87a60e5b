/*
 * Draws images, lines with optional trails, and particles in the world. Bind reads the settings
 * with the current values as defaults, OnStep adds the game's step to the ages and moves what
 * moves, and Paint derives sizes and colors from the ages and hands the shapes to the
 * SpacePainter. The sprites are looked up by name only when drawing asks for them, so a graphic
 * can exist before its sheet does.
 */
#include "engine/space/SpaceGraphic.h"

#include <cmath>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/space/SpacePainter.h"

namespace engine {
namespace {

float Step() { return static_cast<float>(Driver::Current().DeltaTime()); }

/// Not the game's random source, because drawing must not affect battles with a fixed seed.
float Chance() {
  // Must not be zero, since shifting and combining zero gives zero forever. The start is fixed, so
  // each run draws the same sequence.
  static std::uint32_t state = 0x9E3779B9u;
  state ^= state << 13;
  state ^= state >> 17;
  state ^= state << 5;
  // The upper 24 bits fit a float exactly, so the result can be 0 but stays below 1.
  return static_cast<float>(state >> 8) / static_cast<float>(1 << 24);
}
float Among(Vec2 range) { return Lerp(range.x, range.y, Chance()); }

Vec2 TurnedBy(Vec2 v, float degrees) {
  if (degrees == 0) return v;
  const float c = std::cos(degrees * toRadians), s = std::sin(degrees * toRadians);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}

}  // namespace

void LazySprite::Bind(Binding& bind) {
  std::string name = name_;
  bind.Value("sprite", name, name);
  Set(std::move(name));
}

void LazySprite::Set(std::string sheetAndName) {
  name_ = std::move(sheetAndName);
  sprite_ = nullptr;
  // Makes the next Get search again, even if the sheets have not changed since the last search.
  generation_ = ~0u;
}

const Sprite* LazySprite::Get() const {
  // A failed search is not repeated until the generation changes, which keeps missing sprites
  // cheap although Paint asks each time.
  if (sprite_ || name_.empty() || generation_ == Sprites::Generation()) return sprite_.get();
  generation_ = Sprites::Generation();
  const std::string_view name = name_;
  // The last slash separates the two, so "figures/humanoid/arm" is "arm" in the sheet
  // "figures/humanoid".
  const std::size_t slash = name.rfind('/');
  sprite_ = slash == name.npos ? Sprites::Find({}, name) : Sprites::Find(name.substr(0, slash), name.substr(slash + 1));
  return sprite_.get();
}

void SpaceGraphic::Bind(Binding& bind) {
  bind.Value("sortingOrder", sortingOrder, sortingOrder);
  bind.Value("lit", lit, lit);
  bind.Value("color", color, color);
}

// --- images ---

void SpaceImage::Bind(Binding& bind) {
  SpaceGraphic::Bind(bind);
  sprite_.Bind(bind);
  bind.Value("size", size, size);
  bind.Value("pivot", pivot, pivot);
  bind.Value("angle", angle, angle);
  bind.Value("flat", flat_, flat_);
  bind.Value("sky", sky_, sky_);
  bind.Value("life", life_, life_);
  bind.Value("loop", loop_, loop_);
  bind.Value("delay", delay_, delay_);
  bind.Value("grow", grow_, grow_);
  bind.Value("fade", fade_, fade_);
  bind.Value("spin", spin_, spin_);
  bind.Value("drift", drift_, drift_);
  bind.Value("sway", sway_, sway_);
}

void SpaceImage::OnStep() { age_ += Step(); }

void SpaceImage::Paint(SpacePainter& painter) const {
  // Life, drift and spin count from the end of the delay. A life of 0 means no end.
  const float age = age_ - delay_;
  if (age < 0 || (life_ > 0 && !loop_ && age > life_)) return;
  const Sprite* sprite = sprite_.Get();
  // A sprite that is named but not there yet hides the image. Without a name, the painter gets a
  // null sprite on purpose.
  if (!sprite && !sprite_.Name().empty()) return;
  // With a life of 2 and an age of 5, a loop is at fmod(5, 2) / 2 = 0.5. Without a life it stays
  // at 0, so only the first values of grow and fade apply.
  const float way = life_ <= 0 ? 0 : loop_ ? std::fmod(age, life_) / life_ : age / life_;
  const Color shown = color.WithAlpha(Lerp(fade_.x, fade_.y, way));
  if (sky_) {
    if (sprite) painter.Sky(*sprite, size, pivot.y, shown);
    return;
  }
  const Vec2 now = size * Lerp(grow_.x, grow_.y, way);
  // Uses the age and not the progress, so a looping image drifts on instead of jumping back with
  // each round.
  const Vec2 shift = drift_ * age + sway_ * std::sin(age);
  // Scaled by the current size, so the image grows around its pivot.
  const Vec2 low = Vec2{-pivot.x, -pivot.y} * now;
  if (flat_) return painter.Ground(sprite, {low.x + shift.x, low.y + shift.y, now.x, now.y}, shown);
  std::array<Vec2, 4> corners{{{low.x, low.y + now.y}, low + now, {low.x + now.x, low.y}, low}};
  for (Vec2& corner : corners) corner = TurnedBy(corner, angle + spin_ * age) + shift;
  painter.Upright(sprite, corners, shown);
}

std::optional<Rect> SpaceImage::Box() const {
  // Images with a limited life have no box, nor do those on the ground or in the sky. For the
  // others it ignores angle, growth and drift.
  if (flat_ || sky_ || life_ > 0) return std::nullopt;
  return Rect{-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

// --- lines ---

void SpaceLine::Bind(Binding& bind) {
  SpaceGraphic::Bind(bind);
  sprite_.Bind(bind);
  bind.Value("startWidth", startWidth, startWidth);
  bind.Value("endWidth", endWidth, endWidth);
  bind.Value("startColor", startColor, startColor);
  bind.Value("endColor", endColor, endColor);
  bind.Value("trail", trail_, trail_);
}

void SpaceLine::OnStep() {
  // Without a trail, the points stay as they are.
  if (trail_ <= 0) return;
  for (float& age : ages_) age += Step();
  // points_ and ages_ run in parallel with the newest first, so only the end can be too old. Both
  // must change together.
  while (!ages_.empty() && ages_.back() > trail_) {
    ages_.pop_back();
    points_.pop_back();
  }
  const Spot* spot = Spot::Of(Object());
  points_.insert(points_.begin(), spot ? spot->WorldPosition() : Vec3{});
  ages_.insert(ages_.begin(), 0);
}

void SpaceLine::Paint(SpacePainter& painter) const {
  if (points_.size() < 2) return;
  std::vector<SpacePainter::Joint> joints;
  for (std::size_t i = 0; i < points_.size(); ++i) {
    // The start values belong to the first point, which in a trail is the newest. The check above
    // keeps the divisor at 1 or more.
    const float way = static_cast<float>(i) / static_cast<float>(points_.size() - 1);
    joints.push_back({points_[i], Lerp(startWidth, endWidth, way), Lerp(startColor, endColor, way) * color});
  }
  painter.Band(sprite_.Get(), joints);
}

// --- particles ---

void SpaceParticles::Bind(Binding& bind) {
  SpaceGraphic::Bind(bind);
  sprite_.Bind(bind);
  bind.Value("burst", burst_, burst_);
  bind.Value("rate", rate_, rate_);
  bind.Value("delay", delay_, delay_);
  bind.Value("life", life_, life_);
  bind.Value("speed", speed_, speed_);
  bind.Value("angle", angle_, angle_);
  bind.Value("spread", spread_, spread_);
  bind.Value("area", area_, area_);
  bind.Value("gravity", gravity_, gravity_);
  bind.Value("drag", drag_, drag_);
  bind.Value("size", size_, size_);
  bind.Value("fade", fade_, fade_);
  bind.Value("spin", spin_, spin_);
  bind.Value("startColor", startColor_, startColor_);
  // Must follow "startColor", whose new value is the default here. Particles thus keep one color
  // unless the data names a second.
  bind.Value("endColor", endColor_, startColor_);
}

// Resetting the age also makes the burst happen again each time the object is enabled.
void SpaceParticles::OnEnabled() {
  particles_.clear();
  stopped_ = false;
  due_ = age_ = 0;
}

void SpaceParticles::Emit() {
  const Spot* spot = Spot::Of(Object());
  // The spread lies evenly around the angle: 90 with a spread of 40 gives 70 to 110 degrees.
  const float degrees = (angle_ + (Chance() - 0.5f) * spread_) * toRadians, speed = Among(speed_);
  const Vec3 start{(Chance() - 0.5f) * area_.x, (Chance() - 0.5f) * area_.y, 0};
  const Vec3 way{std::cos(degrees) * speed, std::sin(degrees) * speed, 0};
  const float yaw = spot ? spot->WorldYaw() : 0, scale = spot ? spot->WorldScale() : 1;
  const bool turns = spin_ != Vec2{};  // otherwise they stay upright
  // Place and speed are converted to the world once, so particles already in flight do not follow
  // the object. The least life of 0.01 keeps the division in Paint valid.
  particles_.push_back({spot ? spot->ToWorld(start) : start, Turned(way, yaw) * scale, 0, std::max(Among(life_), 0.01f),
                        turns ? Chance() * 360 : 0, Among(spin_)});
}

void SpaceParticles::OnStep() {
  const float step = Step();
  // True in the one step that passes the delay, which with a delay of 0 is the first.
  const bool begins = age_ <= delay_ && age_ + step > delay_;
  age_ += step;
  for (Particle& one : particles_) {
    one.age += step;
    one.speed.y += gravity_ * step;
    // Stops at zero, because a drag of 5 in a step of 0.25 would otherwise give -0.25 and reverse
    // the movement.
    one.speed = one.speed * std::max(0.0f, 1 - drag_ * step);
    one.place = one.place + one.speed * step;
    one.angle += one.spin * step;
  }
  std::erase_if(particles_, [](const Particle& one) { return one.age >= one.life; });
  // Comes after the movement, so that particles already in flight finish their life when no new
  // ones are due.
  if (stopped_ || age_ <= delay_) return;
  if (begins)
    for (std::int32_t i = 0; i < burst_; ++i) Emit();
  // The fraction is carried over. A rate of 20 with steps of 0.016 adds 0.32 each time, so the
  // fourth step reaches 1.28, emits one and keeps 0.28.
  for (due_ += rate_ * step; due_ >= 1; --due_) Emit();
}

void SpaceParticles::Paint(SpacePainter& painter) const {
  const Sprite* sprite = sprite_.Get();
  if (!sprite && !sprite_.Name().empty()) return;
  for (const Particle& one : particles_) {
    const float way = one.age / one.life;
    painter.Dot(sprite, one.place, Lerp(size_.x, size_.y, way), one.angle,
                (Lerp(startColor_, endColor_, way) * color).WithAlpha(Lerp(fade_.x, fade_.y, way)));
  }
}

}  // namespace engine

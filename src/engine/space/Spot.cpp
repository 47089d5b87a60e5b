/*
 * Converts between the coordinates of a spot and those of the world by following the chain of
 * spots above it. Nothing is stored, so a change to a parent takes effect at the next call.
 */
#include "engine/space/Spot.h"

#include <cmath>

#include "engine/Binding.h"

namespace engine {
namespace {

const Spot* Above(const Spot& spot) {
  // Starts at the parent object, because `Of` would otherwise return the spot itself.
  const SceneObject* parent = spot.Object().Parent();
  return parent ? Spot::Of(*parent) : nullptr;
}

}  // namespace

Vec3 Turned(Vec3 v, float yaw) {
  if (yaw == 0) return v;
  const float c = std::cos(yaw * toRadians), s = std::sin(yaw * toRadians);
  return {v.x * c - v.z * s, v.y, v.x * s + v.z * c};
}

void Spot::Bind(Binding& bind) {
  bind.Value("x", position.x, position.x);
  bind.Value("y", position.y, position.y);
  bind.Value("z", position.z, position.z);
  bind.Value("yaw", yaw, yaw);
  bind.Value("scale", scale, scale);
  bind.Value("roll", roll, roll);
  bind.Value("alpha", alpha, alpha);
  bind.Value("tint", tint, tint);
  bind.Value("additive", additive, additive);
  bind.Value("whole", whole, whole);
  bind.Value("order", order, order);
}

Spot* Spot::Of(const SceneObject& object) { return object.GetInParents<Spot>(); }

Vec3 Spot::ToWorld(Vec3 own) const {
  // Scales, turns, then moves, from the innermost spot outwards. With x = 2, yaw 90 and scale 2,
  // the point (1, 0, 0) becomes (2, 0, 2).
  for (const Spot* spot = this; spot; spot = Above(*spot)) own = spot->position + Turned(own * spot->scale, spot->yaw);
  return own;
}

void Spot::SetWorldPosition(Vec3 point) {
  const Spot* above = Above(*this);
  position = above ? above->FromWorld(point) : point;
}

Vec3 Spot::FromWorld(Vec3 point) const {
  const Spot* above = Above(*this);
  // Undoes the outer spots first, the reverse of `ToWorld`.
  if (above) point = above->FromWorld(point);
  const Vec3 own = Turned(point - position, -yaw);
  // A scale of 0 can't be undone and gives the origin.
  return scale == 0 ? Vec3{} : own * (1 / scale);
}

float Spot::WorldYaw() const {
  const Spot* above = Above(*this);
  return above ? above->WorldYaw() + yaw : yaw;
}

void Spot::SetWorldYaw(float degrees) {
  const Spot* above = Above(*this);
  yaw = above ? degrees - above->WorldYaw() : degrees;
}

float Spot::WorldScale() const {
  const Spot* above = Above(*this);
  return above ? above->WorldScale() * scale : scale;
}

float Spot::YawBetween(Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  // A target straight above or below has no direction and gives 0.
  return way.x == 0 && way.z == 0 ? 0 : std::atan2(way.z, way.x) / toRadians;
}

void Spot::Face(Vec3 worldPoint) { SetWorldYaw(YawBetween(WorldPosition(), worldPoint)); }

void Spot::PointAt(Vec3 worldPoint) {
  const Vec3 way = worldPoint - WorldPosition();
  Face(worldPoint);
  // The horizontal distance is never negative, so the tilt stays between -90 and 90: 3 across and
  // 3 up give 45.
  roll = std::atan2(way.y, std::hypot(way.x, way.z)) / toRadians;
}

}  // namespace engine

/*
 * Turns world points into places in a picture or in pixels and back, and picks the camera that
 * counts for a part of the scene. Conversions run through Look(), which builds a new Projection
 * each time from the Spot, the camera's fields and the picture size, so nothing has to be
 * refreshed after a change. Enabled cameras enter themselves in one shared list, which Foremost
 * searches.
 */
#include "engine/space/Camera.h"

#include <cmath>
#include <numbers>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/scene/Scene.h"
#include "engine/space/SpaceView.h"
#include "engine/ui/Canvas.h"

namespace engine {
namespace {

float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

std::vector<Camera*> active;  // newest last

}  // namespace

Vec3 Projection::ToPicture(Vec3 point) const {
  const Vec3 way = point - eye;
  const float distance = Dot(way, forward);
  const float unit = HeightOfUnit(distance);
  return {0.5f + Dot(way, right) * unit / aspect, 0.5f + Dot(way, up) * unit, distance};
}

Vec3 Projection::ToWorld(Vec3 picture) const {
  const float unit = HeightOfUnit(picture.z);
  return eye + right * ((picture.x - 0.5f) * aspect / unit) + up * ((picture.y - 0.5f) / unit) + forward * picture.z;
}

void Camera::Bind(Binding& bind) {
  bind.Value("pitch", pitch, pitch);
  bind.Value("fieldOfView", fieldOfView, fieldOfView);
  bind.Value("leastAspect", leastAspect, leastAspect);
  bind.Value("orthographicSize", orthographicSize, orthographicSize);
  bind.Value("order", order, order);
  // Bits are only cleared here, so binding again does not bring a hidden layer back.
  std::vector<std::string> hidden;
  bind.Value("hiddenLayers", hidden);
  for (const std::string& name : hidden)
    if (const int layer = Layers::Named(name); layer >= 0) layers &= ~(1u << layer);
}

// The list holds bare pointers, so OnDisabled must run before the camera is destroyed. Enabling
// again moves a camera to the end, where it wins ties.
void Camera::OnEnabled() { active.push_back(this); }
void Camera::OnDisabled() { std::erase(active, this); }

Camera* Camera::Foremost(const SceneObject& world) {
  Camera* best = nullptr;
  for (Camera* camera : active)
    if ((!best || camera->order >= best->order) && camera->Object().IsInside(world)) best = camera;
  return best;
}

Vec3 Camera::Position() const {
  const Spot* spot = Spot::Of(Object());
  return spot ? spot->WorldPosition() : Vec3{};
}

Vec2 Camera::PixelSize() const {
  const SpaceView* view = SpaceView::Of(Object());
  const Canvas* canvas = view ? Canvas::Of(Object()) : nullptr;
  return canvas ? canvas->ToPixels(view->Object().Size()) : Driver::Current().GetDisplay().Size();
}

Projection Camera::Look() const {
  const Spot* spot = Spot::Of(Object());
  const float yaw = spot ? spot->WorldYaw() : 0;
  const float up = pitch * std::numbers::pi_v<float> / 180;
  const Vec2 size = PixelSize();
  Projection look;
  look.right = Turned({1, 0, 0}, yaw);
  // Both vectors tilt together and stay perpendicular: a pitch of 90 gives forward {0, 1, 0} and
  // up {0, 0, -1} before the yaw.
  look.forward = Turned({0, std::sin(up), std::cos(up)}, yaw);
  look.up = Turned({0, std::cos(up), -std::sin(up)}, yaw);
  look.eye = Position() + look.right * shake.x + look.up * shake.y + look.forward * shake.z;
  look.aspect = size.y > 0 && size.x > 0 ? size.x / size.y : 1;
  look.isFlat = orthographicSize > 0;
  // An orthographicSize of 5 gives a zoom of 0.2, so a unit takes a tenth of the height. The clamp
  // keeps the tangent above zero and finite.
  look.zoom = look.isFlat ? 1 / orthographicSize
                          : 1 / std::tan(std::clamp(fieldOfView, 1.0f, 170.0f) * std::numbers::pi_v<float> / 360);
  // With leastAspect 1.5 and an aspect of 0.75 the zoom halves, which shows twice the height and
  // the same width as at 1.5.
  if (look.aspect < leastAspect) look.zoom *= look.aspect / leastAspect;
  return look;
}

Vec3 Camera::WorldToViewportPoint(Vec3 point) const { return Look().ToPicture(point); }
Vec3 Camera::ViewportToWorldPoint(Vec3 point) const { return Look().ToWorld(point); }

Vec3 Camera::WorldToScreenPoint(Vec3 point) const {
  const Vec3 seen = WorldToViewportPoint(point);
  const Vec2 size = PixelSize();
  return {seen.x * size.x, seen.y * size.y, seen.z};
}

Vec3 Camera::ScreenToWorldPoint(Vec3 point) const {
  const Vec2 size = PixelSize();
  return ViewportToWorldPoint({size.x > 0 ? point.x / size.x : 0, size.y > 0 ? point.y / size.y : 0, point.z});
}

Ray Camera::ScreenPointToRay(Vec2 point) const {
  // Two depths under the same pixel give the direction, with or without perspective. They lie one
  // unit apart along forward, so the length to divide by is not zero.
  const Vec3 near = ScreenToWorldPoint({point.x, point.y, Projection::nearest});
  const Vec3 way = ScreenToWorldPoint({point.x, point.y, Projection::nearest + 1}) - near;
  return {near, way * (1 / std::sqrt(Dot(way, way)))};
}

// --- layers ---

int Layers::Named(std::string_view name) {
  constexpr std::pair<std::string_view, int> names[] = {{"Default", 0},
                                                        {"UI", 5},
                                                        {"Rift", Rift},
                                                        {"ActionCameraHidden", ActionCameraHidden},
                                                        {"RiftEffects", RiftEffects}};
  for (const auto& [known, layer] : names)
    if (known == name) return layer;
  return -1;
}

}  // namespace engine

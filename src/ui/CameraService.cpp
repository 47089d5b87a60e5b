#include "ui/CameraService.h"

#include "engine/Driver.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Spot.h"
#include "foundation/Random.h"

namespace corvane {

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

void CameraService::EnableCamera(bool enable) {
  if (camera_ && !LockEnabled) camera_->Object().SetActive(enable);
}

Vec3 CameraService::WorldToViewportPoint(Vec3 point) const {
  return camera_ ? camera_->WorldToViewportPoint(point) : point;
}
Vec3 CameraService::WorldToScreenPoint(Vec3 point) const {
  return camera_ ? camera_->WorldToScreenPoint(point) : point;
}
Vec3 CameraService::ViewportToWorldPoint(Vec3 point) const {
  return camera_ ? camera_->ViewportToWorldPoint(point) : point;
}
Vec3 CameraService::ScreenToWorldPoint(Vec3 point) const {
  return camera_ ? camera_->ScreenToWorldPoint(point) : point;
}
Vec3 CameraService::ScreenToViewportPoint(Vec3 point) const {
  const Vec2 size = camera_ ? camera_->PixelSize() : Vec2();
  return size.x > 0 && size.y > 0 ? Vec3{point.x / size.x, point.y / size.y, point.z} : point;
}
engine::Ray CameraService::ScreenPointToRay(Vec3 point) const {
  return camera_ ? camera_->ScreenPointToRay({point.x, point.y}) : engine::Ray();
}

void CameraService::SetPosition(Vec3 point) {
  if (engine::Spot* spot = camera_ ? engine::Spot::Of(camera_->Object()) : nullptr) spot->SetWorldPosition(point);
}
Vec3 CameraService::GetPosition() const { return camera_ ? camera_->Position() : Vec3(); }

void CameraService::SetRotation(float yaw, float pitch) {
  if (!camera_) return;
  camera_->pitch = pitch;
  if (engine::Spot* spot = engine::Spot::Of(camera_->Object())) spot->SetWorldYaw(yaw);
}

void CameraService::SetFOV(float degrees) {
  if (camera_) camera_->fieldOfView = degrees;
}
void CameraService::SetOrthographicSize(float size) {
  if (camera_) camera_->orthographicSize = size;
}
float CameraService::GetOrthographicSize() const { return camera_ ? camera_->orthographicSize : 1; }

std::int32_t CameraService::GetPixelWidth() const {
  return camera_ ? static_cast<std::int32_t>(camera_->PixelSize().x) : 0;
}
std::int32_t CameraService::GetPixelHeight() const {
  return camera_ ? static_cast<std::int32_t>(camera_->PixelSize().y) : 0;
}

void CameraService::LookAtBoard() {
  SetPosition({0, 0, -400});
  SetRotation(0, 0);
  SetFOV(60);
}

// --- shaking ---

namespace {

/// Returns -1 to 1. All cameras that shake in the same frame get the same value.
Vec2 ShakeOfThisFrame() {
  static std::uint64_t frame = ~std::uint64_t{0};
  static Vec2 shake;
  if (std::exchange(frame, engine::Driver::Current().Frame()) == frame) return shake;
  const auto roll = [] { return static_cast<float>(Random::Between(-1000, 1000)) / 1000; };
  return shake = {roll(), roll()};
}

}  // namespace

void CameraShake::ShakeCamera(Camera& camera, float intensity, float duration) {
  auto& shake = camera.Object().Add<CameraShake>();
  shake.intensity = intensity;
  shake.duration = shake.timeRemaining_ = duration;
}

void CameraShake::OnStep() {
  auto* camera = Object().Get<Camera>();
  if (!camera || timeRemaining_ <= 0) {
    if (camera) camera->shake = {};
    return Object().Remove(*this);
  }
  const Vec2 way = ShakeOfThisFrame() * intensity;
  camera->shake = {way.x, way.y, 0};
  timeRemaining_ -= static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
}

}  // namespace corvane

#pragma once

#include "engine/space/Camera.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

/// The main camera for everybody who does not hold it: the map's and the boards'. Safe without one: points stay as they
/// are.
class CameraService final : public IService {
 public:
  bool LockEnabled = false;  ///< while set, `EnableCamera` changes nothing

  void SetMainCamera(engine::Camera* camera) { camera_ = camera; }
  void EnableCamera(bool enable);
  bool HasCamera() const { return camera_.Get() != nullptr; }
  bool IsMainCamera(const engine::Camera* camera) const { return camera_.Get() == camera; }

  engine::Vec3 WorldToViewportPoint(engine::Vec3 point) const;
  engine::Vec3 WorldToScreenPoint(engine::Vec3 point) const;
  engine::Vec3 ViewportToWorldPoint(engine::Vec3 point) const;
  engine::Vec3 ScreenToViewportPoint(engine::Vec3 point) const;
  engine::Vec3 ScreenToWorldPoint(engine::Vec3 point) const;
  engine::Ray ScreenPointToRay(engine::Vec3 point) const;
  void SetPosition(engine::Vec3 point);
  engine::Vec3 GetPosition() const;
  void SetRotation(float yaw, float pitch);  ///< degrees, as those of `Spot` and `Camera`; at 0 it looks ahead
  void SetFOV(float degrees);
  void SetOrthographicSize(float size);
  float GetOrthographicSize() const;
  std::int32_t GetPixelWidth() const;
  std::int32_t GetPixelHeight() const;
  /// As every board begins: from afar, straight on.
  void LookAtBoard();

  void OnDestroy() override { camera_ = nullptr; }
  void OnLogout() override {}

 private:
  engine::Ref<engine::Camera> camera_;
};

/// Lets the map's camera fly to a place.
struct CameraMoveToMessage : EventManagerEvent {
  CameraMoveToMessage(engine::Vec2 point, float time, float zoomSize = -1)
      : point(point), time(time), zoomSize(zoomSize) {}
  engine::Vec2 point;
  float time;
  float zoomSize;  ///< -1 keeps what the player has chosen
};

/// Shakes a camera for a while, also in slowed time. All that shake in one frame do it alike.
class CameraShake final : public engine::Component {
 public:
  static void ShakeCamera(engine::Camera& camera, float intensity, float duration);
  void OnStep() override;

  float duration = 1;
  float intensity = 1;

 private:
  float timeRemaining_ = 0;
};

}  // namespace corvane

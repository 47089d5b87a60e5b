#pragma once

#include "engine/space/Camera.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

/// Access to the main camera of the map and other boards. Without a camera, points are returned unchanged.
class CameraService final : public IService {
 public:
  bool LockEnabled = false;  ///< while true, `EnableCamera` does nothing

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
  void SetRotation(float yaw, float pitch);  ///< degrees like those of `Spot` and `Camera`; 0 looks straight ahead
  void SetFOV(float degrees);
  void SetOrthographicSize(float size);
  float GetOrthographicSize() const;
  std::int32_t GetPixelWidth() const;
  std::int32_t GetPixelHeight() const;
  /// Restores the initial view of a board: distant and straight.
  void LookAtBoard();

  void OnDestroy() override { camera_ = nullptr; }
  void OnLogout() override {}

 private:
  engine::Ref<engine::Camera> camera_;
};

/// Moves the map's camera to a place.
struct CameraMoveToMessage : EventManagerEvent {
  CameraMoveToMessage(engine::Vec2 point, float time, float zoomSize = -1)
      : point(point), time(time), zoomSize(zoomSize) {}
  engine::Vec2 point;
  float time;
  float zoomSize;  ///< -1 keeps the player's zoom
};

/// Shakes a camera for some time, independent of the time scale. All cameras that shake in the same frame move alike.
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

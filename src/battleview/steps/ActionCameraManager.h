#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/QxGukey.h"

namespace engine {
class Camera;
class Spot;
}  // namespace engine

namespace corvane {

/// A camera for close-ups. It moves between two objects of its template:
/// ```
/// { "name": "forwardFace", "components": { "Spot": {}, "ActionCameraAdapter": { "seconds": 1.2, "pitch": [-4, -8] } },
///   "children": [ { "name": "from", "components": { "Spot": { "x": 3, "y": 1.4, "z": -4, "yaw": 20 } } },
///                 { "name": "to", "components": { "Spot": { "x": 2, "y": 1.6, "z": -3, "yaw": 30 } } },
///                 { "name": "camera", "components": { "Spot": {}, "Camera": { "order": 1 } } } ] }
/// ```
class ActionCameraAdapter : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override;

  const std::string& Ident() const { return Object().Name(); }
  /// Moves to a figure, with its own direction or that of the figure.
  void PlaceAt(const engine::Spot& figure, bool matchFacing);
  /// True if a figure at this position will be completely visible at the end.
  bool WillSee(engine::Vec3 feet);
  /// Moves aside, and zooms out if necessary, until both figures will be completely visible.
  void MakeRoomFor(engine::Vec3 attacker, engine::Vec3 target);

 private:
  void Go(float seconds);

  engine::Ref<engine::Spot> from_, to_;
  engine::Ref<engine::Camera> camera_;
  float seconds_ = 1, age_ = 0;
  float widening_ = 0;  // of its field of view
  engine::Vec2 pitch_, fieldOfView_{40, 40};
};

/// A running close-up.
class CameraSequence {
 public:
  virtual ~CameraSequence() = default;
  virtual bool complete() const = 0;  ///< true when everything is restored
};

/// The cameras for close-ups of attacks.
class ActionCameraManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDestroyed() override;

  /// Starts a close-up and ends the previous one. Unknown names give an empty one.
  std::shared_ptr<const CameraSequence> playSequence(const QxGukey& attacker, const QxGukey& target,
                                                     std::span<const QxGukey> otherTargets, std::string_view name);
  /// True if another close-up has started since.
  bool HasFollowed(const CameraSequence* shot) const;
  /// Unknown and empty names activate the stage's own camera.
  void activateCamera(std::string_view ident);

 private:
  class Shot;
  void PlaceOnCharacter(std::string_view ident, const QxGukey& unit, bool matchFacing);

  std::map<std::string, engine::Ref<ActionCameraAdapter>, std::less<>> cameras_;
  engine::Ref<ActionCameraAdapter> current_;
  std::shared_ptr<Shot> shot_;
};

}  // namespace corvane

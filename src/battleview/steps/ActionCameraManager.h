#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// A shot that is being played; complete when its last step has ended.
class CameraSequence {
 public:
  virtual ~CameraSequence() = default;
  virtual bool complete() const = 0;
};

/// The cameras of the short shots in which attacks are shown.
class ActionCameraManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDestroyed() override;

  /// Ends the shot before, with all that it has changed. An unknown name gives an empty one.
  std::shared_ptr<const CameraSequence> playSequence(const QxGukey& attacker, const QxGukey& target,
                                                     std::span<const QxGukey> otherTargets, std::string_view name);
  /// An unknown one, such as the empty name, leads back to the stage's own camera.
  void activateCamera(std::string_view ident);
  void deactivateCamera();

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace corvane

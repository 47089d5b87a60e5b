#pragma once

#include "engine/Binding.h"
#include "engine/Routine.h"
#include "engine/space/Spot.h"

namespace engine {
class Camera;
class SpaceLight;
}  // namespace engine

namespace corvane {

/// Dims a light of the stage during dramatic effects. Add it to the light or a parent.
class LightDimmerAdapter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "reactToDimming", "dimIntensity"
  void OnCreated() override;

 private:
  engine::Routine Fade(bool dim);

  engine::Ref<engine::SpaceLight> targetLight_;
  bool reactToDimming_ = true;
  float dimIntensity_ = 0, defaultIntensity_ = 1;
  engine::RoutineHandle currentRoutine_;
};

/// The root of a stage. Moves the camera in when the stage opens.
class CombatEnvironment final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "away" is the distance of its starting point; "seconds"
  void PlayCameraAnimation(engine::Camera& camera);

 private:
  engine::Routine Come(engine::Ref<engine::Spot> camera);

  engine::Vec2 away_;  // up and away from the viewed point
  float seconds_ = 0;
};

/// Turns the stage's camera a little when the player drags sideways.
class StageCamInputHandler final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "dragSpeed", "maxRotCW", "maxRotCCW"
  void OnStep() override;

  void SetStageCenterPoint(engine::Vec3 point) { lookAtPoint_ = point; }
  void SetAllowDrag(bool allow);

 private:
  float dragSpeed_ = 50;  ///< degrees for the whole width of the display
  float maxRotCW_ = 5, maxRotCCW_ = 5;
  float currentRot_ = 0;
  bool allowDrag_ = false, isDragging_ = false;
  engine::Vec2 prevDragPos_;
  engine::Vec3 lookAtPoint_;
};

}  // namespace corvane

#pragma once

#include "engine/Binding.h"
#include "engine/Routine.h"
#include "engine/space/Spot.h"

namespace engine {
class Camera;
class SpaceLight;
}  // namespace engine

namespace corvane {

/// Goes down while a dramatic effect plays. Belongs on a light of the stage, or above one.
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

/// On top of a stage: how its camera comes when the stage opens.
class CombatEnvironment final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "away": where it comes from, beside its place; "seconds"
  void PlayCameraAnimation(engine::Camera& camera);

 private:
  engine::Routine Come(engine::Ref<engine::Spot> camera);

  engine::Vec2 away_;  // upwards, and back from what it sees
  float seconds_ = 0;
};

/// A drag to the side lets the stage's camera look a little around the middle.
class StageCamInputHandler final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "dragSpeed", "maxRotCW", "maxRotCCW"
  void OnStep() override;

  void SetStageCenterPoint(engine::Vec3 point) { lookAtPoint_ = point; }
  void SetAllowDrag(bool allow);

 private:
  float dragSpeed_ = 50;  ///< degrees for the display's whole width
  float maxRotCW_ = 5, maxRotCCW_ = 5;
  float currentRot_ = 0;
  bool allowDrag_ = false, isDragging_ = false;
  engine::Vec2 prevDragPos_;
  engine::Vec3 lookAtPoint_;
};

}  // namespace corvane

/*
 * Gives the stage its light and camera movement: a fade of a light on dimming events, a camera
 * approach, and a limited camera turn by dragging. The first two run as routines that advance once
 * per frame by the driver's clock, while dragging is read in OnStep and works only after
 * SetAllowDrag(true).
 */
#include "battleview/stage/SceneEffects.h"

#include <algorithm>

#include "battleview/stage/events.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/input/Input.h"
#include "engine/space/Camera.h"
#include "engine/space/SpaceView.h"

namespace corvane {

// --- light ---

void LightDimmerAdapter::Bind(engine::Binding& bind) {
  bind.Value("reactToDimming", reactToDimming_, reactToDimming_);
  bind.Value("dimIntensity", dimIntensity_, dimIntensity_);
}

void LightDimmerAdapter::OnCreated() {
  targetLight_ = Object().GetInChildren<engine::SpaceLight>();
  if (!targetLight_) return;
  defaultIntensity_ = targetLight_->intensity;
  Listen<DimLightsEvent>([this](const auto& message) {
    if (!reactToDimming_) return;
    // Two fades at once would both write the intensity, so the running one is stopped first.
    currentRoutine_.Stop();
    currentRoutine_ = Run(Fade(message.dim));
  });
}

// Blends between the two fixed intensities and ends early if the light is already there. With 1
// and 0, dimming reaches 0.5 after 0.075 seconds.
engine::Routine LightDimmerAdapter::Fade(bool dim) {
  constexpr double length = 0.15;
  const double begin = engine::Driver::Current().Time();
  const float from = dim ? defaultIntensity_ : dimIntensity_, to = dim ? dimIntensity_ : defaultIntensity_;
  while (dim ? targetLight_->intensity > to : targetLight_->intensity < to) {
    const auto way = static_cast<float>((engine::Driver::Current().Time() - begin) / length);
    if (way >= 1) break;
    targetLight_->intensity = engine::Lerp(from, to, way);
    co_await engine::NextFrame();
  }
  targetLight_->intensity = to;
}

// --- camera ---

void CombatEnvironment::Bind(engine::Binding& bind) {
  bind.Value("away", away_, away_);
  bind.Value("seconds", seconds_, seconds_);
}

void CombatEnvironment::PlayCameraAnimation(engine::Camera& camera) {
  if (seconds_ > 0) Run(Come(&camera.Object().GetOrAdd<engine::Spot>()));
}

engine::Routine CombatEnvironment::Come(engine::Ref<engine::Spot> camera) {
  const engine::Vec3 place = camera->position;
  const double begin = engine::Driver::Current().Time();
  for (float part = 0; part < 1;) {
    part = std::min(static_cast<float>(engine::Driver::Current().Time() - begin) / seconds_, 1.0f);
    // The remaining distance shrinks with the cube, so the camera starts fast and settles gently.
    // With 2 seconds, an eighth is left after 1 second, and at part 1 nothing, so it ends exactly
    // at its place.
    const float left = (1 - part) * (1 - part) * (1 - part);
    camera->position = place + engine::Vec3{0, away_.x * left, -away_.y * left};
    co_await engine::NextFrame();
  }
}

void StageCamInputHandler::Bind(engine::Binding& bind) {
  bind.Value("dragSpeed", dragSpeed_, dragSpeed_);
  bind.Value("maxRotCW", maxRotCW_, maxRotCW_);
  bind.Value("maxRotCCW", maxRotCCW_, maxRotCCW_);
}

void StageCamInputHandler::SetAllowDrag(bool allow) {
  allowDrag_ = allow;
  isDragging_ &= allow;
}

void StageCamInputHandler::OnStep() {
  if (!allowDrag_) return;
  const engine::Input& input = engine::Input::Current();
  const engine::Vec2 pointer = input.PointerPosition();
  const bool isDown = input.PointerCount() > 0;
  // The first frame of a touch only stores the position; otherwise the camera would jump by the
  // distance from the previous touch.
  if (!isDown || !std::exchange(isDragging_, isDown)) {
    isDragging_ = isDown;
    prevDragPos_ = pointer;
    return;
  }
  const float width = std::max(engine::Driver::Current().GetDisplay().Size().x, 1.0f);
  // With a dragSpeed of 50, a drag over a tenth of the width asks for 5 degrees.
  const float wanted = currentRot_ + (pointer.x - prevDragPos_.x) / width * dragSpeed_;
  const float turn = std::clamp(wanted, -maxRotCCW_, maxRotCW_) - currentRot_;
  if (turn == 0) return;  // remember the distance beyond the limit, which must be dragged back first
  auto& spot = Object().GetOrAdd<engine::Spot>();
  // Position and yaw turn by the same angle, so the centre point keeps its place in the view.
  spot.SetWorldPosition(lookAtPoint_ + engine::Turned(spot.WorldPosition() - lookAtPoint_, -turn));
  spot.SetWorldYaw(spot.WorldYaw() - turn);
  prevDragPos_ = pointer;
  currentRot_ += turn;
}

}  // namespace corvane

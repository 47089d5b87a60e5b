#pragma once

#include <array>
#include <deque>
#include <string>
#include <utility>

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"
#include "foundation/EventManager.h"

namespace corvane {

class ScreenController;
struct CameraMoveToMessage;

/// Moves the main camera over a board. One finger drags, two fingers or the mouse wheel zoom, and `CameraMoveToMessage`
/// moves it to a place. The camera stays within limits. Each screen restores the player's last position.
class WorldMapInputHandler : public engine::Component, public engine::DragListener, public engine::WheelListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStep() override;

  void OnDragPossible(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnWheel(const engine::PointerEvent& event) override;

 private:
  enum class Mode : std::int32_t { Idle, Pinch, Drag, Glide, MoveTo };
  enum Edge : std::int32_t { Top = 1, Left = 2, Right = 4, Bottom = 8, TooWide = 16, TooHigh = 32 };

  void ChangeInputMode(Mode mode);
  void Enter(Mode mode);
  void HandleDrag();
  void HandleGlide();
  void HandlePinch();
  void HandleMoveTo();
  void HandleWheel();
  void OnCameraMoveTo(const CameraMoveToMessage& message);

  /// Returns the nearest position at which a camera of this size sees only the board, and the edges that limit it.
  std::pair<engine::Vec3, std::int32_t> Fitted(engine::Vec3 position, float size) const;
  std::int32_t CheckBounds();
  engine::Vec2 ViewSize(float size) const;

  /// Returns the beginning of the keys that store the player's last position.
  std::string PreferencesOf(const ScreenController& screen) const;

  std::string ownerScreen_;
  std::string preferences_;  // boards need a new name when their limits change
  float panSpeed_ = 1;
  float maxZoom_ = 360, minZoom_ = 120, startZoom_ = 300;  // half of the visible height
  float pinchZoomSpeed_ = 0.8f, maxZoomTransformSpeed_ = 1;
  float decelFactor_ = 1, maxDecelTime_ = 0.4f;
  engine::Vec2 boundsCenter_, boundsSize_;

  Mode mode_ = Mode::Idle;
  engine::Vec3 startPos_;  // at the start of a drag or pinch
  engine::Vec2 panOrigin_;
  float pinchStartSize_ = 0;
  engine::Vec3 transformPerZoomStep_;
  std::array<std::pair<int, engine::Vec2>, 2> pinchFingers_;  // with their numbers
  std::deque<engine::Vec3> velocityHistory_;
  engine::Vec3 avgVelocity_;
  float decelTime_ = 0;
  struct {
    engine::Vec3 from, to;
    float fromSize = 0, toSize = 0;
    float time = 0, elapsed = 0;
  } move_;
  struct {
    float size = 0;       // target size; 0 if there is no movement
    engine::Vec2 pixels;  // point that stays under the pointer
  } wheel_;

  float prevSize_ = 0, userSetSize_ = 0;
  engine::Vec3 prevPos_;
  Subscription moveTo_;
};

}  // namespace corvane

#pragma once

#include <vector>

#include "engine/Binding.h"

namespace corvane {

/// A board as the main camera sees it from above: lets its part "content" follow the camera. What lies in the content
/// stands in the world where its own place says, in units from the middle.
class WorldPlane : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Follow(); }
  void OnLateStep() override { Follow(); }

  /// Where an object of a board stands in the world; 0, 0 when it lies on none.
  static engine::Vec2 PositionOf(const engine::SceneObject& object);
  /// Grows whenever the board has moved beneath the screen.
  std::uint32_t Moves() const { return moves_; }

 private:
  struct View {
    engine::Vec2 camera, canvas;
    float size = 0;  // half the height that the camera sees
    bool operator==(const View&) const = default;
  };
  void Follow();

  engine::Ref<engine::SceneObject> content;
  std::vector<engine::Ref<class ParallaxLayer>> layers_;
  View shown_;
  std::uint32_t moves_ = 0;
};

/// Keeps names that stand in the world out of the edges, which belong to the buttons: they fade on their way there.
class FadesAtEdges : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override { seen_ = 0; }
  void OnLateStep() override;

 private:
  float left_ = 0, right_ = 0, top_ = 0, bottom_ = 0;  // how much belongs to the buttons
  engine::Ref<WorldPlane> plane_;
  std::uint32_t seen_ = 0;  // which of the board's moves
};

/// Lies nearer or farther than the board, and so moves more or less than it when the camera does.
class ParallaxLayer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override { bind.Value("nearness", nearness, 1); }
  float nearness = 1;  ///< 0: as far as the sky, 1: on the board
};

/// Floats about its place for ever, or drifts along and comes in again at the other side. It moves only every other
/// step, which nobody sees and which leaves the steps between without a new picture.
class Floating : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

 private:
  engine::Vec2 reach_;  // to either side of its place
  float period_ = 6;    // seconds there and back
  float drift_ = 0;     // units a second to the right
  float within_ = 0;    // how far it drifts to either side of the middle
  float phase_ = 0;     // of the period, 0 to 1
  engine::Vec2 place_;
};

}  // namespace corvane

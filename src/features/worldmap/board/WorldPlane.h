#pragma once

#include <vector>

#include "engine/Binding.h"

namespace corvane {

/// A board seen from above by the main camera. Moves its part "content" with the camera. Objects in it have world
/// positions relative to the centre.
class WorldPlane : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Follow(); }
  void OnLateStep() override { Follow(); }

  /// Returns the world position of an object on a board, or (0, 0).
  static engine::Vec2 PositionOf(const engine::SceneObject& object);
  /// Increases with each movement of the board.
  std::uint32_t Moves() const { return moves_; }

 private:
  struct View {
    engine::Vec2 camera, canvas;
    float size = 0;  // half of the visible height
    bool operator==(const View&) const = default;
  };
  void Follow();

  engine::Ref<engine::SceneObject> content;
  std::vector<engine::Ref<class ParallaxLayer>> layers_;
  View shown_;
  std::uint32_t moves_ = 0;
};

/// Widths of the areas at the edges of the display that buttons cover.
struct ButtonAreas {
  float left = 172, right = 250, top = 92, bottom = 116;
  /// Returns how far an object on a board reaches into them, at most 0 if it is free.
  float Reached(const engine::SceneObject& object) const;
};

/// Fades names near the edges of the display, where buttons are.
class FadesAtEdges : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override { seen_ = 0; }
  void OnLateStep() override;

 private:
  ButtonAreas buttons_;
  engine::Ref<WorldPlane> plane_;
  std::uint32_t seen_ = 0;  // last processed movement of the board
};

/// Moves more or less than the board when the camera moves, because it is nearer or further away.
class ParallaxLayer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override { bind.Value("nearness", nearness, 1); }
  float nearness = 1;  ///< 0 is the distance of the sky, 1 that of the board
};

/// Moves endlessly around its place, or drifts and returns on the other side. Updated in every other step, which is not
/// noticeable and halves the drawing.
class Floating : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

 private:
  engine::Vec2 reach_;  // distance on both sides of its place
  float period_ = 6;    // seconds for a complete movement
  float drift_ = 0;     // units per second to the right
  float within_ = 0;    // distance from the centre at which it returns on the other side
  float phase_ = 0;     // initial phase from 0 to 1
  engine::Vec2 place_;
};

}  // namespace corvane

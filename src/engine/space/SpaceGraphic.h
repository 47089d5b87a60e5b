#pragma once

#include <optional>

#include "engine/drawing/Sprite.h"
#include "engine/space/Spot.h"

namespace engine {

class SpacePainter;

/// Something that can be seen at its object's Spot. It stands upright and faces the viewer, mirrored when it looks to
/// the left.
class SpaceGraphic : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "sortingOrder", "lit", "color"

  std::int32_t sortingOrder = 0;  ///< before depth
  bool lit = false;               ///< stage and figures obey the lights, effects do not
  Color color{};

  /// Hands its triangles to the painter, in its own units: x to where it looks, y up, from the spot.
  virtual void Paint(SpacePainter& painter) const = 0;
  /// What can be tapped of it, in the same units.
  virtual std::optional<Rect> Box() const { return std::nullopt; }
};

/// A sprite in space. With `flat` it lies on the ground, as stages need it; with `life` it is an effect that grows,
/// turns and fades while that many seconds pass, again and again with `loop`, and shows nothing afterwards.
class SpaceImage : public SpaceGraphic {
 public:
  /// "sprite", "size", "pivot", "flat", "life", "loop", "delay", "grow" (from, to), "fade" (from, to), "spin"
  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  std::optional<Rect> Box() const override;

  void SetSprite(std::string_view sheetAndName);
  Vec2 size{1, 1};
  Vec2 pivot{0.5f, 0};  ///< the part of the sprite that stands at the spot

 private:
  SpritePtr sprite_;
  std::string spriteName_;
  bool flat_ = false, loop_ = false;
  float life_ = 0, delay_ = 0, spin_ = 0, age_ = 0;
  Vec2 grow_{1, 1}, fade_{1, 1};
};

/// A band between two points of the world: a beam, an arrow, the trace of a projectile.
class SpaceLine : public SpaceGraphic {
 public:
  /// "startWidth", "endWidth", "startColor", "endColor", "texture", "trail" (seconds: it follows its spot instead)
  void Bind(Binding& bind) override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;

  void SetPoints(std::vector<Vec3> world) { points_ = std::move(world); }
  float startWidth = 0.1f, endWidth = 0.1f;
  Color startColor{}, endColor{};

 private:
  std::vector<Vec3> points_;
  std::vector<float> ages_;
  SpritePtr texture_;
  std::string textureName_;
  float trail_ = 0;
};

/// Small pictures that fly from the spot, for as long as the object is active.
class SpaceParticles : public SpaceGraphic {
 public:
  /// "sprite", "burst" (how many at once), "rate" (a second), "life", "speed", "angle", "spread" (degrees), "area",
  /// "gravity", "drag", "size" (from, to), "fade" (from, to), "startColor", "endColor", "spin"; of ranges (least, most)
  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;

  /// No more come; those that fly end by themselves.
  void Stop() { stopped_ = true; }
  std::size_t Count() const { return particles_.size(); }

 private:
  struct Particle {
    Vec3 place, speed;
    float age, life, angle, spin, size;
  };
  std::vector<Particle> particles_;
  bool stopped_ = false;
};

}  // namespace engine

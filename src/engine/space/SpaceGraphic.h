#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/space/Spot.h"

namespace engine {

class SpacePainter;

/// A sprite named "sheet/name" that is loaded when needed.
class LazySprite {
 public:
  void Bind(Binding& bind);  ///< "sprite"
  void Set(std::string sheetAndName);
  const std::string& Name() const { return name_; }
  /// Returns null while it is loading or if it has no name.
  const Sprite* Get() const;
  bool IsThere() const { return name_.empty() || Get(); }

 private:
  std::string name_;
  mutable SpritePtr sprite_;
  mutable unsigned generation_ = ~0u;
};

/// A visible component at its object's Spot. The picture stands upright and is mirrored if the object looks left.
class SpaceGraphic : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "sortingOrder", "lit", "color"

  std::int32_t sortingOrder = 0;  ///< takes precedence over depth; inside a `whole` spot it sorts the parts
  bool lit = false;               ///< true for the stage and its figures, false for effects
  Color color{};

  virtual void Paint(SpacePainter& painter) const = 0;
  /// Returns false while pictures are missing, and requests them.
  virtual bool HasPictures() const = 0;
  /// The area that reacts to taps, in units from its spot. x is the direction in which it looks, y points up.
  virtual std::optional<Rect> Box() const { return std::nullopt; }
};

/// A sprite in space:
/// ```
/// { "components": { "Spot": { "x": 2 }, "SpaceImage": { "sprite": "arena/rock", "size": [3, 2] } } }
/// ```
/// "flat" puts it on the ground. "sky" puts it behind everything; its size is then relative to the height of the
/// picture, and the pivot is at the horizon. "life" makes it an effect that grows, turns and fades for this many
/// seconds and then disappears, or repeats with "loop". "drift" moves it by this distance per second, and "sway" moves
/// it back and forth.
class SpaceImage : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;
  void OnEnabled() override { age_ = 0; }
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }
  std::optional<Rect> Box() const override;

  void SetSprite(std::string sheetAndName) { sprite_.Set(std::move(sheetAndName)); }
  Vec2 size{1, 1};
  Vec2 pivot{0.5f, 0};  ///< the point of the sprite at the spot, as a fraction from its lower left corner
  float angle = 0;      ///< degrees, around the pivot

 private:
  LazySprite sprite_;
  bool flat_ = false, sky_ = false, loop_ = false;
  float life_ = 0, delay_ = 0, spin_ = 0, age_ = 0;
  Vec2 grow_{1, 1}, fade_{1, 1}, drift_, sway_;
};

/// A strip between points of the world, for example a beam or an arrow. With "trail" it shows the path of its spot
/// during this many seconds.
class SpaceLine : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;  ///< "sprite", "startWidth", "endWidth", "startColor", "endColor", "trail"
  void OnEnabled() override {
    points_.clear();
    ages_.clear();
  }
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

  void SetPoints(std::vector<Vec3> world) { points_ = std::move(world); }
  float startWidth = 0.1f, endWidth = 0.1f;
  Color startColor{}, endColor{};

 private:
  std::vector<Vec3> points_;
  std::vector<float> ages_;
  LazySprite sprite_;
  float trail_ = 0;
};

/// Small pictures that fly away from the spot while the object is active. Pairs of numbers are a minimum and a maximum,
/// except in "size" and "fade", where they are the first and last value:
/// ```
/// { "Spot": {}, "SpaceParticles": { "sprite": "shape/glow", "burst": 12, "life": [0.3, 0.6], "speed": [1, 3],
///   "angle": 90, "spread": 60, "gravity": -4, "size": [0.3, 0], "fade": [1, 0], "startColor": "#FFCC55" } }
/// ```
class SpaceParticles : public SpaceGraphic {
 public:
  /// Also reads "rate" (per second), "delay", "area" (width and height of the starting area), "drag", "spin" and
  /// "endColor".
  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

  /// Stops new particles. Existing ones continue to their end.
  void Stop() { stopped_ = true; }
  std::size_t Count() const { return particles_.size(); }

 private:
  struct Particle {
    Vec3 place, speed;
    float age, life, angle, spin;
  };
  void Emit();

  std::vector<Particle> particles_;
  LazySprite sprite_;
  std::int32_t burst_ = 0;
  float rate_ = 0, delay_ = 0, angle_ = 90, spread_ = 360, gravity_ = 0, drag_ = 0;
  Vec2 life_{0.5f, 0.5f}, speed_{1, 1}, area_, size_{0.2f, 0.2f}, fade_{1, 0}, spin_;
  Color startColor_{}, endColor_{};
  float due_ = 0, age_ = 0;
  bool stopped_ = false;
};

}  // namespace engine

#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/space/Spot.h"

namespace engine {

class SpacePainter;

/// A sprite by "sheet/name", as soon as it is loaded.
class LazySprite {
 public:
  void Bind(Binding& bind);  ///< "sprite"
  void Set(std::string sheetAndName);
  const std::string& Name() const { return name_; }
  /// Null until then, and without a name.
  const Sprite* Get() const;
  bool IsThere() const { return name_.empty() || Get(); }

 private:
  std::string name_;
  mutable SpritePtr sprite_;
  mutable unsigned generation_ = ~0u;
};

/// Something that can be seen at its object's Spot. It stands upright and faces the viewer, mirrored when it looks to
/// the left.
class SpaceGraphic : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "sortingOrder", "lit", "color"

  std::int32_t sortingOrder = 0;  ///< before depth; within what is whole, among its parts
  bool lit = false;               ///< stage and figures obey the lights, effects do not
  Color color{};

  virtual void Paint(SpacePainter& painter) const = 0;
  /// False while some are missing, which are asked for.
  virtual bool HasPictures() const = 0;
  /// What can be tapped of it, in units from its spot: x to where it looks, y up.
  virtual std::optional<Rect> Box() const { return std::nullopt; }
};

/// A sprite in space.
/// ```
/// { "components": { "Spot": { "x": 2 }, "SpaceImage": { "sprite": "arena/rock", "size": [3, 2] } } }
/// ```
/// With "flat" it lies on the ground, as stages need it; with "sky" it is the far distance behind everything, where the
/// size counts in heights of the picture and the pivot lies at the horizon. With "life" it is an effect that grows,
/// turns and fades while that many seconds pass, again and again with "loop", and shows nothing afterwards. "drift"
/// moves it on by so much a second, and "sway" to and fro.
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
  Vec2 pivot{0.5f, 0};  ///< the part of the sprite that stands at the spot, from its lower left corner
  float angle = 0;      ///< degrees, about the pivot

 private:
  LazySprite sprite_;
  bool flat_ = false, sky_ = false, loop_ = false;
  float life_ = 0, delay_ = 0, spin_ = 0, age_ = 0;
  Vec2 grow_{1, 1}, fade_{1, 1}, drift_, sway_;
};

/// A band between points of the world: a beam, an arrow. With "trail" it is the trace that its spot has left in that
/// many seconds.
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

/// Small pictures that fly from the spot while the object is active. Two numbers are the least and the most, but for
/// "size" and "fade", which lead from the first to the second.
/// ```
/// { "Spot": {}, "SpaceParticles": { "sprite": "shape/glow", "burst": 12, "life": [0.3, 0.6], "speed": [1, 3],
///   "angle": 90, "spread": 60, "gravity": -4, "size": [0.3, 0], "fade": [1, 0], "startColor": "#FFCC55" } }
/// ```
class SpaceParticles : public SpaceGraphic {
 public:
  /// Also "rate" (a second), "delay", "area" (width and height of where they begin), "drag", "spin", "endColor".
  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override { return sprite_.IsThere(); }

  /// No more come; those that fly end by themselves.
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

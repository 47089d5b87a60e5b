#pragma once

#include <array>
#include <functional>
#include <span>

#include "engine/drawing/Sprite.h"
#include "engine/space/Camera.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Receives the shapes of the graphics in a space.
class SpacePainter {
 public:
  SpacePainter(Mesh& mesh, const Projection& look, Vec2 pixels) : mesh_(mesh), look_(look), pixels_(pixels) {}

  /// The transformation of the next graphic.
  struct Stand {
    Vec3 origin;
    float yaw = 0;
    float scale = 1;
    float roll = 0;
    Color tint{};
    bool additive = false;
  };
  /// Returns false if it is behind the viewer.
  bool Begin(const Stand& stand);

  // Null sprites draw a plain colour.

  /// Draws upright, in units of the graphic. x is the direction in which it looks, y points up. Corners are clockwise
  /// from the upper left.
  void Upright(const Sprite* sprite, const std::array<Vec2, 4>& corners, Color color);
  /// Draws on the ground. Before rotation, x points right and z away from the viewer.
  void Ground(const Sprite* sprite, Rect where, Color color);
  /// How a point of the ground changes: its height, the offset of its texture, and its colour.
  struct Ripple {
    float rise;
    Vec2 pull;
    Color color;
  };
  using Ripples = std::function<Ripple(Vec2 point)>;
  /// Draws on the ground like `Ground`, divided into `steps` by `steps` parts that can be changed.
  void Sheet(const Sprite* sprite, Rect where, int steps, const Ripples& ripples);
  /// Distorts what was already drawn there.
  void Bend(Rect where, int steps, const Ripples& ripples);
  /// Draws a small upright square around a world position. The size is in units of the graphic.
  void Dot(const Sprite* sprite, Vec3 world, float size, float degrees, Color color);
  /// Draws a strip through world positions with the width and colour at each.
  struct Joint {
    Vec3 point;
    float width;
    Color color;
  };
  void Band(const Sprite* sprite, std::span<const Joint> joints);
  /// Draws behind everything. `size` is relative to the height of the picture. `horizon` is the height of the horizon
  /// in the sprite.
  void Sky(const Sprite& sprite, Vec2 size, float horizon, Color color);

  /// Converts pixels from the upper left corner of the view to units of the graphic.
  Vec2 FromPixels(Vec2 at) const;

 private:
  Vec2 ToPixels(Vec3 picture) const { return {picture.x * pixels_.x, (1 - picture.y) * pixels_.y}; }
  Vec2 ToPixels(Vec2 own) const {
    const Vec2 turned =
        lean_ == Vec2{1, 0} ? own : Vec2{own.x * lean_.x - own.y * lean_.y, own.x * lean_.y + own.y * lean_.x};
    return {anchor_.x + turned.x * unit_ * side_, anchor_.y - turned.y * unit_};
  }
  void Shape(const Sprite* sprite, std::span<Vertex> corners, Color color);
  /// Returns where a point of the graphic appears in the picture. `z` is its distance.
  Vec3 Seen(Vec3 own) const { return look_.ToPicture(stand_.origin + Turned(own * stand_.scale, stand_.yaw)); }
  /// Draws a grid on the ground. `corner(part, own)` returns the texture coordinates and colour of a corner, and can
  /// lift the corner.
  template <class Corner>
  void Grid(const Texture* texture, Rect where, int steps, Corner corner);

  Mesh& mesh_;
  const Projection& look_;
  const Vec2 pixels_;
  Stand stand_;
  Vec2 anchor_;     // position of the spot in pixels
  float unit_ = 1;  // in pixels
  float side_ = 1;  // -1 if mirrored
  Vec2 lean_{1, 0};
};

}  // namespace engine

#pragma once

#include <array>
#include <functional>
#include <span>

#include "engine/drawing/Sprite.h"
#include "engine/space/Camera.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Where the graphics of a space hand over what they look like, one after another.
class SpacePainter {
 public:
  SpacePainter(Mesh& mesh, const Projection& look, Vec2 pixels) : mesh_(mesh), look_(look), pixels_(pixels) {}

  /// How the next graphic stands there.
  struct Stand {
    Vec3 origin;
    float yaw = 0;
    float scale = 1;
    float roll = 0;
    Color tint{};
    bool additive = false;
  };
  /// False when it stands behind the viewer.
  bool Begin(const Stand& stand);

  // Sprites may be null: plain colour.

  /// Upright, in the graphic's units: x to where it looks, y up. Corners clockwise from the upper left.
  void Upright(const Sprite* sprite, const std::array<Vec2, 4>& corners, Color color);
  /// On the ground: x to the right and z away from the spot, before it is turned.
  void Ground(const Sprite* sprite, Rect where, Color color);
  /// How a point on the ground is changed: lifted, its picture taken from elsewhere, and coloured.
  struct Ripple {
    float rise;
    Vec2 pull;
    Color color;
  };
  using Ripples = std::function<Ripple(Vec2 point)>;
  /// The same as `Ground`, but uneven. It is divided into `steps` by `steps` parts.
  void Sheet(const Sprite* sprite, Rect where, int steps, const Ripples& ripples);
  /// What has been painted there already, bent.
  void Bend(Rect where, int steps, const Ripples& ripples);
  /// A small upright square about a point of the world; the size is in the graphic's units.
  void Dot(const Sprite* sprite, Vec3 world, float size, float degrees, Color color);
  /// Through points of the world, with its width and colour at each of them.
  struct Joint {
    Vec3 point;
    float width;
    Color color;
  };
  void Band(const Sprite* sprite, std::span<const Joint> joints);
  /// Behind everything, as wide and high as `size` in heights of the picture; its part `horizon` lies at the horizon.
  void Sky(const Sprite& sprite, Vec2 size, float horizon, Color color);

  /// In the graphic's units, of a point in pixels from the upper left corner of the view.
  Vec2 FromPixels(Vec2 at) const;

 private:
  Vec2 ToPixels(Vec3 picture) const { return {picture.x * pixels_.x, (1 - picture.y) * pixels_.y}; }
  Vec2 ToPixels(Vec2 own) const {
    const Vec2 turned =
        lean_ == Vec2{1, 0} ? own : Vec2{own.x * lean_.x - own.y * lean_.y, own.x * lean_.y + own.y * lean_.x};
    return {anchor_.x + turned.x * unit_ * side_, anchor_.y - turned.y * unit_};
  }
  void Shape(const Sprite* sprite, std::span<Vertex> corners, Color color);
  /// Where a point on the ground, in the graphic's units, is seen. Its depth is `z`.
  Vec3 Seen(Vec3 own) const { return look_.ToPicture(stand_.origin + Turned(own * stand_.scale, stand_.yaw)); }
  /// `corner(part, own)` gives a corner of the grid its texture coordinates and colour, and may lift it.
  template <class Corner>
  void Grid(const Texture* texture, Rect where, int steps, Corner corner);

  Mesh& mesh_;
  const Projection& look_;
  const Vec2 pixels_;
  Stand stand_;
  Vec2 anchor_;     // of the spot, in pixels
  float unit_ = 1;  // in pixels
  float side_ = 1;  // -1: mirrored
  Vec2 lean_{1, 0};
};

}  // namespace engine

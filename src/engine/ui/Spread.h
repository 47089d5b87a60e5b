#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/Layout.h"

namespace engine {

/// The rectangle of an object on the display, in pixels from the top left: its lower left corner and the size of one
/// unit to the right and up.
struct Spread {
  Vec2 corner;
  Vec2 right;
  Vec2 up;

  Vec2 At(Vec2 units) const { return corner + right * units.x + up * units.y; }
  /// True if it is not rotated, mirrored or scaled.
  bool Straight(float pixelsPerUnit) const {
    return right.y == 0 && up.x == 0 && std::abs(right.x - pixelsPerUnit) < 1e-4f && std::abs(up.y + right.x) < 1e-4f;
  }

  Rect Box(Vec2 size) const {
    const Vec2 a = At({0, 0}), b = At({size.x, 0}), c = At({0, size.y}), d = At(size);
    const auto [left, far] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [top, low] = std::minmax({a.y, b.y, c.y, d.y});
    return {left, top, far - left, low - top};
  }

  bool Covers(Vec2 pixel, Vec2 size) const {
    const Vec2 p = pixel - corner;
    const float area = right.x * up.y - right.y * up.x;
    if (area == 0) return false;
    const float x = (p.x * up.y - p.y * up.x) / area, y = (right.x * p.y - right.y * p.x) / area;
    return x >= 0 && x < size.x && y >= 0 && y < size.y;
  }

  Spread Of(const SceneObject& child) const {
    const Rect& where = Layout::Where(child);
    const Place& place = child.GetPlace();
    const Vec2 pivot = place.pivot * where.Size();
    Spread inner{{}, right * place.scale.x, up * place.scale.y};
    if (place.rotation != 0) {
      const float angle = place.rotation * 0.017453293f, c = std::cos(angle), s = std::sin(angle);
      inner = {{}, (right * c + up * s) * place.scale.x, (up * c - right * s) * place.scale.y};
    }
    inner.corner = At({where.x + pivot.x, where.y + pivot.y}) - inner.right * pivot.x - inner.up * pivot.y;
    return inner;
  }
};

}  // namespace engine

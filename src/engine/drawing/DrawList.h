#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

class Texture;

/// A position in pixels of the display. `uv` goes from 0 to 1. Both start at the top left.
struct Vertex {
  Vec2 position;
  Vec2 uv;
  Color color;
};

enum class Blend : std::uint8_t { Normal, Add };

/// The triangles of a frame in drawing order, grouped by texture, clip and blend mode.
class DrawList {
 public:
  struct Run {
    const Texture* texture = nullptr;  ///< null for plain colours
    Rect clip;                         ///< in whole pixels; empty if there is no clip
    Blend blend = Blend::Normal;
    std::uint8_t level = 0;  ///< how often to halve the texture
    std::uint32_t firstVertex = 0;
    std::uint32_t vertexCount = 0;
    std::uint32_t firstIndex = 0;  ///< indices are relative to the first vertex of the list
    std::uint32_t indexCount = 0;

    bool DrawnLike(const Run& o) const {
      return texture == o.texture && clip == o.clip && blend == o.blend && level == o.level;
    }
  };

  void Clear();
  /// Clips everything up to PopClip to this rectangle and the outer ones. Rounds to whole pixels.
  void PushClip(Rect pixels);
  void PopClip();
  void SetBlend(Blend blend) { blend_ = blend; }

  void Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const std::uint32_t> indices);
  /// The corners are clockwise from the top left.
  void Quad(const Texture* texture, std::span<const Vertex, 4> corners);
  void Box(const Texture* texture, Rect pixels, Rect uv, Color color);

  std::span<const Vertex> Vertices() const { return vertices_; }
  std::span<const std::uint32_t> Indices() const { return indices_; }
  std::span<const Run> Runs() const { return runs_; }

 private:
  bool Hidden(Rect pixels) const;  // true if outside the clip

  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  std::vector<Run> runs_;
  std::vector<Rect> clips_;
  Blend blend_ = Blend::Normal;
};

}  // namespace engine

/*
 * Collects triangles in shared vertex and index lists and groups them into runs. Box builds on
 * Quad, and Quad on Triangles, which gives each batch the current clip and blend mode and extends
 * the last run if nothing differs. Runs hold plain texture pointers, so the textures must outlive
 * their use in the list.
 */
#include "engine/drawing/DrawList.h"

#include "engine/drawing/Bitmap.h"
#include "foundation/Errors.h"

namespace engine {

namespace {

/// Chooses the halved version of the texture that is closest to the drawn size.
std::uint8_t LevelFor(const Texture& texture, const Vertex& a, const Vertex& b, const Vertex& c) {
  // Twice the area of a triangle; the factor cancels out in the ratio.
  const auto area = [](Vec2 p, Vec2 q, Vec2 r) {
    return std::abs((q.x - p.x) * (r.y - p.y) - (r.x - p.x) * (q.y - p.y));
  };
  const Vec2 size = texture.Size();
  // Texels per pixel. At a quarter of the width and height it is 16, which the loop reduces to 4
  // and then 1, giving level 2. Triangles without area yield infinity or NaN and use level 0.
  float ratio = area(a.uv, b.uv, c.uv) * size.x * size.y / area(a.position, b.position, c.position);
  int level = 0;
  for (; ratio > 2.8f && level < Bitmap::highestLevel; ++level) ratio /= 4;  // prefers a slightly sharper version
  return static_cast<std::uint8_t>(std::isfinite(ratio) ? level : 0);
}

}  // namespace

void DrawList::Clear() {
  vertices_.clear();
  indices_.clear();
  runs_.clear();
  clips_.clear();
  blend_ = Blend::Normal;
}

void DrawList::PushClip(Rect pixels) {
  // Rounds the edges, not the width, so that adjoining rectangles still meet: 0.4 to 10.6 becomes
  // 0 to 11.
  const float left = std::round(pixels.x), top = std::round(pixels.y);
  const Rect whole{left, top, std::round(pixels.Right()) - left, std::round(pixels.Top()) - top};
  clips_.push_back(clips_.empty() ? whole : whole.Intersected(clips_.back()));
}

void DrawList::PopClip() {
  if (clips_.empty()) throw corvane::Error("PopClip without PushClip");
  clips_.pop_back();
}

bool DrawList::Hidden(Rect pixels) const { return !clips_.empty() && clips_.back().Intersected(pixels).IsEmpty(); }

void DrawList::Triangles(const Texture* texture, std::span<const Vertex> vertices,
                         std::span<const std::uint32_t> indices) {
  // An empty clip in a run means no clip, so triangles under an empty one must be dropped here.
  if (indices.empty() || (!clips_.empty() && clips_.back().IsEmpty())) return;
  // The first triangle decides the level for the whole batch, so textured calls need at least
  // three indices.
  const Run run{.texture = texture,
                .clip = clips_.empty() ? Rect{} : clips_.back(),
                .blend = blend_,
                .level = texture ? LevelFor(*texture, vertices[indices[0]], vertices[indices[1]], vertices[indices[2]])
                                 : std::uint8_t{0},
                .firstVertex = static_cast<std::uint32_t>(vertices_.size()),
                .firstIndex = static_cast<std::uint32_t>(indices_.size())};
  if (runs_.empty() || !runs_.back().DrawnLike(run)) runs_.push_back(run);
  runs_.back().vertexCount += static_cast<std::uint32_t>(vertices.size());
  runs_.back().indexCount += static_cast<std::uint32_t>(indices.size());

  // Must be read before the vertices are appended. After four vertices, a quad's 0, 1, 2, 0, 2, 3
  // becomes 4, 5, 6, 4, 6, 7.
  const auto first = static_cast<std::uint32_t>(vertices_.size());
  vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
  for (const std::uint32_t index : indices) indices_.push_back(first + index);
}

void DrawList::Quad(const Texture* texture, std::span<const Vertex, 4> corners) {
  static constexpr std::uint32_t twoTriangles[] = {0, 1, 2, 0, 2, 3};
  Triangles(texture, corners, twoTriangles);
}

void DrawList::Box(const Texture* texture, Rect pixels, Rect uv, Color color) {
  if (pixels.IsEmpty() || Hidden(pixels)) return;
  const Vertex corners[] = {{{pixels.x, pixels.y}, {uv.x, uv.y}, color},
                            {{pixels.Right(), pixels.y}, {uv.Right(), uv.y}, color},
                            {{pixels.Right(), pixels.Top()}, {uv.Right(), uv.Top()}, color},
                            {{pixels.x, pixels.Top()}, {uv.x, uv.Top()}, color}};
  Quad(texture, corners);
}

}  // namespace engine

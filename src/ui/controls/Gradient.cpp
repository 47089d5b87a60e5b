/*
 * Recolours the vertices of a mesh by their position along one axis. Change measures the mesh,
 * cuts its triangles where an offset makes the gradient start or end, and then blends the two
 * colours by each vertex's fraction of the way. The cut must come first, as it creates the
 * vertices that carry the colour at that line.
 */
#include "ui/controls/Gradient.h"

namespace corvane {

using engine::Mesh;
using engine::Vec2;
using engine::Vertex;

namespace {

constexpr std::pair<Gradient::Type, std::string_view> types[] = {{Gradient::Type::Vertical, "vertical"},
                                                                 {Gradient::Type::Horizontal, "horizontal"}};

/// Cuts triangles where the gradient starts or ends, because colours change linearly within a triangle.
Mesh CutAt(const Mesh& mesh, float Vec2::*axis, float line) {
  Mesh result;
  for (const Mesh::Run& run : mesh.runs)
    for (std::uint32_t i = run.firstIndex; i < run.firstIndex + run.indexCount; i += 3)
      for (const float side : {-1.0f, 1.0f}) {
        // Collects the part of the triangle on one side of the line: -1 keeps the smaller
        // coordinates, 1 the larger ones.
        std::vector<Vertex> kept;
        for (std::uint32_t corner = 0; corner < 3; ++corner) {
          const Vertex& a = mesh.vertices[run.firstVertex + mesh.indices[i + corner]];
          const Vertex& b = mesh.vertices[run.firstVertex + mesh.indices[i + (corner + 1) % 3]];
          const float from = (a.position.*axis - line) * side, to = (b.position.*axis - line) * side;
          if (from >= 0) kept.push_back(a);
          // Strict comparisons, because a corner exactly on the line has already been kept and
          // would be added twice.
          if ((from > 0 && to < 0) || (from < 0 && to > 0)) {
            // With distances 2 and -6, the edge is cut at 2 / 8 = 0.25 of its length.
            const float t = from / (from - to);
            kept.push_back({Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)});
          }
        }
        result.Shape(run.texture, kept);
      }
  return result;
}

}  // namespace

void Gradient::Bind(engine::Binding& bind) {
  bind.Value("GradientType", gradientType_, gradientType_, types);
  bind.Value("Offset", offset_);
  bind.Value("StartColor", startColor_);
  bind.Value("EndColor", endColor_, {0, 0, 0});
}

void Gradient::setColors(engine::Color topColor, engine::Color bottomColor) {
  startColor_ = topColor;
  endColor_ = bottomColor;
  if (auto* graphic = Object().Get<engine::Graphic>()) graphic->Rebuild();
}

void Gradient::Change(Mesh& mesh) {
  if (mesh.vertices.empty()) return;
  const bool across = gradientType_ == Type::Horizontal;
  float Vec2::*const axis = across ? &Vec2::x : &Vec2::y;
  const auto [low, high] =
      std::ranges::minmax_element(mesh.vertices, {}, [axis](const Vertex& vertex) { return vertex.position.*axis; });
  // Pixels count from the top, but a vertical gradient starts at the bottom.
  const float begin = across ? low->position.*axis : high->position.*axis;
  // Negative for a vertical gradient, which makes the fraction rise towards the top. For y from 10
  // to 50, begin is 50 and way is -40, so y = 20 gives 0.75.
  const float way = (across ? high->position.*axis : low->position.*axis) - begin;
  if (way == 0) return;
  // An offset of 0.25 cuts at a quarter of the way, -0.25 at three quarters. Those are the points
  // where the clamp below takes effect.
  if (offset_ != 0) mesh = CutAt(mesh, axis, begin + way * (offset_ > 0 ? offset_ : 1 + offset_));

  // A vertical gradient runs upwards, so the colours swap to keep the start colour at the top.
  const engine::Color from = across ? startColor_ : endColor_, to = across ? endColor_ : startColor_;
  for (Vertex& vertex : mesh.vertices) {
    const float t = (vertex.position.*axis - begin) / way - offset_;
    // Passes on the vertex's own alpha, so that the transparency of the graphic is not lost.
    vertex.color = Lerp(from, to, std::clamp(t, 0.0f, 1.0f)).WithAlpha(static_cast<float>(vertex.color.a) / 255);
  }
}

}  // namespace corvane

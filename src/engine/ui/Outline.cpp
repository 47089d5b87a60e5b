/*
 * Draws an outline by repeating the letters in eight directions in the outline color and adding
 * the originals last, so that they lie on top.
 */
#include "engine/ui/Outline.h"

#include "engine/Binding.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Outline::Bind(Binding& bind) {
  bind.Value("width", width_, width_);
  bind.Value("color", color_, color_);
}

void Outline::Change(Mesh& mesh) {
  const Canvas* canvas = Canvas::Of(Object());
  // Whole pixels, and at least one, even for tiny widths.
  const float reach = std::max(1.0f, std::round(width_ * (canvas ? canvas->PixelsPerUnit() : 1)));
  const Mesh letters = std::exchange(mesh, {});
  const auto add = [&](Vec2 way, const Color* color) {
    // Handles four vertices per shape and skips an incomplete rest. The alpha of each vertex
    // carries over to the outline, so faded letters get a faded outline.
    for (const Mesh::Run& run : letters.runs)
      for (std::uint32_t i = run.firstVertex; i + 3 < run.firstVertex + run.vertexCount; i += 4) {
        std::array<Vertex, 4> corners;
        for (std::uint32_t corner = 0; corner < 4; ++corner) {
          corners[corner] = letters.vertices[i + corner];
          corners[corner].position += way;
          if (color) corners[corner].color = color->WithAlpha(static_cast<float>(corners[corner].color.a) / 255);
        }
        mesh.Shape(run.texture, corners);
      }
  };
  // Keeps diagonal copies about as far away as straight ones: a reach of 4 gives 3.
  const float slant = std::round(reach * 0.7f);
  for (const Vec2 way : {Vec2{-reach, 0},
                         {reach, 0},
                         {0, -reach},
                         {0, reach},
                         {-slant, -slant},
                         {slant, -slant},
                         {-slant, slant},
                         {slant, slant}})
    add(way, &color_);
  // Records where the outline's vertices end and those of the letters begin, so it must be set
  // before the last call.
  mesh.edge = static_cast<std::uint32_t>(mesh.vertices.size());
  add({}, nullptr);
}

}  // namespace engine

/*
 * Collects triangles in runs of one texture and blend mode, and keeps those of a graphic until
 * something they depend on changes. Rebuild empties the stored key, so the next GetMesh sees a
 * difference, has BuildMesh fill the mesh and passes it through the enabled effects on the same
 * object. The key does not cover colours or effects, so a change in them needs Rebuild.
 */
#include "engine/ui/Graphic.h"

#include "engine/Binding.h"
#include "engine/drawing/Sprite.h"

namespace engine {

void Mesh::Clear() {
  vertices.clear();
  indices.clear();
  runs.clear();
  edge = 0;
}

void Mesh::Shape(const Texture* texture, std::span<const Vertex> corners, Blend blend) {
  if (corners.size() < 3) return;
  if (runs.empty() || runs.back().texture != texture || runs.back().blend != blend)
    runs.push_back({.texture = texture,
                    .blend = blend,
                    .firstVertex = static_cast<std::uint32_t>(vertices.size()),
                    .firstIndex = static_cast<std::uint32_t>(indices.size())});
  Run& run = runs.back();
  // A fan around corner 0: four corners give the triangles 0 1 2 and 0 2 3. The indices count from
  // the run's first vertex, so vertexCount may grow only after this loop.
  for (std::uint32_t i = 2; i < corners.size(); ++i)
    for (const std::uint32_t corner : {0u, i - 1, i}) indices.push_back(run.vertexCount + corner);
  vertices.insert(vertices.end(), corners.begin(), corners.end());
  run.vertexCount += static_cast<std::uint32_t>(corners.size());
  run.indexCount += static_cast<std::uint32_t>(corners.size() - 2) * 3;
}

void Mesh::Box(const Texture* texture, Rect at, Rect uv, Color color) {
  if (at.IsEmpty()) return;
  const Vertex corners[] = {{{at.x, at.y}, {uv.x, uv.y}, color},
                            {{at.Right(), at.y}, {uv.Right(), uv.y}, color},
                            {{at.Right(), at.Top()}, {uv.Right(), uv.Top()}, color},
                            {{at.x, at.Top()}, {uv.x, uv.Top()}, color}};
  Shape(texture, corners);
}

void Graphic::Bind(Binding& bind) {
  bind.Value("color", color_, color_);
  bind.Value("stopsTaps", stopsTaps_, stopsTaps_);
  Rebuild();
}

void Graphic::SetColor(Color color) {
  if (std::exchange(color_, color) != color) Rebuild();
}

void Graphic::SetStopsTaps(bool stops) { stopsTaps_ = stops; }

void Graphic::Rebuild() {
  built_ = {};
  LookChanged();
}

const Mesh& Graphic::GetMesh(Vec2 size, float pixelsPerUnit, float detail) {
  const Key key{size, pixelsPerUnit, detail, Sprites::Generation()};
  // New sprites matter only while one is missing. Otherwise the new generation is adopted here and
  // causes no rebuild.
  if (!awaitsSprites_) built_.sprites = key.sprites;
  if (built_ == key) return mesh_;
  built_ = key;
  mesh_.Clear();
  // Reset before the call, so that an earlier miss does not outlive a build that finds its sprite.
  awaitsSprites_ = false;
  BuildMesh(mesh_, size, pixelsPerUnit, detail);
  for (const auto& component : Layout::ComponentsOf(Object()))
    if (auto* effect = component->Enabled() ? dynamic_cast<MeshEffect*>(component.get()) : nullptr)
      effect->Change(mesh_);
  return mesh_;
}

}  // namespace engine

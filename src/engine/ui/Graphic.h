#pragma once

#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/ui/Element.h"

namespace engine {

/// Triangles of one element. Positions are in pixels of the display, from the top left corner of the element's box.
struct Mesh {
  struct Run {
    const Texture* texture = nullptr;
    std::uint32_t indexCount = 0;
  };
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Run> runs;

  void Clear();
  void Triangle(const Texture* texture, const Vertex& a, const Vertex& b, const Vertex& c);
  void Box(const Texture* texture, Rect pixels, Rect uv, Color color);
};

/// Put beside a graphic, it changes the triangles after they were built: a gradient, a shadow.
class MeshEffect {
 public:
  virtual ~MeshEffect() = default;
  virtual void Change(Mesh& mesh) = 0;
};

/// Base of what paints itself. Its triangles are kept and built again only when it or its size changed.
class Graphic : public Element {
 public:
  void Bind(Binding& bind) override;

  Color GetColor() const { return color_; }
  void SetColor(Color color);
  /// Whether pointers meet it, so that nothing behind it is tapped.
  bool StopsTaps() const { return stopsTaps_; }
  void SetStopsTaps(bool stops);
  /// Builds the triangles again, for effects that changed.
  void Rebuild();

  /// For the canvas. `pixelsPerUnit` includes the scale of the object and all above it.
  const Mesh& GetMesh(Vec2 size, float pixelsPerUnit);

 protected:
  virtual void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit) = 0;
  Color color_;
  bool stopsTaps_ = true;

 private:
  Mesh mesh_;
  Vec2 builtSize_;
  float builtScale_ = 0;
};

}  // namespace engine

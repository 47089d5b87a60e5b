#pragma once

#include <span>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/ui/Element.h"

namespace engine {

/// Triangles of one element. Positions are in pixels, from the top left corner of the element's box.
struct Mesh {
  struct Run {
    const Texture* texture = nullptr;
    Blend blend = Blend::Normal;
    std::uint32_t firstVertex = 0, vertexCount = 0;
    std::uint32_t firstIndex = 0, indexCount = 0;
  };
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;  ///< counted from the run's first vertex
  std::vector<Run> runs;
  std::uint32_t edge = 0;  ///< that many vertices, the first, lie behind the others, as an edge; they fade sooner

  void Clear();
  /// Any convex shape, by its corners in order.
  void Shape(const Texture* texture, std::span<const Vertex> corners, Blend blend = Blend::Normal);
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
  Graphic* AsGraphic() final { return this; }

  Color GetColor() const { return color_; }
  void SetColor(Color color);
  /// Whether pointers meet it, so that nothing behind it is tapped.
  bool StopsTaps() const { return stopsTaps_; }
  void SetStopsTaps(bool stops);
  /// Builds the triangles again.
  void Rebuild();

  /// False when it may paint outside its object's box.
  virtual bool StaysInBox() const { return true; }
  /// True when all that lies beneath its object is its own: no part of the canvas.
  virtual bool OwnsChildren() const { return false; }
  /// For the canvas. `detail` tells how much larger the mesh will be drawn than the canvas's scale has it.
  const Mesh& GetMesh(Vec2 size, float pixelsPerUnit, float detail);

 protected:
  virtual void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) = 0;
  Color color_;
  bool stopsTaps_ = true;
  /// To be set while building when a sprite was missing: the mesh is built again once more have arrived.
  bool awaitsSprites_ = false;

 private:
  struct Key {
    Vec2 size;
    float pixelsPerUnit = 0;
    float detail = 0;
    unsigned sprites = 0;
    bool operator==(const Key&) const = default;
  };
  Mesh mesh_;
  Key built_;
};

}  // namespace engine

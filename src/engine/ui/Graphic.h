#pragma once

#include <span>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/ui/Element.h"

namespace engine {

/// The triangles of an element, in pixels from the upper left corner of its rectangle.
struct Mesh {
  struct Run {
    const Texture* texture = nullptr;
    Blend blend = Blend::Normal;
    std::uint32_t firstVertex = 0, vertexCount = 0;
    std::uint32_t firstIndex = 0, indexCount = 0;
  };
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;  ///< relative to the first vertex of the run
  std::vector<Run> runs;
  std::uint32_t edge = 0;  ///< number of vertices at the start that form an edge behind the others and fade earlier

  void Clear();
  /// Adds a convex shape. The corners must be in order.
  void Shape(const Texture* texture, std::span<const Vertex> corners, Blend blend = Blend::Normal);
  void Box(const Texture* texture, Rect pixels, Rect uv, Color color);
};

/// Modifies the triangles of a graphic on the same object, for example with a shadow.
class MeshEffect {
 public:
  virtual ~MeshEffect() = default;
  virtual void Change(Mesh& mesh) = 0;
};

/// Base of elements that draw themselves. Their triangles are rebuilt only after changes.
class Graphic : public Element {
 public:
  void Bind(Binding& bind) override;
  Graphic* AsGraphic() final { return this; }

  Color GetColor() const { return color_; }
  void SetColor(Color color);
  /// True if it receives pointers, so that they do not reach the objects behind.
  bool StopsTaps() const { return stopsTaps_; }
  void SetStopsTaps(bool stops);
  /// Requests new triangles.
  void Rebuild();

  /// False if it may draw outside of its object.
  virtual bool StaysInBox() const { return true; }
  /// True if it draws the objects below itself, so that the canvas skips them.
  virtual bool OwnsChildren() const { return false; }
  /// Called by the canvas. `detail` is the additional scale at which the triangles are drawn.
  const Mesh& GetMesh(Vec2 size, float pixelsPerUnit, float detail);

 protected:
  virtual void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) = 0;
  Color color_;
  bool stopsTaps_ = true;
  /// Set this in `BuildMesh` if a sprite was missing. The triangles are then rebuilt after more sprites have arrived.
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

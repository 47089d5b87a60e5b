#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/ui/Element.h"

namespace engine {

/// Covers the display with a reference resolution and draws all objects below its own. Children cover parents, and
/// later siblings cover earlier ones.
class Canvas : public Element {
 public:
  enum class Mode : std::uint8_t { Overlay, Camera };

  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void FitSize(Vec2& size) const override { size = Size(); }

  Canvas* AsCanvas() final { return this; }

  /// Returns the canvas that contains the object, or null.
  static Canvas* Of(const SceneObject& object);
  /// Returns the canvas on the object itself, or null.
  static Canvas* On(const SceneObject& object);

  Mode GetMode() const { return mode_; }
  void SetMode(Mode mode);
  /// Higher orders are in front. If they are equal, overlays are in front, then later canvases.
  void SetOrder(std::int32_t order);

  void SetReferenceResolution(Vec2 resolution);
  /// 0 keeps the reference width on all displays, 1 the reference height. Values between blend both.
  float Match() const { return match_; }
  void SetMatch(float match);

  float PixelsPerUnit() const;
  Vec2 Size() const;      ///< in canvas units
  Rect SafeArea() const;  ///< area without notches and rounded corners, in canvas units
  /// Convert between display pixels and canvas units, both from the lower left corner.
  Vec2 FromPixels(Vec2 pixels) const { return pixels * (1 / PixelsPerUnit()); }
  Vec2 ToPixels(Vec2 units) const { return units * PixelsPerUnit(); }

  /// True if the picture has changed since the last PaintAll.
  static bool Changed();
  static void PaintAll(DrawList& list);
  /// Must be called after any visible change.
  static void Repaint();
  /// Called after the display changed its size.
  static void DisplayResized();

  /// Returns the foremost object that receives pointers at a position, or null. Pixels start at the lower left corner.
  static SceneObject* ObjectAt(Vec2 pixels);

 private:
  static void SortAll();
  /// All texts must be measured again, because letters have whole pixel sizes.
  void ScaleChanged();

  Mode mode_ = Mode::Overlay;
  std::int32_t order_ = 0;
  Vec2 reference_{1280, 720};
  float match_ = 0.5f;
};

}  // namespace engine

#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/ui/Element.h"

namespace engine {

/// Covers the display with units of a reference resolution and paints everything beneath its object, children over
/// their parents and later ones over earlier ones.
class Canvas : public Element {
 public:
  enum class Mode : std::uint8_t {
    Overlay,
    Camera
  };  ///< above all that cameras draw, or beneath what they put in front

  void Bind(Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void FitSize(Vec2& size) const override { size = Size(); }

  Canvas* AsCanvas() final { return this; }

  /// The canvas that the object lies on; null when there is none.
  static Canvas* Of(const SceneObject& object);
  /// The one that the object carries itself.
  static Canvas* On(const SceneObject& object);

  Mode GetMode() const { return mode_; }
  void SetMode(Mode mode);
  /// Canvases of a higher order lie in front; among equals, overlays, then the later one.
  void SetOrder(std::int32_t order);

  void SetReferenceResolution(Vec2 resolution);
  /// 0 keeps the reference width on every display, 1 the reference height; values between blend.
  float Match() const { return match_; }
  void SetMatch(float match);

  float PixelsPerUnit() const;
  Vec2 Size() const;      ///< in units
  Rect SafeArea() const;  ///< in units: what notches and rounded corners leave free
  /// Between pixels from the display's lower left corner and units from the canvas's.
  Vec2 FromPixels(Vec2 pixels) const { return pixels * (1 / PixelsPerUnit()); }
  Vec2 ToPixels(Vec2 units) const { return units * PixelsPerUnit(); }

  /// Whether the picture differs from the one that PaintAll gave last.
  static bool Changed();
  static void PaintAll(DrawList& list);
  /// Something shown changed.
  static void Repaint();
  /// For who watches the display.
  static void DisplayResized();

  /// The foremost object there that pointers meet; null when there is none. Pixels from the lower left corner.
  static SceneObject* ObjectAt(Vec2 pixels);

 private:
  static void SortAll();
  /// Letters are set in whole pixels, so every text measures something else now.
  void ScaleChanged();

  Mode mode_ = Mode::Overlay;
  std::int32_t order_ = 0;
  Vec2 reference_{1280, 720};
  float match_ = 0.5f;
};

}  // namespace engine

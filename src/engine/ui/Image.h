#pragma once

#include <string>

#include "engine/drawing/Sprite.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A sprite or a plain box; both can have round corners. Sprites with a border are stretched in nine parts.
///
/// Templates also give boxes depth: `shadow` is how far a soft one reaches, `border` the width of an edge in
/// `borderColor`, and `lowTint` is multiplied with the colours at the lower edge, so that they change on the way there.
/// A sprite with `cover` fills its box without being stretched: what does not fit is cut off at both sides.
class Image : public Graphic {
 public:
  enum class Fill : std::uint8_t { Whole, Horizontal, Vertical, Radial };

  void Bind(Binding& bind) override;

  const SpritePtr& GetSprite() const { return sprite_; }
  void SetSprite(SpritePtr sprite);
  /// By "sheet/name"; shown as soon as it is loaded. "shape/star" and its like (drawing/Shapes.h) are always there.
  /// Until then nothing shows, or else the old one.
  void SetSprite(std::string_view sheetAndName, bool keepOldMeanwhile = false);
  /// The one that another image shows, or will show.
  void SetSpriteOf(const Image& other);

  /// How much of the picture shows, from 0 to 1: from the left, from the bottom, or clockwise from the top.
  void SetFill(Fill fill);
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);
  void SetFillReversed(bool reversed);  ///< from the right, from the top, counter-clockwise

  void SetKeepAspect(bool keep);
  void SetCornerRadius(float radius);  ///< in units

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;
  bool StaysInBox() const override { return shadow_ <= 0; }

 private:
  Rect PictureBox(Vec2 size, float pixelsPerUnit) const;
  void AddPlain(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const;
  void AddShadow(Mesh& mesh, Rect box, float pixelsPerUnit) const;
  void AddSprite(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const;

  SpritePtr sprite_;
  std::string spriteName_;  // "sheet/name", until it is loaded
  Fill fill_ = Fill::Whole;
  float fillAmount_ = 1;
  bool fillReversed_ = false;
  bool keepAspect_ = false;
  bool cover_ = false;
  float cornerRadius_ = 0;
  float shadow_ = 0;
  float border_ = 0;
  Color borderColor_;
  Color lowTint_;
};

/// On a child of an image: it only shows as long as that has no sprite.
class Placeholder : public Element {
 public:
  void Enter(Surroundings& surroundings, Rect pixels) const override;
};

}  // namespace engine

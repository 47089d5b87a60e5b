#pragma once

#include <string>

#include "engine/drawing/Sprite.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A sprite or a plain box; both can have round corners. Sprites with a border are stretched in nine parts.
///
/// Templates can give boxes depth: `shadow` is the size of a soft shadow, `border` the width of an edge in
/// `borderColor`, and `lowTint` a colour for the lower edge, with a gradient from the upper one. With `cover`, a sprite
/// fills its box without distortion and is cropped.
class Image : public Graphic {
 public:
  enum class Fill : std::uint8_t { Whole, Horizontal, Vertical, Radial };

  void Bind(Binding& bind) override;

  const SpritePtr& GetSprite() const { return sprite_; }
  void SetSprite(SpritePtr sprite);
  /// Takes "sheet/name" and shows the sprite after loading. Until then it shows nothing or the old sprite. Shapes such
  /// as "shape/star" are always available, see drawing/Shapes.h.
  void SetSprite(std::string_view sheetAndName, bool keepOldMeanwhile = false);
  /// Copies the sprite of another image, even if it is still loading.
  void SetSpriteOf(const Image& other);

  /// Shows a fraction of the picture from 0 to 1: from the left, from the bottom, or clockwise from the top.
  void SetFill(Fill fill);
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);
  void SetFillReversed(bool reversed);  ///< from the right, from the top, or counter-clockwise

  void SetKeepAspect(bool keep);
  void SetCornerRadius(float radius);  ///< in canvas units

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;
  bool StaysInBox() const override { return shadow_ <= 0; }

 private:
  Rect PictureBox(Vec2 size, float pixelsPerUnit) const;
  void AddPlain(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const;
  void AddShadow(Mesh& mesh, Rect box, float pixelsPerUnit) const;
  void AddSprite(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const;

  SpritePtr sprite_;
  std::string spriteName_;  // "sheet/name" while loading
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

/// For a child of an image: it is only visible while the image has no sprite.
class Placeholder : public Element {
 public:
  void Enter(Surroundings& surroundings, Rect pixels) const override;
};

}  // namespace engine

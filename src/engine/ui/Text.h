#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/ui/Align.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Padding.h"

namespace engine {

struct RichText;
struct TextLayout;

/// A text with tags: `<b>`, `<i>`, `<u>`, `<color=#RRGGBB>` or by name, `<size=40>` or `<size=120%>`, `<space=2em>`,
/// `<mark=#RRGGBBAA>`, `<mspace=1em>`, `<br>`, `<lt>` for "<", and sprites, `<sprite="sheet" name="gold"
/// color=#RRGGBB>`. Unknown tags are shown as text.
class Text : public Graphic {
 public:
  enum class Overflow : std::uint8_t { Overflow, Ellipsis };

  Text();
  ~Text() override;
  /// In templates, a text that begins with "@" is a localisation key. The localiser sets the text, and
  /// sets it again after each change of language.
  static void SetLocaliser(std::function<void(Text& text, std::string key)> localiser);
  void Bind(Binding& bind) override;

  /// Adds the same text and look to another object.
  Text& CopyTo(SceneObject& object) const;

  const std::string& GetText() const { return settings_.text; }
  void SetText(std::string text);

  float FontSize() const { return settings_.size; }
  /// Chooses the largest size in this range at which the text fits. A maximum of 0 turns it off.
  void SetAutoSize(float minimum, float maximum);
  void SetAlign(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::Middle);
  void SetWrap(bool wrap);
  void SetOverflow(Overflow overflow);
  void SetRich(bool rich);  ///< false shows tags as text, for texts from players

  /// Returns the size of the text without wrapping, or wrapped at a width.
  Vec2 PreferredSize() const;
  Vec2 PreferredSize(float width) const;
  /// True if a part did not fit.
  bool IsCutOff() const;
  /// Returns the position of a letter, in units from the lower left corner, with the height of its line. The index
  /// after the last letter is valid.
  Rect CaretAt(std::size_t letter) const;
  /// Returns the caret position nearest to the point.
  std::size_t LetterAt(Vec2 position) const;

  bool GetWish(Axis axis, float width, Wish& wish) const override;
  bool StaysInBox() const override { return settings_.overflow == Overflow::Ellipsis; }

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;

 private:
  const RichText& Letters() const;
  /// Returns the layout for a size in pixels and keeps it until another one is needed.
  const TextLayout& LaidOut(Vec2 room, float pixelsPerUnit) const;
  TextLayout MakeLayout(Vec2 room, float pixelsPerUnit, float size) const;
  float PixelsPerUnit() const;
  /// The size of the object without padding.
  Vec2 InnerSize() const;
  void Changed();

  struct Settings {
    std::string text;
    std::string font = "regular";
    float size = 28;
    float minimumSize = 0;
    float maximumSize = 0;
    HorizontalAlign align = HorizontalAlign::Center;
    VerticalAlign verticalAlign = VerticalAlign::Middle;
    Overflow overflow = Overflow::Ellipsis;
    bool wrap = true;
    bool rich = true;
    Padding padding;
  };
  Settings settings_;
  mutable std::unique_ptr<RichText> letters_;
  mutable std::unique_ptr<TextLayout> layout_;
  std::vector<SpritePtr> drawn_;  // the mesh uses their textures
};

}  // namespace engine

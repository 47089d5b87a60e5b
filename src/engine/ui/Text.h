#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/ui/Align.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Padding.h"

namespace engine {

struct RichText;
struct TextLayout;

/// A text with marks: `<b>`, `<i>`, `<u>`, `<color=#RRGGBB>` or by name, `<size=40>` or `<size=120%>`, `<space=2em>`,
/// `<mark=#RRGGBBAA>`, `<mspace=1em>`, `<br>`, `<lt>` for "<" and pictures, `<sprite="sheet" name="gold"
/// color=#RRGGBB>`. What is not a mark shows as it stands.
class Text : public Graphic {
 public:
  enum class Overflow : std::uint8_t { Overflow, Ellipsis };

  Text();
  ~Text() override;
  /// Words that a template begins with "@" are the key of a text in the player's language. This gives it to them, and
  /// again whenever the language changes.
  static void SetLocaliser(std::function<void(Text& text, std::string key)> localiser);
  void Bind(Binding& bind) override;

  /// The same text and look on another object.
  Text& CopyTo(SceneObject& object) const;

  const std::string& GetText() const { return settings_.text; }
  void SetText(std::string text);

  float FontSize() const { return settings_.size; }
  /// The largest size between the two at which the text fits; a maximum of 0 switches it off.
  void SetAutoSize(float minimum, float maximum);
  void SetAlign(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::Middle);
  void SetWrap(bool wrap);
  void SetOverflow(Overflow overflow);
  void SetRich(bool rich);  ///< false shows every mark as it stands: for what players typed

  /// What the text needs: on one line for each of its own, or wrapped at a width.
  Vec2 PreferredSize() const;
  Vec2 PreferredSize(float width) const;
  /// Whether something did not fit into its box.
  bool IsCutOff() const;
  /// Where the letter of that index begins, in units from the lower left corner of the box, as high as its line; the
  /// index behind the last letter gives the place of the next one.
  Rect CaretAt(std::size_t letter) const;
  /// The caret's index nearest to that place.
  std::size_t LetterAt(Vec2 position) const;

  bool GetWish(Axis axis, float width, Wish& wish) const override;
  bool StaysInBox() const override { return settings_.overflow == Overflow::Ellipsis; }

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;

 private:
  const RichText& Letters() const;
  /// Laid out for a room in pixels; kept until another one is asked for.
  const TextLayout& LaidOut(Vec2 room, float pixelsPerUnit) const;
  TextLayout MakeLayout(Vec2 room, float pixelsPerUnit, float size) const;
  float PixelsPerUnit() const;
  /// What the padding leaves of the object's box.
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
};

}  // namespace engine

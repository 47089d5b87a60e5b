/*
 * Turns a string with tags into letters, sets them in lines and draws them as boxes in a mesh.
 * Letters parses the string, LaidOut builds a layout from the result, and both keep their work for
 * the next call. Measuring, caret lookup and drawing share LaidOut, so they follow the same rules
 * for line breaks. Layouts are in pixels with y downwards, while preferred sizes and carets are in
 * units, and carets have y upwards. Code that changes the text or the rich setting must reset
 * letters_ before it calls Changed, which drops only the layout.
 */
#include "engine/ui/Text.h"

#include "engine/Binding.h"
#include "engine/Templates.h"
#include "engine/drawing/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TextLayout.h"

namespace engine {

namespace {

constexpr std::pair<Text::Overflow, std::string_view> overflows[] = {{Text::Overflow::Overflow, "overflow"},
                                                                     {Text::Overflow::Ellipsis, "ellipsis"}};

std::function<void(Text&, std::string)> localiser;

/// Returns the left end and top of a line, rounded to whole pixels, from the top left of the box.
Vec2 LineStart(const TextLayout& layout, const TextLayout::Line& wanted, Vec2 box, HorizontalAlign align,
               VerticalAlign verticalAlign) {
  // An align value of 0 leaves the free space after the text, 1 halves it and 2 puts it in front.
  // A line of 40 in a box of 100 with value 1 starts at 30.
  float top = (box.y - layout.size.y) * static_cast<float>(verticalAlign) / 2;
  for (const TextLayout::Line& line : layout.lines) {
    // Lines are compared by address, so the wanted line must be an element of this layout and not
    // a copy.
    if (&line == &wanted) break;
    top += line.height;
  }
  return {std::round((box.x - wanted.width) * static_cast<float>(align) / 2), std::round(top)};
}

}  // namespace

Text::Text() { stopsTaps_ = false; }
// Defined here because the header only declares RichText and TextLayout, and their unique_ptr
// members need the complete types for deletion.
Text::~Text() = default;

void Text::Bind(Binding& bind) {
  Graphic::Bind(bind);
  bind.Value("text", settings_.text, settings_.text);
  bind.Value("font", settings_.font, settings_.font);
  bind.Value("size", settings_.size, settings_.size);
  bind.Value("minimumSize", settings_.minimumSize, settings_.minimumSize);
  // The default depends on size and minimumSize, so both must be bound first. A template that
  // gives only a minimum gets its normal size as the maximum.
  bind.Value("maximumSize", settings_.maximumSize, settings_.minimumSize > 0 ? settings_.size : 0);
  bind.Value("align", settings_.align, settings_.align, HorizontalAlignNames);
  bind.Value("verticalAlign", settings_.verticalAlign, settings_.verticalAlign, VerticalAlignNames);
  bind.Value("overflow", settings_.overflow, settings_.overflow, overflows);
  bind.Value("wrap", settings_.wrap, settings_.wrap);
  bind.Value("rich", settings_.rich, settings_.rich);
  settings_.padding.Bind(bind);
  if (settings_.text.starts_with('@')) {
    const std::string key = settings_.text.substr(1);
    settings_.text = Templates::Caption(key);  // shown until the language is loaded
    if (localiser) localiser(*this, key);
  }
  // The text was written straight into settings_, without SetText, so letters parsed earlier no
  // longer match it.
  letters_ = nullptr;
  Changed();
}

void Text::SetLocaliser(std::function<void(Text&, std::string)> newLocaliser) { localiser = std::move(newLocaliser); }

Text& Text::CopyTo(SceneObject& object) const {
  Text& copy = object.Add<Text>();
  copy.settings_ = settings_;
  copy.stopsTaps_ = stopsTaps_;
  copy.SetColor(color_);
  copy.Changed();
  return copy;
}

// Drops the layout but keeps the parsed letters, because a change of wrap, overflow or size range
// does not alter them.
void Text::Changed() {
  layout_ = nullptr;
  Rebuild();
  SizeChanged();
}

void Text::SetText(std::string text) {
  if (text == settings_.text) return;
  settings_.text = std::move(text);
  letters_ = nullptr;
  Changed();
}

void Text::SetAutoSize(float minimum, float maximum) {
  if (settings_.minimumSize == minimum && settings_.maximumSize == maximum) return;
  settings_.minimumSize = minimum;
  settings_.maximumSize = maximum;
  Changed();
}

void Text::SetAlign(HorizontalAlign horizontal, VerticalAlign vertical) {
  settings_.align = horizontal;
  settings_.verticalAlign = vertical;
  // Alignment is applied by LineStart and not stored in the layout, so the layout can stay.
  Rebuild();
}

void Text::SetWrap(bool wrap) {
  if (std::exchange(settings_.wrap, wrap) != wrap) Changed();
}

void Text::SetOverflow(Overflow overflow) {
  if (std::exchange(settings_.overflow, overflow) != overflow) Changed();
}

void Text::SetRich(bool rich) {
  if (std::exchange(settings_.rich, rich) == rich) return;
  letters_ = nullptr;
  Changed();
}

Vec2 Text::InnerSize() const { return Object().Size() - settings_.padding.Size(); }

float Text::PixelsPerUnit() const {
  const Canvas* canvas = Canvas::Of(Object());
  return canvas ? canvas->PixelsPerUnit() : 1;
}

// Parses on first use after a reset. The reference is valid until letters_ is reset.
const RichText& Text::Letters() const {
  if (!letters_) letters_ = std::make_unique<RichText>(RichText::Parse(settings_.text, settings_.rich));
  return *letters_;
}

TextLayout Text::MakeLayout(Vec2 room, float pixelsPerUnit, float size) const {
  return TextLayout::Make(Letters(), {settings_.font, size * pixelsPerUnit, pixelsPerUnit, settings_.wrap,
                                      settings_.overflow == Overflow::Ellipsis, room});
}

// The reference is valid until the next call that builds a layout, or until Changed. Without a
// height limit, auto size has nothing to fit into and simply uses the maximum size.
const TextLayout& Text::LaidOut(Vec2 room, float pixelsPerUnit) const {
  const bool fitsSize = settings_.maximumSize > 0 && room.y != TextLayout::Unlimited;
  // A layout with missing pictures stays current only while the sprite generation is the same.
  // After that it is made again, because the sprites may have been loaded and their widths may
  // differ.
  const bool current = layout_ && layout_->pixelsPerUnit == pixelsPerUnit &&
                       (layout_->missedPictures == 0 || layout_->missedPictures == Sprites::Generation());
  // A layout made for measuring can serve another room if it fits there. Auto size needs exactly
  // the same room, since a different one could allow another letter size.
  if (current && (layout_->room == room || (!fitsSize && layout_->Fits(room)))) return *layout_;
  TextLayout layout =
      MakeLayout(room, pixelsPerUnit, settings_.maximumSize > 0 ? settings_.maximumSize : settings_.size);
  if (fitsSize) {
    // Breaking inside a word is no cut, but here it also counts as not fitting, so the letters
    // shrink before a word is split.
    const auto fits = [](const TextLayout& made) { return !made.wasCut && !made.brokeWord; };
    if (!fits(layout)) {
      // The maximum has already failed, so this halves the range until it is at most 0.5 units
      // wide. From 10 to 40 that takes six tries. The layout at the minimum is kept if no larger
      // try fits, even if it does not fit itself.
      float low = settings_.minimumSize, high = settings_.maximumSize;
      layout = MakeLayout(room, pixelsPerUnit, low);
      while (high - low > 0.5f) {
        const float size = (low + high) / 2;
        TextLayout tried = MakeLayout(room, pixelsPerUnit, size);
        const bool good = fits(tried);
        (good ? low : high) = size;
        if (good) layout = std::move(tried);
      }
    }
    layout.room = room;
  }
  layout_ = std::make_unique<TextLayout>(std::move(layout));
  return *layout_;
}

Vec2 Text::PreferredSize() const { return PreferredSize(TextLayout::Unlimited); }

Vec2 Text::PreferredSize(float width) const {
  if (settings_.text.empty()) return {};
  const float scale = PixelsPerUnit();
  const Vec2 size = LaidOut({width * scale, TextLayout::Unlimited}, scale).size;
  // Rounds up in pixels before converting, so the box is not narrower than the text. At 2 pixels
  // per unit, 101.2 pixels become 102, which is 51 units.
  return {std::ceil(size.x) / scale, std::ceil(size.y) / scale};
}

bool Text::GetWish(Axis axis, float width, Wish& wish) const {
  const Vec2 edges = settings_.padding.Size();
  // The height depends on the line breaks, so padding is taken off the width before measuring and
  // added to the result afterwards.
  const Vec2 size = edges + (axis == Axis::Horizontal ? PreferredSize() : PreferredSize(width - edges.x));
  wish = {0, axis == Axis::Horizontal ? size.x : size.y, 0};
  return true;
}

// Also true in overflow mode, where the layout notes that the text is too large but leaves it
// whole.
bool Text::IsCutOff() const {
  const float scale = PixelsPerUnit();
  return !settings_.text.empty() && LaidOut(InnerSize() * scale, scale).wasCut;
}

Rect Text::CaretAt(std::size_t letter) const {
  const float scale = PixelsPerUnit();
  const Vec2 box = InnerSize() * scale;
  const TextLayout& layout = LaidOut(box, scale);
  letter = std::min(letter, Letters().letters.size());
  // A layout has at least one line, even for an empty text. This last line is also the fallback
  // for letters that were cut off.
  const TextLayout::Line* line = &layout.lines.back();
  for (const TextLayout::Line& candidate : layout.lines)
    // At a line break the later line wins.
    if (letter >= candidate.first && letter <= candidate.last) line = &candidate;
  const Vec2 start = LineStart(layout, *line, box, settings_.align, settings_.verticalAlign);
  const Padding& padding = settings_.padding;
  // The line start counts down from the top of the box, so it is subtracted from the box height to
  // get the lower edge of the line.
  return {padding.left + (start.x + layout.starts[letter]) / scale,
          padding.bottom + (box.y - start.y - line->height) / scale, 0, line->height / scale};
}

std::size_t Text::LetterAt(Vec2 position) const {
  std::size_t best = 0;
  float least = std::numeric_limits<float>::infinity();
  for (std::size_t i = 0; i <= Letters().letters.size(); ++i) {
    const Rect caret = CaretAt(i);
    const float distance = std::abs(caret.Center().y - position.y) * 1000 + std::abs(caret.x - position.x);
    if (distance < least) least = distance, best = i;
  }
  return best;
}

void Text::BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) {
  if (settings_.text.empty()) return;
  const Padding& padding = settings_.padding;
  const Vec2 box = (size - padding.Size()) * pixelsPerUnit;
  const Vec2 corner{std::round(padding.left * pixelsPerUnit), std::round(padding.top * pixelsPerUnit)};
  const TextLayout& layout = LaidOut(box, pixelsPerUnit);
  const RichText& text = Letters();
  // Keeps the sprites alive for the mesh even if layout_ is replaced later.
  drawn_ = layout.pictures;

  const auto draw = [&](char32_t code, std::size_t styleIndex, Vec2 pen) {
    const TextLayout::Look& look = layout.looks[styleIndex];
    const RichText::Style& style = text.styles[styleIndex];
    // The glyph is fetched at a size multiplied by detail and drawn smaller by the same factor.
    // More detail gives a finer texture and leaves the layout as it is.
    const int pixels = std::max(1, static_cast<int>(std::round(static_cast<float>(look.pixels) * detail)));
    const Glyph glyph = look.font->Get(code, pixels);
    if (!glyph.texture) return;
    const float shrink = 1 / detail;
    const Rect at{pen.x + glyph.offset.x * shrink, pen.y - glyph.offset.y * shrink, glyph.size.x * shrink,
                  glyph.size.y * shrink};
    const Color color = style.colored ? style.color.WithAlpha(static_cast<float>(color_.a) / 255) : color_;
    const std::size_t first = mesh.vertices.size();
    mesh.Box(glyph.texture, at, glyph.uv, color);
    // Slants only the vertices just added: a point 10 pixels above the base line moves 2 to the
    // right, one below it moves to the left.
    if (style.italic)
      for (std::size_t i = first; i < mesh.vertices.size(); ++i)
        mesh.vertices[i].position.x += (pen.y - mesh.vertices[i].position.y) * 0.2f;
  };

  for (const TextLayout::Line& line : layout.lines) {
    const Vec2 start = corner + LineStart(layout, line, box, settings_.align, settings_.verticalAlign);
    const float base = start.y + std::round(line.ascent);
    // Right end of a letter: the start of the next one, or the line width for the last. In a line
    // with dots that width includes them, so a mark or underline continues below the dots.
    const auto end = [&](std::size_t i) { return i + 1 < line.last ? layout.starts[i + 1] : line.width; };
    // Marks go into the mesh in a pass of their own, so that no mark covers a letter added before
    // it.
    for (std::size_t i = line.first; i < line.last; ++i)
      if (const Color mark = text.styles[text.letters[i].style].mark; mark.a > 0)
        mesh.Box(nullptr, {start.x + layout.starts[i], start.y, end(i) - layout.starts[i], line.height}, {}, mark);
    for (std::size_t i = line.first; i < line.last; ++i) {
      const RichText::Letter& letter = text.letters[i];
      const Vec2 pen{std::round(start.x + layout.starts[i]), base};
      if (letter.picture >= 0) {
        const auto index = static_cast<std::size_t>(letter.picture);
        const RichText::Picture& picture = text.pictures[index];
        const SpritePtr& sprite = layout.pictures[index];
        if (!sprite) {
          // The layout has reserved a square for the missing sprite, so the letters after it keep
          // their distance.
          awaitsSprites_ = true;
          continue;
        }
        const Rect part = sprite->pixels;
        const Vec2 whole = sprite->texture->Size();
        const float height = std::round(layout.looks[letter.style].ascent * TextLayout::PictureHeight);
        const Color tint = picture.colored ? picture.color : Color{};
        // The picture reaches below the base line by 12 percent of its height: at 50 pixels, 44
        // are above and 6 below.
        mesh.Box(sprite->texture.get(),
                 {pen.x, base - height * 0.88f, std::round(height * part.width / part.height), height},
                 {part.x / whole.x, part.y / whole.y, part.width / whole.x, part.height / whole.y},
                 tint.WithAlpha(static_cast<float>(color_.a) / 255));
      } else if (letter.code > ' ') {
        draw(letter.code, letter.style, pen);
      }
      if (const RichText::Style& style = text.styles[letter.style]; style.underlined) {
        // An ascent of 28 gives a bar 2 pixels thick that starts 4 pixels below the base line.
        // Both ends are rounded like the pen, so bars of neighbouring letters meet without a gap.
        const float thick = std::max(1.0f, std::round(layout.looks[letter.style].ascent / 14));
        const Color color = style.colored ? style.color.WithAlpha(static_cast<float>(color_.a) / 255) : color_;
        mesh.Box(nullptr, {pen.x, base + 2 * thick, std::round(start.x + end(i)) - pen.x, thick}, {}, color);
      }
    }
    if (line.dots >= 0) {
      // The dots take the style of the last letter left. If none is left, the first letter of the
      // line is used, and style 0 if the text has no such letter.
      const std::size_t last = line.last > line.first ? line.last - 1 : line.first;
      draw(U'\u2026', last < text.letters.size() ? text.letters[last].style : 0,
           {std::round(start.x + line.dots), base});
    }
  }
}

}  // namespace engine

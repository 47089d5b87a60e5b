/*
 * Breaks parsed letters into lines and shortens them if they do not fit. Make runs a Setter once:
 * its constructor looks up fonts and sprites and measures each letter, then Run adds line after
 * line, sums up the size and cuts to the room. Positions in starts are relative to the line of the
 * letter. The flags wasCut and brokeWord tell the caller how well the text fitted, which the
 * search for a letter size in Text relies on.
 */
#include "engine/ui/TextLayout.h"

#include <unicode/ubrk.h>

namespace engine {

namespace {

/// Finds line breaks for languages that do not separate words with blanks.
void FindBreaks(const RichText& text, std::vector<bool>& breakAfter) {
  // One iterator is opened on first use and shared by later calls, so calls must not overlap. If
  // it cannot be opened, the breaks found by Measure remain.
  static const std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)> lines = [] {
    UErrorCode error = U_ZERO_ERROR;
    return std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)>(ubrk_open(UBRK_LINE, "", nullptr, 0, &error),
                                                                      ubrk_close);
  }();
  if (!lines) return;
  std::u16string units;
  std::vector<std::size_t> letterOf;
  for (std::size_t i = 0; i < text.letters.size(); ++i) {
    const char32_t code = text.letters[i].code ? text.letters[i].code : U'\uFFFC';
    // ICU reads UTF-16, so codes above 0xFFFF become two units: U+1F600 turns into D83D and DE00.
    // The resize below then maps both units to the same letter.
    if (code > 0xFFFF) units += static_cast<char16_t>(0xD7C0 + (code >> 10));
    units += static_cast<char16_t>(code > 0xFFFF ? 0xDC00 + (code & 0x3FF) : code);
    letterOf.resize(units.size(), i);
  }
  UErrorCode error = U_ZERO_ERROR;
  // The iterator refers to units without copying them. Each call sets a new text before reading,
  // so the string of an earlier call is not used again.
  ubrk_setText(lines.get(), units.data(), static_cast<std::int32_t>(units.size()), &error);
  if (U_FAILURE(error)) return;
  // A boundary lies in front of the unit at this index, so the break belongs to the letter before
  // it. Breaks are only added here, not removed.
  for (std::int32_t at = ubrk_next(lines.get()); at != UBRK_DONE; at = ubrk_next(lines.get()))
    breakAfter[letterOf[static_cast<std::size_t>(at) - 1]] = true;
}

constexpr char32_t Dots = U'\u2026';
// Tolerance in pixels for widths, so that small rounding differences do not wrap or cut a line
// that really fits.
constexpr float Rounding = 0.5f;

// Holds references to the text and the request, so both must outlive it. Run moves the layout out
// and can be used only once.
class Setter {
 public:
  Setter(const RichText& text, const TextLayout::Request& request) : text_(text), request_(request) {
    layout_.room = request.room;
    layout_.pixelsPerUnit = request.pixelsPerUnit;
    for (const RichText::Style& style : text.styles) layout_.looks.push_back(LookOf(style));
    for (const RichText::Picture& picture : text.pictures) {
      layout_.pictures.push_back(Sprites::Find(picture.sheet, picture.name));
      // Notes the generation, so that Text can tell when a new search is worthwhile.
      if (!layout_.pictures.back()) layout_.missedPictures = Sprites::Generation();
    }
    Measure();
  }

  TextLayout Run() {
    for (std::size_t next = 0; next <= text_.letters.size();) next = AddLine(next);
    for (const TextLayout::Line& line : layout_.lines) {
      layout_.size.x = std::max(layout_.size.x, line.width);
      layout_.size.y += line.height;
    }
    CutToRoom();
    return std::move(layout_);
  }

 private:
  TextLayout::Look LookOf(const RichText::Style& style) const {
    // Sizes of styles are in units, while the request is already in pixels. A style size of 40 at
    // 2 pixels per unit and scale 1 gives 80.
    const float size = (style.size > 0 ? style.size * request_.pixelsPerUnit : request_.size) * style.scale;
    TextLayout::Look look;
    look.font = &Font::Named(style.bold && request_.font == "regular" ? "bold" : request_.font);
    look.pixels = static_cast<int>(std::clamp(std::round(size), 1.0f, 400.0f));
    look.ascent = look.font->Ascent(look.pixels);
    look.height = look.font->LineHeight(look.pixels);
    return look;
  }

  // Needs the looks and pictures, so the constructor calls it last. A newline keeps the width 0
  // from the resize.
  void Measure() {
    const std::size_t count = text_.letters.size();
    widths_.resize(count);
    breakAfter_.resize(count);
    layout_.starts.resize(count + 1);
    bool wordsRunOn = false;
    for (std::size_t i = 0; i < count; ++i) {
      const RichText::Letter& letter = text_.letters[i];
      const TextLayout::Look& look = layout_.looks[letter.style];
      const float cell = text_.styles[letter.style].cell;
      if (letter.picture >= 0) {
        const SpritePtr& picture = layout_.pictures[static_cast<std::size_t>(letter.picture)];
        const float shape = picture && picture->pixels.height > 0 ? picture->pixels.width / picture->pixels.height : 1;
        widths_[i] = std::round(look.ascent * TextLayout::PictureHeight * shape);
      } else if (letter.code == 0) {
        widths_[i] = letter.gap * static_cast<float>(look.pixels);
      } else if (letter.code != '\n') {
        widths_[i] =
            cell > 0 ? cell * static_cast<float>(look.pixels) : look.font->Get(letter.code, look.pixels).advance;
        // Kerning is added only between letters of the same style and without a fixed cell width,
        // which it would spoil.
        if (const auto* next = i + 1 < count ? &text_.letters[i + 1] : nullptr;
            next && cell == 0 && next->code > ' ' && next->style == letter.style)
          widths_[i] += look.font->Kerning(letter.code, next->code, look.pixels);
      }
      // German puts a blank before some signs, which must not start a line: "5 %", "Moment ..."
      const char32_t after = i + 1 < count ? text_.letters[i + 1].code : 0;
      breakAfter_[i] = letter.code == '-' || (letter.code == ' ' && after != '%' && after != '.');
      // A single letter from 0x0E00 upwards is enough to have ICU search the whole text. Other
      // texts break only after blanks and hyphens.
      wordsRunOn |= letter.code >= 0x0E00;
    }
    if (wordsRunOn && request_.wrap) FindBreaks(text_, breakAfter_);
  }

  /// Returns the start of the next line, or a position after the end of the text.
  std::size_t AddLine(std::size_t first) {
    const std::size_t count = text_.letters.size();
    TextLayout::Line line{.first = first};
    // The value count + 1 ends the loop in Run. A newline as the last letter returns count
    // instead, which adds an empty line.
    std::size_t next = count + 1, lastBreak = first;
    float x = 0;
    for (std::size_t i = first;; ++i) {
      line.last = i;
      if (i == count) break;
      const char32_t code = text_.letters[i].code;
      if (code == '\n') {
        next = i + 1;
        break;
      }
      // Blanks may stick out of the room and do not wrap. The test i > first leaves at least one
      // letter in each line, so Run advances even in a room of width 0.
      if (request_.wrap && code != ' ' && i > first && x + widths_[i] > request_.room.x + Rounding) {
        layout_.brokeWord |= lastBreak == first;
        // Goes back to the last break, or splits the word here if the line has none.
        next = line.last = lastBreak == first ? i : lastBreak;
        break;
      }
      // Letters behind the last break get a start here too, which the next line overwrites if the
      // text wraps there.
      layout_.starts[i] = x;
      x += widths_[i];
      if (breakAfter_[i]) lastBreak = i + 1;
    }
    // Only the last line sets the extra entry, which is the caret position after the text.
    if (next > count) layout_.starts[count] = x;
    Finish(line);
    layout_.lines.push_back(line);
    return next;
  }

  /// Blanks at the end do not count for the width.
  void Finish(TextLayout::Line& line) {
    std::size_t end = line.last;
    while (end > line.first && text_.letters[end - 1].code == ' ') --end;
    line.width = end > line.first ? layout_.starts[end - 1] + widths_[end - 1] : 0;
    // Runs at least once, so an empty line also gets a height: from its newline, from the last
    // letter at the end of the text, or from style 0.
    for (std::size_t i = line.first; i < std::max(line.last, line.first + 1); ++i) {
      const std::size_t style = i < text_.letters.size() ? text_.letters[i].style
                                : i > 0                  ? text_.letters[i - 1].style
                                                         : 0;
      line.ascent = std::max(line.ascent, layout_.looks[style].ascent);
      line.height = std::max(line.height, layout_.looks[style].height);
    }
  }

  void CutToRoom() {
    const Vec2 room = request_.room;
    float height = 0;
    std::size_t fitting = 0;
    // The last line needs no line spacing.
    for (; fitting < layout_.lines.size(); ++fitting)
      if ((height += layout_.lines[fitting].height) > room.y + 0.15f * layout_.lines[fitting].height) break;
    // The first line stays even if it is too high. The others may exceed the room by 15 percent of
    // their height: two lines of 40 fit into 75, since 80 is below 81.
    fitting = std::max<std::size_t>(fitting, 1);
    // Set before the request for dots is checked, because IsCutOff and auto size need it in either
    // case.
    layout_.wasCut = fitting < layout_.lines.size() || layout_.size.x > room.x + Rounding;
    if (!layout_.wasCut || !request_.cut) return;

    const bool linesDropped = fitting < layout_.lines.size();
    layout_.lines.resize(fitting);
    layout_.size = {};
    for (TextLayout::Line& line : layout_.lines) {
      // Lines that are too wide get dots, and so does the last one kept if others were dropped,
      // even if it is short.
      if (line.width > room.x + Rounding || (linesDropped && &line == &layout_.lines.back())) AddDots(line);
      layout_.size.x = std::max(layout_.size.x, line.width);
      layout_.size.y += line.height;
    }
  }

  void AddDots(TextLayout::Line& line) {
    const std::size_t style =
        text_.letters.empty() ? 0 : text_.letters[std::min(line.first, text_.letters.size() - 1)].style;
    const TextLayout::Look& look = layout_.looks[style];
    const float width = look.font->Get(Dots, look.pixels).advance;
    const auto end = [&] {
      return line.last > line.first ? layout_.starts[line.last - 1] + widths_[line.last - 1] : 0;
    };
    // With a room of 100 and dots of 12, letters go until the rest ends at 88 or less. Blanks
    // before the dots go too. If the dots alone are too wide, they stand at 0 in an empty line.
    while (line.last > line.first && (end() + width > request_.room.x || text_.letters[line.last - 1].code == ' '))
      --line.last;
    line.dots = end();
    // Alignment uses this width, so the dots are counted in.
    line.width = line.dots + width;
  }

  const RichText& text_;
  const TextLayout::Request& request_;
  TextLayout layout_;
  std::vector<float> widths_;
  std::vector<bool> breakAfter_;
};

}  // namespace

TextLayout TextLayout::Make(const RichText& text, const Request& request) { return Setter(text, request).Run(); }

bool TextLayout::Fits(Vec2 other) const {
  // A narrower room that still holds the longest line gives the same breaks. A wider one could
  // join lines, and a cut layout could show more, so neither is reused.
  return !wasCut && other.x <= room.x && size.x <= other.x + Rounding && size.y <= other.y;
}

}  // namespace engine

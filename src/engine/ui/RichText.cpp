/*
 * Turns UTF-8 text with tags into a flat list of letters that refer to shared tables of styles and
 * pictures by index. Parse walks through the text and gives each possible tag to Parser::Mark and
 * everything else to Parser::Add, one character at a time. The parser keeps the index of the
 * current style and a stack of open tags with the style to return to. A tag that Mark refuses is
 * not lost but appears as ordinary text.
 */
#include "engine/ui/RichText.h"

#include <unicode/utf8.h>

#include <charconv>

#include "engine/ColorText.h"

namespace engine {

// Needs `at` below the size of the text, because the macro reads the first byte before it looks at
// the length.
char32_t NextLetter(std::string_view text, std::size_t& at) {
  const auto* bytes = reinterpret_cast<const std::uint8_t*>(text.data());
  std::int32_t next = 0;
  UChar32 letter = 0;
  // In pieces, because the macro uses a small index.
  const std::size_t length = std::min<std::size_t>(text.size() - at, 4);
  U8_NEXT_OR_FFFD(bytes + at, next, static_cast<std::int32_t>(length), letter);
  at += static_cast<std::size_t>(next);
  return static_cast<char32_t>(letter);
}

void AppendLetter(std::string& text, char32_t letter) {
  char bytes[4];
  std::int32_t length = 0;
  UBool failed = false;
  U8_APPEND(reinterpret_cast<std::uint8_t*>(bytes), length, 4, static_cast<UChar32>(letter), failed);
  // Surrogates and numbers beyond Unicode fail and leave the text as it was.
  if (!failed) text.append(bytes, static_cast<std::size_t>(length));
}

namespace {

/// Reads `name=value name="value"`. A value without a name belongs to the tag itself.
std::vector<std::pair<std::string_view, std::string_view>> Attributes(std::string_view mark) {
  // For example, size=50% gives the pair size and 50%, and a name without an equals sign gets an
  // empty value. A quoted value may contain spaces; without a closing quote it reaches to the end
  // of the mark.
  std::vector<std::pair<std::string_view, std::string_view>> found;
  while (true) {
    mark.remove_prefix(std::min(mark.find_first_not_of(' '), mark.size()));
    if (mark.empty()) return found;
    const std::size_t equals = std::min(mark.find_first_of("= "), mark.size());
    const std::string_view name = mark.substr(0, equals);
    mark.remove_prefix(equals);
    std::string_view value;
    if (mark.starts_with("=\"")) {
      const std::size_t end = std::min(mark.find('"', 2), mark.size());
      value = mark.substr(2, end - 2);
      mark.remove_prefix(std::min(end + 1, mark.size()));
    } else if (mark.starts_with('=')) {
      const std::size_t end = std::min(mark.find_first_of("= ", 1), mark.size());
      value = mark.substr(1, end - 1);
      mark.remove_prefix(end);
    }
    found.emplace_back(name, value);
  }
}

struct Measure {
  float number;
  std::string_view unit;
};

std::optional<Measure> MeasureFromText(std::string_view text) {
  Measure measure{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), measure.number);
  // from_chars also accepts infinity and NaN, which would spoil the layout. For 1.5em it stops
  // before the e, since no exponent follows, and leaves em as the unit.
  if (error != std::errc{} || !std::isfinite(measure.number)) return std::nullopt;
  measure.unit = text.substr(static_cast<std::size_t>(end - text.data()));
  return measure;
}

class Parser {
 public:
  // Style 0 is the default one, to which style_ refers at the start.
  explicit Parser(RichText& text) : text_(text) { text_.styles.emplace_back(); }

  void Add(char32_t code) {
    if (code == '\t') return AddGap(2);
    // Dropping the carriage return makes a Windows line end count as one line break.
    if (code != '\r') text_.letters.push_back({code, style_, -1, 0});
  }

  /// Returns false for unknown tags.
  bool Mark(std::string_view mark) {
    if (mark.starts_with('/')) return Close(mark.substr(1));
    const auto attributes = Attributes(mark);
    if (attributes.empty()) return false;
    const auto [name, value] = attributes.front();
    if (name == "sprite") return AddPicture(attributes);
    if (name == "br") return Add('\n'), true;
    if (name == "lt") return Add('<'), true;

    // Starts from a copy of the current style, so that nested tags add up: italic within bold
    // gives both.
    RichText::Style style = text_.styles[style_];
    const std::optional<Color> color = ColorFromText(value);
    const std::optional<Measure> measure = MeasureFromText(value);
    const bool heights = measure && measure->unit == "em";
    if (name == "space" && heights) return AddGap(measure->number), true;
    if (name == "b") {
      style.bold = true;
    } else if (name == "i") {
      style.italic = true;
    } else if (name == "u") {
      style.underlined = true;
    } else if (name == "color" && color) {
      style.colored = true;
      style.color = *color;
    } else if (name == "mark" && color) {
      style.mark = *color;
    } else if (name == "mspace" && heights) {
      style.cell = measure->number;
    } else if (name == "size" && measure) {
      // 50% sets the factor to 0.5 and keeps the size; nested percentages replace each other and
      // do not multiply. Any other unit is ignored, so 30 and 30px both mean 30 canvas units.
      if (measure->unit == "%")
        style.scale = measure->number / 100;
      else
        style.size = measure->number, style.scale = 1;
    } else {
      return false;
    }
    // Must come before Use, which changes style_. The tag also counts as open if Use finds no room
    // for its style, so its closing tag still works.
    open_.emplace_back(name, style_);
    Use(style);
    return true;
  }

 private:
  static constexpr std::size_t most = 1000;  // limits styles and pictures, because texts may come from outside

  void AddGap(float heights) { text_.letters.push_back({0, style_, -1, heights}); }

  void Use(const RichText::Style& style) {
    const auto known = std::find(text_.styles.begin(), text_.styles.end(), style);
    if (known == text_.styles.end() && text_.styles.size() == most) return;
    // Calculated before push_back, which would invalidate the iterator. For a new style this is
    // the index that it is about to get.
    style_ = static_cast<std::uint16_t>(known - text_.styles.begin());
    if (known == text_.styles.end()) text_.styles.push_back(style);
  }

  // Returns to the style before the latest open tag of this name and forgets the tags opened
  // inside it. If bold is closed while italic is open within it, both end, and a later closing tag
  // for italic is shown as text.
  bool Close(std::string_view name) {
    const auto opened =
        std::find_if(open_.rbegin(), open_.rend(), [&](const auto& mark) { return mark.first == name; });
    if (opened == open_.rend()) return false;
    style_ = opened->second;
    // The base of a reverse iterator is one element further on, hence the step with next to
    // include the closed tag itself.
    open_.erase(std::next(opened).base(), open_.end());
    return true;
  }

  bool AddPicture(const std::vector<std::pair<std::string_view, std::string_view>>& attributes) {
    RichText::Picture picture;
    for (const auto& [name, value] : attributes) {
      if (name == "sprite" || name.empty()) {
        picture.sheet = value;
      } else if (name == "name") {
        picture.name = value;
      } else if (name == "color") {
        if (const auto color = ColorFromText(value)) picture.colored = true, picture.color = *color;
      }
    }
    // A picture needs a name, while sheet and colour are optional and unknown attributes are
    // skipped.
    if (picture.name.empty() || text_.pictures.size() == most) return false;
    text_.letters.push_back({0, style_, static_cast<std::int16_t>(text_.pictures.size()), 0});
    text_.pictures.push_back(std::move(picture));
    return true;
  }

  RichText& text_;
  std::uint16_t style_ = 0;
  std::vector<std::pair<std::string, std::uint16_t>> open_;  // open tags with the previous style
};

}  // namespace

RichText RichText::Parse(std::string_view text, bool marks) {
  constexpr std::size_t longestMark = 128;
  RichText result;
  // Each letter uses up at least one byte, so the vector does not have to grow.
  result.letters.reserve(text.size());
  Parser parser(result);
  for (std::size_t at = 0; at < text.size();) {
    if (marks && text[at] == '<') {
      // The end of a tag must be within 128 bytes from its start. This also keeps the search short
      // in a text with many unclosed brackets.
      const std::size_t end = text.substr(0, at + longestMark).find('>', at);
      if (end != std::string_view::npos && parser.Mark(text.substr(at + 1, end - at - 1))) {
        at = end + 1;
        continue;
      }
    }
    parser.Add(NextLetter(text, at));
  }
  return result;
}

// Replacing the opening bracket is enough, since no tag starts without it, and Mark turns the lt
// tag back into one letter. The result is meant for Parse with marks switched on.
std::string RichText::Verbatim(std::string_view text) {
  std::string result;
  for (const char letter : text) letter == '<' ? result += "<lt>" : result += letter;
  return result;
}

}  // namespace engine

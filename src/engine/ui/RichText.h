#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// A parsed text with its letters and their styles.
struct RichText {
  struct Style {
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    bool colored = false;
    Color color;
    Color mark{0, 0, 0, 0};  // background colour
    float size = 0;          // in canvas units; 0 for the size of the text element
    float scale = 1;         // factor for the size
    float cell = 0;          // fixed width in letter heights; 0 for the natural width
    bool operator==(const Style&) const = default;
  };
  struct Picture {
    std::string sheet, name;
    bool colored = false;
    Color color;
  };
  /// A character. If its code is 0, a picture or a gap.
  struct Letter {
    char32_t code = 0;
    std::uint16_t style = 0;
    std::int16_t picture = -1;
    float gap = 0;
  };

  std::vector<Letter> letters;
  std::vector<Style> styles;
  std::vector<Picture> pictures;

  static RichText Parse(std::string_view text, bool marks);
  /// Escapes all tags, so that a text with tags shows them literally.
  static std::string Verbatim(std::string_view text);
};

/// Reads the character at `at` and moves `at` past it. Invalid UTF-8 gives the replacement character.
char32_t NextLetter(std::string_view text, std::size_t& at);
void AppendLetter(std::string& text, char32_t letter);

}  // namespace engine

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// A text taken apart: its letters, and what the marks around them say.
struct RichText {
  struct Style {
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    bool colored = false;
    Color color;
    Color mark{0, 0, 0, 0};  // behind the letters
    float size = 0;          // in units; 0 for the text's own
    float scale = 1;         // of that
    float cell = 0;          // every letter as wide as so many of its heights; 0 for its own width
    bool operator==(const Style&) const = default;
  };
  struct Picture {
    std::string sheet, name;
    bool colored = false;
    Color color;
  };
  /// A character; or, where that is 0, a picture or a gap of so many letter heights.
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
  /// Written so that every mark in it shows as it stands, as part of a text with marks.
  static std::string Verbatim(std::string_view text);
};

/// The character that begins there; moves on behind it. What is not UTF-8 gives the replacement character.
char32_t NextLetter(std::string_view text, std::size_t& at);
void AppendLetter(std::string& text, char32_t letter);

}  // namespace engine

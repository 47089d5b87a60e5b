/*
 * Turns a color name or a hex code into a Color. Names are tried first and must match exactly, in
 * lower case. The forms #rgb, #rgba and #rrggbb are extended to eight digits, so that one number
 * holds all channels.
 */
#include "engine/ColorText.h"

#include <charconv>

namespace engine {

std::optional<Color> ColorFromText(std::string_view text) {
  static constexpr std::pair<std::string_view, Color> names[] = {
      {"white", {255, 255, 255, 255}}, {"black", {0, 0, 0, 255}},       {"red", {255, 0, 0, 255}},
      {"green", {0, 255, 0, 255}},     {"blue", {0, 0, 255, 255}},      {"yellow", {255, 235, 4, 255}},
      {"orange", {255, 128, 0, 255}},  {"purple", {160, 32, 240, 255}}, {"grey", {128, 128, 128, 255}},
      {"gray", {128, 128, 128, 255}},  {"clear", {0, 0, 0, 0}}};
  for (const auto& [name, color] : names)
    if (name == text) return color;

  if (text.empty() || text[0] != '#') return std::nullopt;
  text.remove_prefix(1);
  std::string digits(text);
  if (text.size() == 3 || text.size() == 4) {
    digits.clear();
    // Each short digit is doubled: "#f80" becomes "ff8800", and the next step adds "ff" for full
    // opacity.
    for (const char digit : text) digits.append(2, digit);
  }
  if (digits.size() == 6) digits += "ff";
  std::uint32_t value = 0;
  const char* end = digits.data() + digits.size();
  // from_chars stops at the first character that is no hex digit, so "12345g" is refused because
  // the end is not reached.
  if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return std::nullopt;
  const auto channel = [value](int shift) { return static_cast<std::uint8_t>(value >> shift); };
  return Color{channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace engine

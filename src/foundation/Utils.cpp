#include "foundation/Utils.h"

#include "foundation/Numbers.h"

namespace corvane {

bool IsStringASCIICharset(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return static_cast<unsigned char>(c) < 128; });
}

std::string ToRoman(std::int32_t number) {
  if (number < 0 || number > 3999) throw ArgumentError("Value must be between 1 and 3999");
  static constexpr std::pair<std::int32_t, const char*> symbols[] = {
      {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
      {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
  std::string text;
  for (const auto& [value, symbol] : symbols)
    for (; number >= value; number -= value) text += symbol;
  return text;
}

float SetPrecision(float value, std::int32_t decimals, RoundStyle style) {
  const float scale = std::pow(10.0f, static_cast<float>(decimals));
  const float scaled = value * scale;
  switch (style) {
    case RoundStyle::Down:
      return std::floor(scaled) / scale;
    case RoundStyle::Up:
      return std::ceil(scaled) / scale;
    case RoundStyle::Nearest:
      break;
  }
  return static_cast<float>(RoundHalfEven(scaled)) / scale;
}

}  // namespace corvane

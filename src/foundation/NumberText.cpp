/*
 * Converts between text and numbers without regard to the language. The parsers trim first and
 * accept a text only if all of it is used; otherwise they return an empty result. Both ToText
 * functions go through AppendText and differ in the number of digits, while ToExactText bypasses
 * it.
 */
#include "foundation/NumberText.h"

#include "foundation/TextTools.h"

namespace corvane {
namespace {

constexpr bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

template <class T>
std::optional<T> ParseFloating(std::string_view text) {
  text = Trim(text);
  if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
  // from_chars rejects a leading plus, so it is removed here. "+-5" keeps its plus and therefore
  // fails.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  if (text == "Infinity") return std::numeric_limits<T>::infinity();
  if (text == "-Infinity") return -std::numeric_limits<T>::infinity();
  // An empty text counts as a blank, which the next check rejects.
  const char last = text.empty() ? ' ' : text.back();
  // Exclude "inf" and "nan", which from_chars accepts.
  if (last != '.' && (last < '0' || last > '9')) return std::nullopt;
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (end != text.data() + text.size()) return std::nullopt;
  // from_chars leaves the value unset here and does not tell too small from too large, so strtod
  // decides: as a float, "1e-50" gives 0 and "1e39" gives an empty result.
  if (error == std::errc::result_out_of_range) {
    // Tiny numbers become zero, too large ones are errors.
    const double wide = std::strtod(std::string(text).c_str(), nullptr);
    if (std::abs(wide) > 1) return std::nullopt;
    return static_cast<T>(wide);
  }
  if (error != std::errc()) return std::nullopt;
  return value;
}

}  // namespace

std::string_view Trim(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return text;
}

std::string WithLineFeeds(std::string_view text) {
  std::string result;
  // Each round copies the text before the two characters and then skips both.
  for (std::size_t at; (at = text.find("\\n")) != text.npos; text.remove_prefix(at + 2))
    result.append(text.substr(0, at)) += '\n';
  return result.append(text);
}

std::optional<double> ParseDouble(std::string_view text) { return ParseFloating<double>(text); }
std::optional<float> ParseFloat(std::string_view text) { return ParseFloating<float>(text); }

std::optional<bool> ParseBool(std::string_view text) {
  text = Trim(text);
  if (EqualsIgnoringCase(text, "true")) return true;
  if (EqualsIgnoringCase(text, "false")) return false;
  return std::nullopt;
}

void AppendText(std::string& out, double value, int digits) {
  char buffer[32];
  char* end = buffer + sizeof buffer;
  // The limit keeps the cast within 32 bits and the result within 7 digits, so `digits` of 7 or
  // more would change nothing. NaN and infinity fail the first comparison.
  if (std::abs(value) < 1e7 && value == std::trunc(value)) {  // fast path for most numbers
    end = std::to_chars(buffer, end, static_cast<std::int32_t>(value)).ptr;
  } else if (std::isfinite(value)) {
    end = std::to_chars(buffer, end, value, std::chars_format::general, digits).ptr;
    std::replace(buffer, end, 'e', 'E');
  } else {
    out += std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    return;
  }
  out.append(buffer, end);
}

std::string ToText(double value) {
  std::string text;
  AppendText(text, value);
  return text;
}

std::string ToText(float value) {
  std::string text;
  // The widened 0.1f is about 0.100000001, which 7 digits turn back into "0.1".
  AppendText(text, value, 7);
  return text;
}

std::string ToExactText(float value) {
  // Without a precision, to_chars writes the shortest text that gives the same float again.
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

}  // namespace corvane

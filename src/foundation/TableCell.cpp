#include "foundation/NumberText.h"
#include "foundation/TableContent.h"

namespace corvane {
namespace {

/// Removes thousands separators. Empty if the text has none or has commas elsewhere: "1,2,3" is a list.
std::optional<std::string> WithoutSeparators(std::string_view cell) {
  if (cell.find(',') == cell.npos) return std::nullopt;
  std::string digits;
  for (std::size_t at = 0; at < cell.size(); ++at) {
    if (cell[at] != ',') {
      digits += cell[at];
      continue;
    }
    const std::string_view group = cell.substr(at + 1, cell.find_first_not_of("0123456789", at + 1) - (at + 1));
    if (group.size() != 3 || digits.empty() || digits.find('.') != digits.npos) return std::nullopt;
  }
  return digits;
}

/// Removes the surrounding quotes and converts line feeds.
std::string PlainText(std::string_view cell) {
  while (cell.starts_with('"')) cell.remove_prefix(1);
  while (cell.ends_with('"')) cell.remove_suffix(1);
  return WithLineFeeds(cell);
}

/// Quickly excludes most texts, which begin with a letter that no number, flag, "NaN" or "Infinity" begins with.
bool MayBeTyped(std::string_view cell) {
  constexpr std::string_view starts = "0123456789+-. \t\r\n\v\ftTfFNI";
  return !cell.empty() && starts.find(cell[0]) != starts.npos;
}

}  // namespace

std::string TypedText(std::string_view cell) {
  if (MayBeTyped(cell)) {
    if (const auto integer = ParseInteger<std::int64_t>(cell)) return std::to_string(*integer);
    if (const auto number = ParseFloat(cell)) return ToText(*number);
    if (const auto flag = ParseBool(cell)) return *flag ? "True" : "False";
  }
  return PlainText(cell);
}

std::optional<std::int64_t> TypedInteger(std::string_view cell) {
  if (const auto integer = ParseInteger<std::int64_t>(cell)) return integer;
  // The value counts, not its spelling: 12.0 and 1e3 are whole numbers, 12.5 is not.
  return ParseInteger<std::int64_t>(TypedText(WithoutSeparators(cell).value_or(std::string(cell))));
}

std::optional<float> TypedNumber(std::string_view cell) {
  if (const auto number = ParseFloat(cell)) return number;
  if (const auto number = WithoutSeparators(cell)) return ParseFloat(*number);
  return ParseFloat(PlainText(cell));
}

}  // namespace corvane

/*
 * Splits, replaces and lowers text byte by byte; the pieces of a split are views that last only as
 * long as the caller's text.
 */
#include "foundation/TextTools.h"

namespace corvane {

std::vector<std::string_view> SplitAll(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.push_back(text.substr(0, end));
  // The rest is a piece even if empty, so "a," gives two.
  pieces.push_back(text);
  return pieces;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  auto pieces = SplitAll(text, separator);
  std::erase(pieces, std::string_view());
  return pieces;
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
  // Continues behind the inserted text, so replacing a with aa ends.
  for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
  return text;
}

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + ('a' - 'A'));
  return lower;
}

}  // namespace corvane

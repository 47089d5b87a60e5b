#include "foundation/JsonScanner.h"

#include <charconv>
#include <iterator>

#include "foundation/EightBytes.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

void JsonScanner::SkipComment() {
  const std::string_view rest(at_, static_cast<std::size_t>(end_ - at_));
  const bool line = rest.starts_with("//");
  if (!line && !rest.starts_with("/*")) Fail("Unexpected character '/'");
  const std::size_t close = rest.find(line ? "\n" : "*/", 2);
  if (close == rest.npos && !line) Fail("A comment is not closed");
  at_ = close == rest.npos ? end_ : at_ + close + (line ? 1 : 2);
}

void JsonScanner::ReadWord(std::string_view word) {
  if (!std::string_view(at_, static_cast<std::size_t>(end_ - at_)).starts_with(word)) FailAtCharacter();
  at_ += word.size();
}

void JsonScanner::ReadNumber(JsonValue& value) {
  const auto storeInteger = [&](std::int64_t number) {
    if (number == static_cast<std::int32_t>(number))
      value.value_ = static_cast<std::int32_t>(number);
    else
      value.value_ = number;
  };
  const char* start = at_;
  const bool negative = Next() == '-';
  if (negative) ++at_;
  std::uint64_t digits = 0;
  const auto readDigits = [&] {
    const char* first = at_;
    if (!IsDigit(Next())) FailAtCharacter();
    for (; IsDigit(Next()); ++at_) digits = digits * 10 + static_cast<std::uint64_t>(*at_ - '0');
    return at_ - first;
  };
  if (Next() == '0')
    ++at_;
  else
    readDigits();
  const auto size = [&] { return at_ - start; };
  if (Next() != '.' && Next() != 'e' && Next() != 'E') {
    if (size() <= 18) {
      const auto number = static_cast<std::int64_t>(digits);
      return storeInteger(negative ? -number : number);
    }
    std::int64_t number = 0;
    if (std::from_chars(start, at_, number).ec == std::errc()) return storeInteger(number);
  } else {
    std::ptrdiff_t decimals = 0;
    if (Next() == '.') {
      ++at_;
      decimals = readDigits();
    }
    if (Next() != 'e' && Next() != 'E') {
      // The digits and the power of ten are both exact, so the quotient is the nearest number.
      constexpr double powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
      if (size() <= 16) {
        const double number = static_cast<double>(digits) / powers[decimals];
        value.value_ = negative ? -number : number;
        return;
      }
    } else {
      ++at_;
      if (Next() == '+' || Next() == '-') ++at_;
      readDigits();
    }
  }
  const auto number = ParseDouble({start, static_cast<std::size_t>(size())});
  if (!number) Fail("A number is too large");
  value.value_ = *number;
}

/// Skips to the next quote, escape or control character of a string.
void JsonScanner::SkipPlain(char quote) {
  for (; end_ - at_ >= 8; at_ += 8) {
    const EightBytes bytes(at_);
    if (const auto special = bytes.Equal(quote) | bytes.Equal('\\') | bytes.Below(0x20)) {
      at_ += EightBytes::First(special);
      return;
    }
  }
  while (at_ != end_ && *at_ != quote && *at_ != '\\' && static_cast<unsigned char>(*at_) >= 0x20) ++at_;
}

std::string JsonScanner::ReadString() {
  const char quote = *at_++;
  const char* start = at_;
  SkipPlain(quote);
  std::string out(start, at_);
  while (Next() == '\\') {
    ++at_;
    ReadEscape(out);
    start = at_;
    SkipPlain(quote);
    out.append(start, at_);
  }
  if (at_ == end_) Fail("A string is not closed");
  if (*at_ != quote) Fail("A string holds a control character");
  ++at_;
  return out;
}

void JsonScanner::ReadEscape(std::string& out) {
  constexpr std::string_view letters = "\"'\\/bfnrt";
  constexpr std::string_view characters = "\"'\\/\b\f\n\r\t";
  if (Next() == 'u') {
    ++at_;
    return ReadUnicode(out);
  }
  const std::size_t which = letters.find(Next());
  if (at_ == end_ || which == letters.npos) Fail("Unknown escape in a string");
  out += characters[which];
  ++at_;
}

std::uint32_t JsonScanner::ReadHex() {
  std::uint32_t code = 0;
  if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4) Fail("Broken escape in a string");
  at_ += 4;
  return code;
}

void JsonScanner::ReadUnicode(std::string& out) {
  std::uint32_t code = ReadHex();
  if (code >= 0xD800 && code < 0xDC00 && end_ - at_ >= 6 && at_[0] == '\\' && at_[1] == 'u') {
    const char* second = at_;
    at_ += 2;
    const std::uint32_t low = ReadHex();
    if (low >= 0xDC00 && low < 0xE000)
      code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
    else
      at_ = second;
  }
  if (code >= 0xD800 && code < 0xE000) code = 0xFFFD;  // half of a surrogate pair
  if (code < 0x80) {
    out += static_cast<char>(code);
    return;
  }
  const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
  out += static_cast<char>(lead[more] | (code >> (6 * more)));
  for (int i = more - 1; i >= 0; --i) out += static_cast<char>(0x80 | ((code >> (6 * i)) & 0x3F));
}

void JsonScanner::FailAtCharacter() {
  if (at_ == end_) Fail("The text ends too early");
  Fail(std::string("Unexpected character '") + *at_ + "'");
}

void JsonScanner::Fail(const std::string& what) {
  const auto line = 1 + std::count(begin_, at_, '\n');
  const auto column = at_ - std::find(std::reverse_iterator(at_), std::reverse_iterator(begin_), '\n').base() + 1;
  throw FormatError(what + ". (JSON line " + std::to_string(line) + ", column " + std::to_string(column) + ")");
}

}  // namespace corvane

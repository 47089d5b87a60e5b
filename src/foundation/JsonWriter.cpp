#include "foundation/EightBytes.h"
#include "foundation/Json.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

void AppendEscape(std::string& out, std::uint32_t unit) {
  constexpr char digits[] = "0123456789ABCDEF";
  const char escape[] = {
      '\\', 'u', digits[unit >> 12], digits[unit >> 8 & 15], digits[unit >> 4 & 15], digits[unit & 15]};
  out.append(escape, sizeof escape);
}

/// Reads the character at `at` and moves `at` past it. Invalid bytes give the replacement character.
std::uint32_t NextCharacter(std::string_view text, std::size_t& at) {
  const auto lead = static_cast<unsigned char>(text[at++]);
  const int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC2 ? 1 : 0;
  constexpr std::uint32_t smallest[] = {0x110000, 0x80, 0x800, 0x10000};
  std::uint32_t code = lead & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    if (at == text.size() || (text[at] & 0xC0) != 0x80) return 0xFFFD;
    code = code << 6 | (text[at++] & 0x3F);
  }
  return code < smallest[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000) ? 0xFFFD : code;
}

/// Finds the next character that needs an escape.
std::size_t SkipPlain(std::string_view text, std::size_t at) {
  for (; text.size() - at >= 8; at += 8) {
    const EightBytes bytes(text.data() + at);
    if (const auto special =
            bytes.Below(0x20) | bytes.NotAscii() | bytes.Equal('"') | bytes.Equal('\\') | bytes.Equal(0x7F))
      return at + static_cast<std::size_t>(EightBytes::First(special));
  }
  while (at < text.size() && text[at] >= 0x20 && text[at] <= 0x7E && text[at] != '"' && text[at] != '\\') ++at;
  return at;
}

void WriteString(std::string& out, std::string_view text) {
  out += '"';
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    at = SkipPlain(text, at);
    out.append(text, start, at - start);
    if (at == text.size()) break;
    const char c = text[at];
    if (static_cast<unsigned char>(c) < 0x80) {
      ++at;
      constexpr std::string_view special = "\"\\\b\f\n\r\t";
      constexpr std::string_view letters = "\"\\bfnrt";
      const std::size_t which = special.find(c);
      if (which == special.npos)
        AppendEscape(out, static_cast<unsigned char>(c));
      else
        (out += '\\') += letters[which];
      continue;
    }
    std::uint32_t code = NextCharacter(text, at);
    if (code >= 0x10000) {
      code -= 0x10000;
      AppendEscape(out, 0xD800 + (code >> 10));
      code = 0xDC00 + (code & 0x3FF);
    }
    AppendEscape(out, code);
  }
  out += '"';
}

template <class T>
void WriteInteger(std::string& out, T number) {
  char buffer[24];
  out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

void WriteDouble(std::string& out, double number) {
  if (!std::isfinite(number)) {  // JSON cannot express NaN and infinity
    out += "null";
    return;
  }
  const std::size_t start = out.size();
  AppendText(out, number);
  if (out.find_first_of(".E", start) == out.npos) out += ".0";
}

}  // namespace

void JsonValue::WriteTo(std::string& out) const {
  switch (GetKind()) {
    case Kind::Null:
      out += "null";
      break;
    case Kind::Boolean:
      out += std::get<bool>(value_) ? "true" : "false";
      break;
    case Kind::Int:
      WriteInteger(out, std::get<std::int32_t>(value_));
      break;
    case Kind::Long:
      WriteInteger(out, std::get<std::int64_t>(value_));
      break;
    case Kind::Double:
      WriteDouble(out, std::get<double>(value_));
      break;
    case Kind::String:
      WriteString(out, std::get<std::string>(value_));
      break;
    case Kind::Object:
      AsObject()->WriteTo(out);
      break;
    case Kind::Array:
      AsArray()->WriteTo(out);
      break;
  }
}

void JsonObject::WriteTo(std::string& out) const {
  out += '{';
  for (const auto& [name, value] : members_) {
    if (&name != &members_.front().first) out += ',';
    WriteString(out, name);
    out += ':';
    value.WriteTo(out);
  }
  out += '}';
}

void JsonArray::WriteTo(std::string& out) const {
  out += '[';
  for (const JsonValue& value : values_) {
    if (&value != &values_.front()) out += ',';
    value.WriteTo(out);
  }
  out += ']';
}

namespace {
template <class T>
std::string Written(const T& value) {
  std::string out;
  value.WriteTo(out);
  return out;
}
}  // namespace

std::string JsonValue::ToJson() const { return Written(*this); }
std::string JsonObject::ToJson() const { return Written(*this); }
std::string JsonArray::ToJson() const { return Written(*this); }

}  // namespace corvane

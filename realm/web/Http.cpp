#include "realm/web/Http.h"

#include <algorithm>
#include <charconv>

#include "foundation/Errors.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"

namespace corvane::realm {
namespace {

constexpr std::size_t maxBody = 256 * 1024 * 1024;

std::string Decode(std::string_view text, bool plusIsBlank) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ptr == text.data() + i + 3) {
      result += static_cast<char>(byte);
      i += 2;
    } else {
      result += plusIsBlank && text[i] == '+' ? ' ' : text[i];
    }
  }
  return result;
}

std::string_view Cut(std::string_view& text, std::string_view at) {
  const std::size_t place = text.find(at);
  const std::string_view head = text.substr(0, place);
  text = place == std::string_view::npos ? std::string_view() : text.substr(place + at.size());
  return head;
}

}  // namespace

HttpRequest HttpRequest::FromHead(std::string_view head) {
  std::string_view line = Cut(head, "\r\n");
  HttpRequest request;
  request.method = Cut(line, " ");
  std::string_view target = Cut(line, " ");
  if (!line.starts_with("HTTP/1.")) throw FormatError("Invalid request.");
  request.path = Decode(Cut(target, "?"), false);
  while (!head.empty()) {
    std::string_view value = Cut(head, "\r\n");
    const std::string_view name = Cut(value, ":");
    value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
    request.headers.emplace_back(name, value);
  }
  return request;
}

std::size_t HttpRequest::BodySize() const {
  const std::string_view length = Header("Content-Length");
  const auto size = length.empty() ? 0 : ParseInteger<std::size_t>(length);
  if (!size || *size > maxBody || !Header("Transfer-Encoding").empty())
    throw FormatError("The request is too long or has no length.");
  return *size;
}

std::string_view HttpRequest::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (EqualsIgnoringCase(key, name)) return value;
  return {};
}

std::vector<std::pair<std::string, std::string>> HttpRequest::Form() const {
  std::vector<std::pair<std::string, std::string>> fields;
  for (std::string_view left = body; !left.empty();) {
    std::string_view field = Cut(left, "&");
    const std::string name = Decode(Cut(field, "="), true);
    fields.emplace_back(name, Decode(field, true));
  }
  return fields;
}

void HttpReply::CutRange(std::string_view asked) {
  if (!asked.starts_with("bytes=") || asked.find(',') != std::string_view::npos) return;
  asked.remove_prefix(6);
  const std::size_t whole = body.size();
  const auto first = ParseInteger<std::size_t>(Cut(asked, "-"));
  const auto last = ParseInteger<std::size_t>(asked);
  if (!first && !last) return;
  const std::size_t begin = first ? *first : whole - std::min(*last, whole);
  const std::size_t end = first && last ? std::min(*last + 1, whole) : whole;
  if (begin >= whole || begin >= end) {
    *this = {416, "", {{"Content-Range", "bytes */" + std::to_string(whole)}}};
    return;
  }
  status = 206;
  headers.emplace_back("Content-Range",
                       "bytes " + std::to_string(begin) + "-" + std::to_string(end - 1) + "/" + std::to_string(whole));
  body = body.substr(begin, end - begin);
}

std::string HttpReply::Head() const {
  std::string head =
      "HTTP/1.1 " + std::to_string(status) + " \r\nContent-Length: " + std::to_string(body.size()) + "\r\n";
  for (const auto& [name, value] : headers) head += name + ": " + value + "\r\n";
  return head;
}

}  // namespace corvane::realm

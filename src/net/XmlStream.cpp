/*
 * Turns XML bytes that arrive in pieces into a queue of complete elements, and writes elements
 * back as text. Append feeds the parser, whose callbacks keep the root apart, build nested
 * elements on the stack open_ and move each finished child of the root to whole_, from where Next
 * takes it. The callbacks report problems through Fail, and Append throws them once the C parser
 * has returned. The byte positions received_ and begin_ limit the size even of an unfinished
 * element.
 */
#include "net/XmlStream.h"

#include <expat.h>

#include <algorithm>
#include <cstring>
#include <new>

#include "foundation/Errors.h"

namespace corvane {
namespace {

constexpr char separator = '\x01';  // separates a name from its namespace; not allowed in XML

XmlElement Named(const char* name) {
  // The parser joins both parts: "jabber:client", the separator and "iq" become the space
  // "jabber:client" and the name "iq".
  const std::string_view full = name;
  const std::size_t end = full.rfind(separator);
  if (end == full.npos) return {.name = std::string(full)};
  return {.name = std::string(full.substr(end + 1)), .space = std::string(full.substr(0, end))};
}

/// Also escapes line feeds and tabs, which XML would turn into spaces inside quotes.
void WriteEscaped(std::string_view text, std::string& out) {
  // Other control characters are dropped. The unsigned comparison keeps the bytes of UTF-8
  // characters above ASCII, which may be negative as a plain char. Double quotes can stay, since
  // attributes are written in single quotes.
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '&')
      out += "&amp;";
    else if (c == '<')
      out += "&lt;";
    else if (c == '>')
      out += "&gt;";
    else if (c == '\'')
      out += "&apos;";
    else if (c == '\t' || c == '\n' || c == '\r')
      out += c == '\t' ? "&#9;" : c == '\n' ? "&#10;" : "&#13;";
    else if (text.substr(i, 3) == "\xEF\xBF\xBE" || text.substr(i, 3) == "\xEF\xBF\xBF")
      i += 2;  // U+FFFE and U+FFFF
    else if (static_cast<unsigned char>(c) >= ' ')
      out += c;
  }
}

void Write(const XmlElement& element, std::string_view around, std::string& out) {
  // An element without its own namespace takes over its parent's, and xmlns is written only where
  // the two differ. Children are written with this result, so one declaration covers a whole
  // subtree.
  const std::string_view space = element.space.empty() ? around : element.space;
  const auto attribute = [&out](std::string_view name, std::string_view value) {
    out.append(" ").append(name).append("='");
    WriteEscaped(value, out);
    out += '\'';
  };
  out.append("<").append(element.name);
  if (space != around) attribute("xmlns", space);
  for (const auto& [name, value] : element.attributes) attribute(name, value);
  if (element.text.empty() && element.children.empty()) {
    out += "/>";
    return;
  }
  out += '>';
  WriteEscaped(element.text, out);
  for (const XmlElement& child : element.children) Write(child, space, out);
  out.append("</").append(element.name).append(">");
}

/// Newer parsers delay reading until more bytes arrive, which would hold back the last element.
void ReadAtOnce(auto parser) {
  // The parameter is auto because this test works only on an expression that depends on a template
  // parameter. With a fixed type, a library without this function would not compile.
  if constexpr (requires { XML_SetReparseDeferralEnabled(parser, XML_FALSE); })
    XML_SetReparseDeferralEnabled(parser, XML_FALSE);
}

}  // namespace

std::string_view XmlElement::Attribute(std::string_view its) const {
  for (const auto& [key, value] : attributes)
    if (key == its) return value;
  return {};
}

void XmlElement::Put(std::string_view its, std::string_view value) {
  // Replacing keeps the name unique, because XML forbids the same attribute twice in one tag.
  const auto old = std::ranges::find(attributes, its, [](const auto& attribute) { return attribute.first; });
  if (old == attributes.end())
    attributes.emplace_back(its, value);
  else
    old->second = value;
}

const XmlElement* XmlElement::Find(std::string_view its, std::string_view where) const {
  for (const XmlElement& child : children)
    if (child.name == its && (where.empty() || child.space == where)) return &child;
  return nullptr;
}

std::string_view XmlElement::TextOf(std::string_view its) const {
  const XmlElement* child = Find(its);
  return child ? std::string_view(child->text) : std::string_view();
}

std::string XmlElement::ToXml(std::string_view around) const {
  std::string xml;
  Write(*this, around, xml);
  return xml;
}

/// Callbacks of the parser, which is written in C, so exceptions must not pass through it.
struct XmlStream::Handlers {
  static void Begin(void* user, const char* name, const char** attributes) {
    XmlStream& stream = *static_cast<XmlStream*>(user);
    // The parser may still make callbacks after it was told to stop, and they must not change the
    // elements.
    if (!stream.error_.empty()) return;
    // The root is not in open_, so 16 levels below it are allowed and the 17th fails.
    if (stream.open_.size() == MostLevels) return stream.Fail("too many levels");
    XmlElement element = Named(name);
    for (; *attributes; attributes += 2) {
      // Ignore attributes of other namespaces.
      if (!std::strchr(attributes[0], separator)) element.attributes.emplace_back(attributes[0], attributes[1]);
    }
    // Keeping the root out of open_ makes an empty open_ mean "directly inside the root", which
    // End and Text rely on.
    if (!stream.root_) {
      stream.root_ = std::move(element);
      stream.begin_ = stream.Position();
    } else {
      stream.open_.push_back(std::move(element));
    }
  }
  static void End(void* user, const char*) {
    XmlStream& stream = *static_cast<XmlStream*>(user);
    if (!stream.error_.empty()) return;
    if (stream.open_.empty()) {
      stream.ended_ = true;
      return;
    }
    XmlElement element = std::move(stream.open_.back());
    stream.open_.pop_back();
    if (!stream.open_.empty()) {
      stream.open_.back().children.push_back(std::move(element));
      return;
    }
    // A long element may arrive whole in one call of Append, so its size is checked here as well
    // as there.
    const std::size_t end = stream.Position();
    if (end - stream.begin_ > MostBytes) return stream.Fail("too long an element");
    stream.begin_ = end;
    stream.whole_.push_back(std::move(element));
  }
  static void Text(void* user, const char* text, int size) {
    XmlStream& stream = *static_cast<XmlStream*>(user);
    if (stream.open_.empty())
      stream.begin_ = stream.Position();  // blanks between elements only keep the connection alive
    else
      stream.open_.back().text.append(text, static_cast<std::size_t>(size));
  }
  static void DocumentType(void* user, const char*, const char*, const char*, int) {
    static_cast<XmlStream*>(user)->Fail("a document type");
  }
};

XmlStream::XmlStream() : parser_(XML_ParserCreateNS("UTF-8", separator)) {
  if (!parser_) throw std::bad_alloc();
  Restart();
}

XmlStream::~XmlStream() { XML_ParserFree(parser_); }

void XmlStream::Restart() {
  // A reset also removes the handlers and the user data, so they are set again. The parser then
  // holds a pointer to this object, which therefore must keep its address.
  XML_ParserReset(parser_, "UTF-8");
  ReadAtOnce(parser_);
  XML_SetUserData(parser_, this);
  XML_SetElementHandler(parser_, Handlers::Begin, Handlers::End);
  XML_SetCharacterDataHandler(parser_, Handlers::Text);
  XML_SetStartDoctypeDeclHandler(parser_, Handlers::DocumentType);
  root_.reset();
  open_.clear();
  whole_.clear();
  error_.clear();
  ended_ = false;
  received_ = begin_ = 0;
}

void XmlStream::Append(std::string_view bytes) {
  received_ += bytes.size();
  const bool isRead = XML_Parse(parser_, bytes.data(), static_cast<int>(bytes.size()), XML_FALSE) == XML_STATUS_OK;
  // Limits an element that does not end: with begin_ at 1000 and 70000 bytes received, 69000
  // exceeds 65536.
  if (isRead && received_ - begin_ > MostBytes) Fail("too long an element");
  // Fail makes XML_Parse report an error too, but only that it was aborted, so a reason already in
  // error_ is kept. It stays until Restart, and further calls throw again.
  if (!isRead && error_.empty()) error_ = XML_ErrorString(XML_GetErrorCode(parser_));
  if (!error_.empty()) throw FormatError("Invalid XML stream: " + error_);
}

std::optional<XmlElement> XmlStream::Next() {
  if (whole_.empty()) return std::nullopt;
  XmlElement element = std::move(whole_.front());
  whole_.pop_front();
  return element;
}

void XmlStream::Fail(const char* reason) {
  error_ = reason;
  XML_StopParser(parser_, XML_FALSE);
}

std::size_t XmlStream::Position() const { return static_cast<std::size_t>(XML_GetCurrentByteIndex(parser_)); }

}  // namespace corvane

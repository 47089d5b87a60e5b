#pragma once

#include <cstddef>
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct XML_ParserStruct;

namespace corvane {

/// An element with its content.
struct XmlElement {
  std::string name;
  std::string space = {};  ///< when writing, empty means the namespace of the parent
  std::vector<std::pair<std::string, std::string>> attributes = {};
  std::string text = {};  ///< without the text of its children
  std::vector<XmlElement> children = {};

  /// Returns an empty text if the attribute is missing.
  std::string_view Attribute(std::string_view name) const;
  void Put(std::string_view name, std::string_view value);
  /// Returns the first child with this name, in any namespace if none is given, or null.
  const XmlElement* Find(std::string_view name, std::string_view space = {}) const;
  /// Returns an empty text if the child is missing.
  std::string_view TextOf(std::string_view name) const;

  /// `around` is the namespace of the parent. Omits characters that XML does not allow.
  std::string ToXml(std::string_view around = {}) const;
};

/// Reads elements from an XML document that stays open as long as the connection. The sender is not trusted: document
/// types and entities are rejected, and elements are limited in size.
class XmlStream {
 public:
  static constexpr std::size_t MostBytes = 64 << 10;  ///< of one element
  static constexpr std::size_t MostLevels = 16;       ///< including the element itself

  XmlStream();
  ~XmlStream();
  XmlStream(const XmlStream&) = delete;
  XmlStream& operator=(const XmlStream&) = delete;

  /// Throws FormatError if the stream is invalid. Elements that were complete before remain available.
  void Append(std::string_view bytes);
  /// Returns the next complete element.
  std::optional<XmlElement> Next();
  /// Returns the root element without its content, or null if it has not arrived.
  const XmlElement* Root() const { return root_ ? &*root_ : nullptr; }
  bool Ended() const { return ended_; }
  /// Expects a new root, as after the login. Must not be called by Append.
  void Restart();

 private:
  struct Handlers;
  void Fail(const char* reason);
  std::size_t Position() const;

  XML_ParserStruct* parser_;
  std::optional<XmlElement> root_;
  std::vector<XmlElement> open_;
  std::deque<XmlElement> whole_;
  bool ended_ = false;
  std::string error_;
  std::size_t received_ = 0;
  std::size_t begin_ = 0;  // start of the current element
};

}  // namespace corvane

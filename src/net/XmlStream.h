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

/// An element with all that is in it.
struct XmlElement {
  std::string name;
  std::string space = {};  ///< its namespace; empty in one to be written: that of the element around it
  std::vector<std::pair<std::string, std::string>> attributes = {};
  std::string text = {};  ///< its own, without that of its children
  std::vector<XmlElement> children = {};

  /// Empty when there is none.
  std::string_view Attribute(std::string_view name) const;
  void Put(std::string_view name, std::string_view value);
  /// The first child of that name, from any namespace when none is given; null when there is none.
  const XmlElement* Find(std::string_view name, std::string_view space = {}) const;
  /// The text of a child; empty when there is none.
  std::string_view TextOf(std::string_view name) const;

  /// Inside an element of the namespace `around`. Characters that XML cannot hold are left out.
  std::string ToXml(std::string_view around = {}) const;
};

/// Reads XML that never ends: a root that stays open as long as the connection, and whole elements within it. The other
/// side is not trusted: no document type, no entities of its own, and bounds for what one element may take.
class XmlStream {
 public:
  static constexpr std::size_t MostBytes = 64 << 10;  ///< of an element in the root
  static constexpr std::size_t MostLevels = 16;       ///< of elements in it, itself included

  XmlStream();
  ~XmlStream();
  XmlStream(const XmlStream&) = delete;
  XmlStream& operator=(const XmlStream&) = delete;

  /// Takes in what has arrived. Throws FormatError when the stream cannot go on; what was whole by then can be taken.
  void Append(std::string_view bytes);
  /// The next whole element in the root.
  std::optional<XmlElement> Next();
  /// The root, without what is in it; null until it has been opened.
  const XmlElement* Root() const { return root_ ? &*root_ : nullptr; }
  bool Ended() const { return ended_; }
  /// A new root comes, as after a login. Not from within Append.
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
  std::size_t begin_ = 0;  // where the element begins that is being read
};

}  // namespace corvane

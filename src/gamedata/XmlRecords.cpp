#include <pugixml.hpp>

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

constexpr std::size_t DeepestNesting = 100;  // families can contain themselves

std::string Quoted(std::string_view text) { return '\'' + std::string(text) + '\''; }

class XmlRecordReader final : public Fields {
 public:
  XmlRecordReader(std::string_view text, std::string_view file) : text_(text), buffer_(text), file_(file) {}

  /// Enters the root element and stays in it until the last `Close`.
  void Parse(std::string_view root) {
    const auto result = document_.load_buffer_inplace(
        buffer_.data(), buffer_.size(), pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
    if (!result) {
      errorAt_ = buffer_.data() + result.offset;
      throw FormatError(result.description());
    }
    const pugi::xml_node element = document_.document_element();
    if (element.name() != root) throw FormatError("the document is not a " + Quoted(root) + '.');
    Enter(element);
  }

  /// Returns the position of the current element.
  std::string Place() const { return Position(levels_.empty() ? errorAt_ : levels_.back().element.name()); }

  void Close() override {
    const Level level = levels_.back();
    if (!level.isList) ReportUnknown(level);
    known_.resize(level.firstKnown);
    levels_.pop_back();
  }

 private:
  struct Level {
    pugi::xml_node element;
    bool isList = false;
    pugi::xml_node next{};            // best guess for the next item or field
    pugi::xml_attribute attribute{};  // best guess for the next attribute
    std::size_t firstKnown = 0;
  };

  void Enter(pugi::xml_node element, bool isList = false) {
    if (levels_.size() == DeepestNesting) throw FormatError("elements are nested too deeply.");
    levels_.push_back({element, isList, element.first_child(), element.first_attribute(), known_.size()});
  }

  /// Names point into the text, so their position is known.
  std::string Position(const char* name) const {
    const std::string_view before = text_.substr(0, static_cast<std::size_t>(name - buffer_.data()));
    return " at line " + std::to_string(1 + std::ranges::count(before, '\n')) + " pos " +
           std::to_string(before.size() - (before.rfind('\n') + 1) + 1) + ' ';
  }

  void Report(const char* what, const char* name) const {
    Logger::Error(what + std::string(name) + " in file " + std::string(file_) + Position(name));
  }
  void ReportUnknown(const Level& level) const {
    const auto isKnown = [&](const void* thing) {
      return std::find(known_.begin() + static_cast<std::ptrdiff_t>(level.firstKnown), known_.end(), thing) !=
             known_.end();
    };
    for (const pugi::xml_attribute attribute : level.element.attributes())
      if (!isKnown(attribute.internal_object()) && !std::string_view(attribute.name()).starts_with("xmlns"))
        Report("got unknown attribute: ", attribute.name());
    for (const pugi::xml_node child : level.element.children())
      if (child.type() == pugi::node_element && !isKnown(child.internal_object()))
        Report("got UnknownNode: ", child.name());
  }

  /// Searches from the last match, because most files have their fields in the order of the description.
  template <class Thing, class Next>
  Thing FindFrom(Thing& likely, Thing first, std::string_view name, Next&& next) {
    const Thing start = likely;
    const auto found = [&](Thing thing) {
      known_.push_back(thing.internal_object());
      likely = next(thing);
      return thing;
    };
    for (Thing thing = start; thing; thing = next(thing))
      if (thing.name() == name) return found(thing);
    for (Thing thing = first; thing != start; thing = next(thing))
      if (thing.name() == name) return found(thing);
    return {};
  }

  pugi::xml_node FindElement(const FieldName& name) {
    Level& level = levels_.back();
    return FindFrom(level.next, level.element.first_child(), name.xml, [](auto child) { return child.next_sibling(); });
  }

  std::optional<std::string> Find(const FieldName& name) {
    if (name.isElement) {
      const pugi::xml_node element = FindElement(name);
      if (!element) return std::nullopt;
      std::string text;
      for (const pugi::xml_node piece : element.children()) text += piece.value();
      return text;
    }
    Level& level = levels_.back();
    const auto attribute = FindFrom(level.attribute, level.element.first_attribute(), name.xml,
                                    [](auto other) { return other.next_attribute(); });
    return attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
  }

  template <class T, class Parse>
  void Read(const FieldName& name, T& value, Parse&& parse) {
    const std::optional<std::string> text = Find(name);
    if (!text) return;
    const std::optional<T> parsed = parse(*text);
    if (!parsed) throw FormatError(Quoted(name.xml) + " cannot be " + Quoted(*text) + '.');
    value = *parsed;
  }

  void Value(const FieldName& name, bool& value) override {
    Read(name, value, [](std::string_view text) {
      const std::string_view digit = Trim(text);
      return digit == "1" ? true : digit == "0" ? false : ParseBool(text);
    });
  }
  void Value(const FieldName& name, std::int32_t& value) override { Read(name, value, ParseInteger<std::int32_t>); }
  void Value(const FieldName& name, float& value) override { Read(name, value, ParseFloat); }
  void Value(const FieldName& name, std::string& value) override {
    if (std::optional<std::string> text = Find(name)) value = std::move(*text);
  }
  void Value(const FieldName& name, std::int32_t& value, Members members) override {
    Read(name, value, [&](std::string_view text) {
      const auto member = std::ranges::find(members, Trim(text), &Members::value_type::second);
      return member == members.end() ? std::nullopt : std::optional(member->first);
    });
  }

  bool Open(const FieldName& name, Shape shape, bool) override {
    const pugi::xml_node element = FindElement(name);
    if (element) Enter(element, shape == Shape::List);
    return !element.empty();
  }

  /// Finds the next element that `take` accepts. Reports and skips others.
  template <class Take>
  bool NextItem(Take&& take) {
    Level& list = levels_.back();
    while (const pugi::xml_node element = list.next) {
      list.next = element.next_sibling();
      if (element.type() != pugi::node_element) continue;
      if (take(std::string_view(element.name()))) {
        Enter(element);
        return true;
      }
      Report("got UnknownNode: ", element.name());
    }
    return false;
  }
  bool OpenItem(const char* element, bool) override {
    return NextItem([&](std::string_view name) { return name == element; });
  }
  bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) override {
    return NextItem([&](std::string_view name) {
      const auto kind = std::ranges::find(kinds.Rows(), name, &RuleKinds::Row::element);
      if (kind == kinds.Rows().end()) return false;
      rule = kind->make();
      return true;
    });
  }

  std::string_view text_;
  std::string buffer_;  // modified by the parser
  std::string_view file_;
  pugi::xml_document document_;
  const char* errorAt_ = buffer_.data();
  std::vector<Level> levels_;
  std::vector<const void*> known_;  // attributes and elements that were requested, for all open levels
};

class XmlRecordWriter final : public Fields {
 public:
  explicit XmlRecordWriter(std::string_view root) { Begin(root); }
  void Close() override { element_ = element_.parent(); }

  std::string Text() const {
    struct Writer : pugi::xml_writer {
      std::string text;
      void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
    } writer;
    document_.save(writer, "  ", pugi::format_default | pugi::format_no_declaration);
    return std::move(writer.text);
  }

 private:
  void Begin(std::string_view name) { element_ = element_.append_child(std::string(name).c_str()); }

  void Write(const FieldName& name, std::string_view text) {
    const std::string xml(name.xml), value(text);
    if (xml.empty()) return;
    if (name.isElement)
      element_.append_child(xml.c_str()).text().set(value.c_str());
    else
      element_.append_attribute(xml.c_str()).set_value(value.c_str());
  }

  void Value(const FieldName& name, bool& value) override { Write(name, value ? "true" : "false"); }
  void Value(const FieldName& name, std::int32_t& value) override { Write(name, std::to_string(value)); }
  void Value(const FieldName& name, float& value) override { Write(name, ToExactText(value)); }
  void Value(const FieldName& name, std::string& value) override { Write(name, value); }
  void Value(const FieldName& name, std::int32_t& value, Members members) override {
    for (const auto& [number, member] : members)
      if (number == value) return Write(name, member);
    throw ArgumentError(Quoted(name.xml) + " has no name for " + std::to_string(value) + '.');
  }

  bool Open(const FieldName& name, Shape, bool present) override {
    if (!present || name.xml.empty()) return false;
    Begin(name.xml);
    return true;
  }
  bool OpenItem(const char* element, bool more) override {
    if (more) Begin(element);
    return more;
  }
  bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) override {
    if (rule) Begin(kinds.Of(*rule, true).element);
    return rule != nullptr;
  }

  pugi::xml_document document_;
  pugi::xml_node element_ = document_;
};

}  // namespace

void ReadXmlRecord(AnyRecord record, std::string_view root, std::string_view text, std::string_view file) {
  XmlRecordReader reader(text, file);
  try {
    reader.Parse(root);
    record.Describe(reader);
    reader.Close();
  } catch (const Error& error) {
    throw FormatError(std::string(file) + reader.Place() + error.what());
  }
}

std::string WriteXmlRecord(AnyRecord record, std::string_view root) {
  XmlRecordWriter writer(root);
  record.Describe(writer);
  return writer.Text();
}

}  // namespace corvane

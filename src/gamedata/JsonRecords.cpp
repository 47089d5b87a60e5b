/*
 * Converts records between JSON text and objects. A record describes its fields to a Fields
 * visitor: JsonRecordReader fills them from a parsed object, JsonRecordWriter appends them to a
 * text, and FieldNames only collects their names. Reader and writer keep a stack of open records
 * and lists, so each opened level needs a matching Close, including the root. The reader also
 * remembers which members were requested, and its Close rejects a record with unexpected ones.
 */
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

constexpr const char* KindMember = "binder_type";

/// Collects the names of all fields.
class FieldNames final : public Fields {
 public:
  /// Returns the fields of all kinds of a family, because a record may contain fields of other kinds.
  static const std::vector<std::string_view>& Of(const RuleKinds& kinds) {
    // Each thread builds the list of a family once, so no lock is needed. One object of each kind
    // is made just to describe itself. The list keeps views, so the names must outlive these
    // temporary objects.
    thread_local std::unordered_map<const RuleKinds*, FieldNames> families;
    const auto [family, isNew] = families.try_emplace(&kinds);
    if (isNew)
      for (const RuleKinds::Row& kind : kinds.Rows()) kind.make()->Describe(family->second);
    return family->second.names_;
  }

 private:
  void Note(const FieldName& name) { names_.push_back(name.json); }
  void Value(const FieldName& name, bool&) override { Note(name); }
  void Value(const FieldName& name, std::int32_t&) override { Note(name); }
  void Value(const FieldName& name, float&) override { Note(name); }
  void Value(const FieldName& name, std::string&) override { Note(name); }
  void Value(const FieldName& name, std::int32_t&, Members) override { Note(name); }
  bool Open(const FieldName& name, Shape, bool) override {
    Note(name);
    return false;
  }
  bool OpenItem(const char*, bool) override { return false; }
  bool OpenItem(const RuleKinds&, std::shared_ptr<Rule>&) override { return false; }
  void Close() override {}

  std::vector<std::string_view> names_;
};

class JsonRecordReader final : public Fields {
 public:
  JsonRecordReader(const JsonObject& root, std::string_view file) : Fields(true) {
    Enter({.name = file, .object = &root});
  }

  /// Returns the current position, such as "json_knight_fire.Abilities[2].Upgrades[0]".
  std::string Place() const {
    std::string place;
    for (const Level& level : levels_)
      if (level.item >= 0)
        place += '[' + std::to_string(level.item) + ']';
      else
        place += (place.empty() ? "" : ".") + std::string(level.name);
    return place;
  }

  void Close() override {
    const Level& level = levels_.back();
    // The search is only needed if fewer members were requested than exist. A rule may also
    // contain members that belong to another kind of its family; other unrequested members are
    // errors.
    if (level.object && known_.size() - level.firstKnown < level.object->Size())
      for (const auto& [name, value] : *level.object)
        if (std::find(known_.begin() + level.firstKnown, known_.end(), &value) == known_.end() &&
            !(level.family && std::ranges::count(FieldNames::Of(*level.family), name)))
          throw FormatError("unknown field '" + name + "'.");
    Leave();
  }

 private:
  // An open record or list. Records use `object` and lists use `array`. `item` is -1 unless the
  // level is an item of a list, and `family` is set only for rules.
  struct Level {
    std::string_view name;
    std::int32_t item = -1;
    const JsonObject* object = nullptr;
    const JsonArray* array = nullptr;
    const RuleKinds* family = nullptr;
    std::size_t firstKnown = 0;
    std::int32_t next = 0;
  };

  void Enter(Level level) {
    level.firstKnown = known_.size();
    levels_.push_back(level);
  }

  void Leave() {
    // Drops the members requested in this level, so that those of the parent are at the end again.
    known_.resize(levels_.back().firstKnown);
    levels_.pop_back();
  }

  /// Also returns null for a JSON null, which leaves the field unchanged.
  const JsonValue* Find(const FieldName& name) {
    const JsonValue* value = levels_.back().object->Find(name.json);
    // A null member counts as requested too, otherwise Close would report it as unknown.
    if (value) known_.push_back(value);
    return value && !value->IsNull() ? value : nullptr;
  }
  template <class T>
  void Read(const FieldName& name, T& value) {
    if (const JsonValue* found = Find(name)) value = found->To<T>(name.json);
  }

  void Value(const FieldName& name, bool& value) override { Read(name, value); }
  void Value(const FieldName& name, std::int32_t& value) override { Read(name, value); }
  void Value(const FieldName& name, float& value) override { Read(name, value); }
  void Value(const FieldName& name, std::string& value) override { Read(name, value); }

  void Value(const FieldName& name, std::int32_t& value, Members members) override {
    const JsonValue* found = Find(name);
    if (!found) return;
    const std::string* text = found->AsString();
    // A string is compared with the member names; anything else is converted to a number and
    // compared with the values. The field changes only on a match.
    const std::int32_t number = text ? 0 : found->To<std::int32_t>(name.json);
    for (const auto& [member, memberName] : members)
      if (text ? *text == memberName : number == member) {
        value = member;
        return;
      }
    throw FormatError("'" + std::string(name.json) + "' cannot be " + found->ToJson() + '.');
  }

  bool Open(const FieldName& name, Shape shape, bool) override {
    const JsonValue* found = Find(name);
    if (!found) return false;
    const Level level{.name = name.json, .object = found->AsObject(), .array = found->AsArray()};
    if (shape == Shape::List ? !level.array : !level.object)
      throw FormatError("'" + std::string(name.json) + "' is not a " + (shape == Shape::List ? "list." : "record."));
    Enter(level);
    return true;
  }

  const JsonObject* NextItem() {
    Level& list = levels_.back();
    if (list.next == static_cast<std::int32_t>(list.array->Size())) return nullptr;
    const JsonObject* object = list.array->At(list.next).AsObject();
    if (!object) throw FormatError("item " + std::to_string(list.next) + " is not a record.");
    // The index advances in the level of the list, so it survives closing the item. Enter can move
    // the levels, so `list` must not be used afterwards.
    Enter({.name = {}, .item = list.next++, .object = object});
    return object;
  }

  bool OpenItem(const char*, bool) override { return NextItem(); }

  bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) override {
    // Items of unknown kinds are reported and skipped, so that the rest of the list can still be
    // read.
    while (const JsonObject* object = NextItem()) {
      levels_.back().family = &kinds;
      const JsonValue* const type = object->Find(KindMember);
      if (type) known_.push_back(type);
      const std::string* const element = type ? type->AsString() : nullptr;
      // A missing type counts as id 0, while negative ids match no kind.
      const auto id = type && !element ? type->To<std::int32_t>(KindMember) : 0;
      for (const RuleKinds::Row& kind : kinds.Rows())
        if (element ? kind.element == *element : kind.id == id && id >= 0) {
          rule = kind.make();
          return true;
        }
      Logger::Error("failed to unbind item binder = '" + Place() +
                    "', binderType = " + (element ? *element : std::to_string(id)));
      // Leave instead of Close, because the fields of the skipped item were not requested and
      // could be rejected as unknown.
      Leave();
    }
    return false;
  }

  std::vector<Level> levels_;
  std::vector<const JsonValue*> known_;  // members that were requested, for all open levels
};

// Writes JSON without spaces between its parts. `ends_` holds the closing bracket of each open
// level, so Close need not know whether it ends a record or a list.
class JsonRecordWriter final : public Fields {
 public:
  JsonRecordWriter() { Begin('{'); }
  void Close() override {
    text_ += ends_.back();
    ends_.pop_back();
  }
  std::string Take() { return std::move(text_); }

 private:
  void Begin(char bracket) {
    text_ += bracket;
    ends_ += bracket == '{' ? '}' : ']';
  }
  void Separate() {
    // Directly after an opening bracket there is nothing to separate. A written string ends with a
    // quote, so a bracket in its content is not mistaken for one.
    if (text_.back() != '{' && text_.back() != '[') text_ += ',';
  }
  /// Returns false if JSON records do not have the field.
  bool Begin(const FieldName& name) {
    if (name.json.empty()) return false;
    Separate();
    JsonValue(name.json).WriteTo(text_);
    text_ += ':';
    return true;
  }
  void Write(const FieldName& name, const JsonValue& value) {
    if (Begin(name)) value.WriteTo(text_);
  }

  void Value(const FieldName& name, bool& value) override { Write(name, value); }
  void Value(const FieldName& name, std::int32_t& value) override { Write(name, value); }
  void Value(const FieldName& name, std::string& value) override { Write(name, value); }
  // Writes the number instead of the member's name; the reader accepts both.
  void Value(const FieldName& name, std::int32_t& value, Members) override { Write(name, value); }
  void Value(const FieldName& name, float& value) override {
    if (Begin(name)) text_ += ToExactText(value);
  }

  bool Open(const FieldName& name, Shape shape, bool present) override {
    if (!present || !Begin(name)) return false;
    Begin(shape == Shape::List ? '[' : '{');
    return true;
  }
  bool OpenItem(const char*, bool more) override {
    if (!more) return false;
    Separate();
    Begin('{');
    return true;
  }
  bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) override {
    if (!OpenItem("", rule != nullptr)) return false;
    Write(KindMember, kinds.Of(*rule, false).id);
    return true;
  }

  std::string text_;
  std::string ends_;
};

}  // namespace

void ReadJsonRecord(AnyRecord record, std::string_view text, std::string_view file) {
  // Declared outside the try block because the handler asks it for the position. By then `root` is
  // destroyed, but Place only uses names and indexes. If parsing fails there is no reader yet, and
  // the file name is used instead.
  std::optional<JsonRecordReader> reader;
  try {
    const JsonObject root = JsonObject::Parse(text);
    record.Describe(reader.emplace(root, file));
    reader->Close();
  } catch (const Error& error) {
    throw FormatError((reader ? reader->Place() : std::string(file)) + ": " + error.what());
  }
}

std::string WriteJsonRecord(AnyRecord record) {
  JsonRecordWriter writer;
  record.Describe(writer);
  writer.Close();
  return writer.Take();
}

}  // namespace corvane

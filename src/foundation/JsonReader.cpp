#include "foundation/JsonScanner.h"

namespace corvane {

/// Reads a text in a single pass.
class JsonReader : JsonScanner {
 public:
  explicit JsonReader(std::string_view text) : JsonScanner(text) {}

  JsonObject ReadObject() {
    comments_ = false;
    SkipBlanks();
    if (Next() != '{') FailExpecting("ObjectStart");
    JsonObject object;
    ReadMembers(object);
    return object;
  }

  JsonArray ReadArray() {
    comments_ = true;
    SkipBlanks();
    if (Next() != '[') FailExpecting("ArrayStart");
    JsonArray array;
    ReadElements(array);
    return array;
  }

 private:
  // More than any record needs, and few enough for the stack.
  static constexpr std::size_t DeepestNesting = 256;

  void ReadMembers(JsonObject& object) {
    Enter();
    comments_ = false;
    std::vector<JsonObject::Member>& members = object.members_;
    SkipBlanks();
    if (Next() != '}') {
      members.reserve(lastSizes_[depth_].members);
      while (true) {
        if (Next() != '"' && Next() != '\'') FailExpecting("PropertyName");
        members.emplace_back(ReadString(), nullptr);
        SkipBlanks();
        if (Next() != ':') Fail("A ':' is missing");
        ++at_;
        SkipBlanks();
        ReadValue(members.back().second);
        SkipBlanks();
        if (Next() != ',') break;
        ++at_;
        SkipBlanks();
      }
      if (Next() != '}') FailBehindValue("PropertyName");
      if (!object.IndexFrom(0)) Fail("A property occurs twice in one object");
    }
    lastSizes_[depth_].members = members.size();
    Leave();
  }

  void ReadElements(JsonArray& array) {
    Enter();
    comments_ = true;
    std::vector<JsonValue>& values = array.values_;
    SkipBlanks();
    if (Next() != ']') {
      values.reserve(lastSizes_[depth_].elements);
      while (true) {
        ReadValue(values.emplace_back());
        SkipBlanks();
        if (Next() != ',') break;
        ++at_;
        SkipBlanks();
      }
      if (Next() != ']') FailBehindValue("field token");
    }
    lastSizes_[depth_].elements = values.size();
    Leave();
  }

  void Enter() {
    if (++depth_ > DeepestNesting) Fail("Too many objects within each other");
    ++at_;
  }
  void Leave() {
    --depth_;
    ++at_;
  }

  void ReadValue(JsonValue& value) {
    switch (Next()) {
      case '{':
        ReadMembers(*value.value_.emplace<std::shared_ptr<JsonObject>>(std::make_shared<JsonObject>()));
        break;
      case '[':
        ReadElements(*value.value_.emplace<std::shared_ptr<JsonArray>>(std::make_shared<JsonArray>()));
        break;
      case '"':
      case '\'':
        value.value_.emplace<std::string>(ReadString());
        break;
      case 't':
        ReadWord("true");
        value.value_ = true;
        break;
      case 'f':
        ReadWord("false");
        value.value_ = false;
        break;
      case 'n':
        ReadWord("null");
        break;
      case '}':
      case ']':
      case '\0':
        FailExpecting("field token");
      default:
        ReadNumber(value);
    }
  }

  /// Names the next token for error messages.
  const char* TokenName() {
    switch (Next()) {
      case '\0':
        return "None";
      case '{':
        return "ObjectStart";
      case '}':
        return "ObjectEnd";
      case '[':
        return "ArrayStart";
      case ']':
        return "ArrayEnd";
      default: {
        constexpr const char* names[] = {"Null", "Boolean", "Int", "Long", "Double", "String"};
        JsonValue value;
        const char* start = at_;
        ReadValue(value);
        at_ = start;
        return names[static_cast<std::size_t>(value.GetKind())];
      }
    }
  }

  [[noreturn]] void FailExpecting(const char* expected) {
    const std::string found = TokenName();
    Fail("Expected " + std::string(expected) + " but instead found " + found);
  }

  [[noreturn]] void FailBehindValue(const char* expected) {
    if (at_ == end_) FailExpecting(expected);
    Fail("A ',' is missing");
  }

  std::size_t depth_ = 0;
  // Sizes of the last objects at the same depth. Neighbours are usually alike, so their memory is reserved at once.
  struct Sizes {
    std::size_t members = 0, elements = 0;
  };
  std::array<Sizes, DeepestNesting + 1> lastSizes_;
};

JsonObject JsonObject::Parse(std::string_view text) { return JsonReader(text).ReadObject(); }
JsonArray JsonArray::Parse(std::string_view text) { return JsonReader(text).ReadArray(); }

}  // namespace corvane

#include <iterator>

#include "foundation/EightBytes.h"
#include "foundation/Json.h"
#include "foundation/NumberText.h"

namespace corvane {

/// Goes once through a text.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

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
  // Far more than any record has, and far less than the stack can bear.
  static constexpr std::size_t DeepestNesting = 256;

  /// The character that comes now; 0 at the end, which no text may hold there either.
  char Next() const { return at_ != end_ ? *at_ : '\0'; }

  void SkipBlanks() {
    while (at_ != end_) {
      if (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')
        ++at_;
      else if (*at_ == '/' && comments_)
        SkipComment();
      else
        return;
    }
  }

  void SkipComment() {
    const std::string_view rest(at_, static_cast<std::size_t>(end_ - at_));
    const bool line = rest.starts_with("//");
    if (!line && !rest.starts_with("/*")) Fail("Unexpected character '/'");
    const std::size_t close = rest.find(line ? "\n" : "*/", 2);
    if (close == rest.npos && !line) Fail("A comment is not closed");
    at_ = close == rest.npos ? end_ : at_ + close + (line ? 1 : 2);
  }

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

  void ReadWord(std::string_view word) {
    if (!std::string_view(at_, static_cast<std::size_t>(end_ - at_)).starts_with(word)) FailAtCharacter();
    at_ += word.size();
  }

  static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

  void ReadNumber(JsonValue& value) {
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
        const auto number = negative ? -static_cast<std::int64_t>(digits) : static_cast<std::int64_t>(digits);
        return StoreInteger(value, number);
      }
      std::int64_t number = 0;
      if (std::from_chars(start, at_, number).ec == std::errc()) return StoreInteger(value, number);
    } else {
      std::ptrdiff_t decimals = 0;
      if (Next() == '.') {
        ++at_;
        decimals = readDigits();
      }
      if (Next() != 'e' && Next() != 'E') {
        // Both sides of the division are exact, so its result is the nearest number.
        constexpr double powers[] = {1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                     1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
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

  static void StoreInteger(JsonValue& value, std::int64_t number) {
    if (number == static_cast<std::int32_t>(number))
      value.value_ = static_cast<std::int32_t>(number);
    else
      value.value_ = number;
  }

  /// On to the next character of a string that is no plain one.
  void SkipPlain(char quote) {
    for (; end_ - at_ >= 8; at_ += 8) {
      const EightBytes bytes(at_);
      if (const auto special = bytes.Equal(quote) | bytes.Equal('\\') | bytes.Below(0x20)) {
        at_ += EightBytes::First(special);
        return;
      }
    }
    while (at_ != end_ && *at_ != quote && *at_ != '\\' && static_cast<unsigned char>(*at_) >= 0x20) ++at_;
  }

  std::string ReadString() {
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

  void ReadEscape(std::string& out) {
    const char c = Next();
    ++at_;
    switch (c) {
      case '"':
      case '\'':
      case '\\':
      case '/':
        out += c;
        break;
      case 'b':
        out += '\b';
        break;
      case 'f':
        out += '\f';
        break;
      case 'n':
        out += '\n';
        break;
      case 'r':
        out += '\r';
        break;
      case 't':
        out += '\t';
        break;
      case 'u':
        ReadUnicode(out);
        break;
      default:
        --at_;
        Fail("Unknown escape in a string");
    }
  }

  std::uint32_t ReadHex() {
    std::uint32_t code = 0;
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4) Fail("Broken escape in a string");
    at_ += 4;
    return code;
  }

  void ReadUnicode(std::string& out) {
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
    if (code >= 0xD800 && code < 0xE000) code = 0xFFFD;  // half a character
    if (code < 0x80) {
      out += static_cast<char>(code);
      return;
    }
    const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
    out += static_cast<char>(lead[more] | (code >> (6 * more)));
    for (int i = more - 1; i >= 0; --i) out += static_cast<char>(0x80 | ((code >> (6 * i)) & 0x3F));
  }

  /// The name of the token that comes now.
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

  [[noreturn]] void FailAtCharacter() {
    if (at_ == end_) Fail("The text ends too early");
    Fail(std::string("Unexpected character '") + *at_ + "'");
  }

  [[noreturn]] void Fail(const std::string& what) {
    const auto line = 1 + std::count(begin_, at_, '\n');
    const auto column = at_ - std::find(std::reverse_iterator(at_), std::reverse_iterator(begin_), '\n').base() + 1;
    throw FormatError(what + ". (JSON line " + std::to_string(line) + ", column " + std::to_string(column) + ")");
  }

  const char* begin_;
  const char* at_;
  const char* end_;
  std::size_t depth_ = 0;
  bool comments_ = false;
  // Of the last ones that were as deep: neighbours are mostly alike, and get their memory in one piece.
  struct Sizes {
    std::size_t members = 0, elements = 0;
  };
  std::array<Sizes, DeepestNesting + 1> lastSizes_;
};

JsonObject JsonObject::Parse(std::string_view text) { return JsonReader(text).ReadObject(); }
JsonArray JsonArray::Parse(std::string_view text) { return JsonReader(text).ReadArray(); }

}  // namespace corvane

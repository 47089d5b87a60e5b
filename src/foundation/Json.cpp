/*
 * Converts JSON values to C++ types and manages the members of JSON objects. Strict conversions
 * end in an exception that names the property, while the lenient ones return a fallback. Objects
 * keep their members in a vector, and larger ones also have an index from names to positions in
 * it. Lookups by name go through Position, and Put and Add both end in Append, so whatever changes
 * the vector must keep the index in step.
 */
#include "foundation/Json.h"

#include "foundation/NumberText.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

// Up to eight members are searched one by one. The ninth causes all nine to be indexed.
constexpr std::size_t MembersWithoutIndex = 8;

const char* KindName(JsonValue::Kind kind) {
  // The order must match Kind, which in turn follows the order of the alternatives in the variant.
  constexpr const char* names[] = {"null",     "a boolean", "an integer", "an integer",
                                   "a number", "a text",    "an object",  "an array"};
  return names[static_cast<std::size_t>(kind)];
}

std::string Prefix(std::string_view name) { return name.empty() ? "" : "JSON property '" + std::string(name) + "': "; }

[[noreturn]] void Unconvertible(const JsonValue& value, const char* wanted, std::string_view name) {
  const std::string* text = value.AsString();
  // Only the first 100 characters of a text are quoted, which keeps messages short. A text 'abc'
  // gives "the text 'abc' cannot be read as an integer."
  throw FormatError(Prefix(name) + (text ? "the text '" + text->substr(0, 100) + "'" : KindName(value.GetKind())) +
                    " cannot be read as " + wanted + ".");
}

}  // namespace

// The object moves into shared storage, so later copies of this value refer to the same object.
JsonValue::JsonValue(JsonObject v) : value_(std::make_shared<JsonObject>(std::move(v))) {}
JsonValue::JsonValue(JsonArray v) : value_(std::make_shared<JsonArray>(std::move(v))) {}

JsonObject* JsonValue::AsObject() const {
  const auto* object = std::get_if<std::shared_ptr<JsonObject>>(&value_);
  // The pointer does not own the object. It allows changes even through a const value, and copies
  // of the value see them.
  return object ? object->get() : nullptr;
}

JsonArray* JsonValue::AsArray() const {
  const auto* array = std::get_if<std::shared_ptr<JsonArray>>(&value_);
  return array ? array->get() : nullptr;
}

bool JsonValue::ToBool(std::string_view name) const {
  switch (GetKind()) {
    case Kind::Boolean:
      return std::get<bool>(value_);
    case Kind::Int:
    case Kind::Long:
    case Kind::Double:
      return ToNumber(name) != 0;
    case Kind::String:
      // Only a text that ParseBool does not recognise goes on to the error below.
      if (const auto flag = ParseBool(std::get<std::string>(value_))) return *flag;
      [[fallthrough]];
    default:
      Unconvertible(*this, "true or false", name);
  }
}

std::int64_t JsonValue::ToInteger(std::int64_t lowest, std::int64_t highest, std::string_view name) const {
  std::int64_t number = 0;
  switch (GetKind()) {
    case Kind::Boolean:
      // 0 and 1 fit every integer type, so the range check is skipped.
      return std::get<bool>(value_);
    case Kind::Int:
      number = std::get<std::int32_t>(value_);
      break;
    case Kind::Long:
      number = std::get<std::int64_t>(value_);
      break;
    case Kind::Double: {
      // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
      const double rounded = RoundHalfEven(std::get<double>(value_));
      // The limit is 2^63, the first value above the 64-bit range. The negated comparison also
      // catches NaN, for which the cast below would be undefined.
      if (!(std::abs(rounded) < 9223372036854775808.0)) throw OverflowError(Prefix(name) + "the number is too large.");
      number = static_cast<std::int64_t>(rounded);
      break;
    }
    case Kind::String:
      if (const auto parsed = ParseInteger<std::int64_t>(std::get<std::string>(value_))) {
        number = *parsed;
        break;
      }
      [[fallthrough]];
    default:
      Unconvertible(*this, "an integer", name);
  }
  // To<T> casts the result to its own type, so a number outside the limits must stop here: 300 for
  // an 8-bit integer throws instead of wrapping.
  if (number < lowest || number > highest)
    throw OverflowError(Prefix(name) + std::to_string(number) + " does not fit.");
  return number;
}

double JsonValue::ToNumber(std::string_view name) const {
  switch (GetKind()) {
    case Kind::Boolean:
      return std::get<bool>(value_);
    case Kind::Int:
      return std::get<std::int32_t>(value_);
    case Kind::Long:
      // Above 2^53, not every integer has an exact double, so large values may be rounded.
      return static_cast<double>(std::get<std::int64_t>(value_));
    case Kind::Double:
      return std::get<double>(value_);
    case Kind::String:
      if (const auto number = ParseDouble(std::get<std::string>(value_))) return *number;
      [[fallthrough]];
    default:
      Unconvertible(*this, "a number", name);
  }
}

std::string JsonValue::ToText(std::string_view name) const {
  // ToTextForm would write objects and arrays as JSON, so the strict conversion rejects them
  // first.
  if (AsObject() || AsArray()) Unconvertible(*this, "a text", name);
  return IsNull() ? std::string() : ToTextForm();
}

std::string JsonValue::ToTextForm() const {
  switch (GetKind()) {
    case Kind::Boolean:
      return std::get<bool>(value_) ? "True" : "False";
    case Kind::Double:
      // The qualification is needed because the member function ToText hides the free one.
      return corvane::ToText(std::get<double>(value_));
    case Kind::String:
      return std::get<std::string>(value_);
    default:
      return ToJson();
  }
}

bool JsonValue::IsTrue() const {
  // Unlike ToBool, this treats numbers as false, even 1.
  if (const std::string* text = AsString()) return ParseBool(*text).value_or(false);
  const bool* flag = std::get_if<bool>(&value_);
  return flag && *flag;
}

std::int64_t JsonValue::ToIntegerOr(std::int64_t fallback, std::int64_t lowest, std::int64_t highest) const {
  // Stays empty for null, booleans, objects and arrays, which therefore give the fallback.
  std::optional<std::int64_t> number;
  if (const auto* small = std::get_if<std::int32_t>(&value_))
    number = *small;
  else if (const auto* large = std::get_if<std::int64_t>(&value_))
    number = *large;
  else if (const std::string* text = AsString())
    number = ParseInteger<std::int64_t>(*text);
  else if (GetKind() == Kind::Double)
    number = ParseInteger<std::int64_t>(ToTextForm());
  return number && *number >= lowest && *number <= highest ? *number : fallback;
}

double JsonValue::ToNumberOr(double fallback, double lowest, double highest) const {
  switch (GetKind()) {
    case Kind::Int:
    case Kind::Long:
    case Kind::Double:
    case Kind::String: {
      const std::string* text = AsString();
      // ToNumber cannot throw here, because only the three number kinds reach it. Texts are parsed
      // separately for that reason.
      const std::optional<double> number = text ? ParseDouble(*text) : ToNumber({});
      // NaN and infinity fit every type.
      return number && (!std::isfinite(*number) || (*number >= lowest && *number <= highest)) ? *number : fallback;
    }
    default:
      return fallback;
  }
}

JsonObject::JsonObject(std::initializer_list<Member> members) {
  members_.reserve(members.size());
  // Goes through Add, so a repeated name in the list throws ArgumentError.
  for (const auto& [name, value] : members) Add(name, value);
}

std::uint32_t JsonObject::Position(std::string_view name) const {
  // An index that is not empty must cover all members, because there is no linear search after a
  // miss.
  if (!index_.Empty())
    return index_.Find(name, [this](std::uint32_t i) { return std::string_view(members_[i].first); });
  for (std::uint32_t i = 0; i < members_.size(); ++i)
    if (members_[i].first == name) return i;
  return NameIndex::Missing;
}

bool JsonObject::IndexFrom(std::size_t first) {
  // Small objects get no index. Each new name is only compared with all names before it.
  if (members_.size() <= MembersWithoutIndex) {
    for (std::size_t i = first; i < members_.size(); ++i)
      for (std::size_t earlier = 0; earlier < i; ++earlier)
        if (members_[earlier].first == members_[i].first) return false;
    return true;
  }
  // A new index must start with the first member, whatever the caller asked for. When the ninth
  // member arrives, `first` is 8, but the other eight are not indexed yet.
  if (index_.Empty()) {
    index_.Reserve(members_.size());
    first = 0;
  }
  const auto nameAt = [this](std::uint32_t i) { return std::string_view(members_[i].first); };
  // Stops at the first repeated name and leaves the members after it out of the index.
  for (std::size_t i = first; i < members_.size(); ++i)
    if (index_.Insert(static_cast<std::uint32_t>(i), nameAt) != NameIndex::Missing) return false;
  return true;
}

// Does not look for duplicates and ignores the result of IndexFrom. Put and Add check beforehand
// that the name is new.
void JsonObject::Append(std::string&& name, JsonValue&& value) {
  members_.emplace_back(std::move(name), std::move(value));
  if (members_.size() > MembersWithoutIndex) IndexFrom(members_.size() - 1);
}

const JsonValue* JsonObject::Find(std::string_view name) const {
  const std::uint32_t position = Position(name);
  // The pointer leads into the vector, so adding or removing members can invalidate it.
  return position == NameIndex::Missing ? nullptr : &members_[position].second;
}

const JsonValue& JsonObject::At(std::string_view name) const {
  if (const JsonValue* value = Find(name)) return *value;
  throw KeyError("No JSON property named '" + std::string(name) + "'.");
}

void JsonObject::Put(std::string_view name, JsonValue value) {
  const std::uint32_t position = Position(name);
  if (position == NameIndex::Missing)
    Append(std::string(name), std::move(value));
  else
    members_[position].second = std::move(value);
}

void JsonObject::Add(std::string name, JsonValue value) {
  // The check comes before the move, because the message still needs the name.
  if (Has(name)) throw ArgumentError("The JSON object already has a property named '" + name + "'.");
  Append(std::move(name), std::move(value));
}

bool JsonObject::Remove(std::string_view name) {
  const std::uint32_t position = Position(name);
  if (position == NameIndex::Missing) return false;
  members_.erase(members_.begin() + position);
  index_.Clear();  // the positions of all later members changed
  // Starting at the end adds nothing for eight members or fewer. With more, the empty index makes
  // IndexFrom start again at 0, so each removal from a large object indexes all remaining members.
  IndexFrom(members_.size());
  return true;
}

void JsonObject::Clear() {
  members_.clear();
  // Old positions would otherwise point past the end of the empty vector.
  index_.Clear();
}

JsonObject* JsonObject::FindObject(std::string_view name) const {
  const JsonValue* value = Find(name);
  return value ? value->AsObject() : nullptr;
}

JsonArray* JsonObject::FindArray(std::string_view name) const {
  const JsonValue* value = Find(name);
  return value ? value->AsArray() : nullptr;
}

JsonObject& JsonObject::GetObject(std::string_view name) const {
  // A missing member throws KeyError here. A member that is present but null gets as far as the
  // FormatError below.
  const JsonValue& value = At(name);
  if (JsonObject* object = value.AsObject()) return *object;
  Unconvertible(value, "an object", name);
}

JsonArray& JsonObject::GetArray(std::string_view name) const {
  const JsonValue& value = At(name);
  if (JsonArray* array = value.AsArray()) return *array;
  Unconvertible(value, "an array", name);
}

const JsonValue& JsonArray::At(std::size_t index) const {
  // The index is unsigned, so a negative number passed by a caller becomes huge and fails this
  // check too.
  if (index < values_.size()) return values_[index];
  throw KeyError("The JSON array has " + std::to_string(values_.size()) + " elements; there is no index " +
                 std::to_string(index) + ".");
}

}  // namespace corvane

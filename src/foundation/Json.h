#pragma once

#include <cstdint>
#include <initializer_list>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/Errors.h"
#include "foundation/NameIndex.h"

namespace corvane {

class JsonObject;
class JsonArray;

/// One JSON value. 32-bit, 64-bit and floating numbers stay apart, as they are written apart.
/// Objects and arrays are shared by their copies, as everyone who hands them on expects.
class JsonValue {
 public:
  enum class Kind : std::uint8_t { Null, Boolean, Int, Long, Double, String, Object, Array };

  JsonValue() = default;
  JsonValue(std::nullptr_t) {}
  template <class T>
  requires std::is_integral_v<T> JsonValue(T v) {  // a template, so that no pointer passes for a bool
    if constexpr (std::is_same_v<T, bool>)
      value_ = v;
    else if constexpr (sizeof(T) < 4 || std::is_same_v<T, std::int32_t>)
      value_ = static_cast<std::int32_t>(v);
    else
      value_ = static_cast<std::int64_t>(v);
  }
  JsonValue(double v) : value_(v) {}
  JsonValue(float v) : value_(static_cast<double>(v)) {}
  JsonValue(std::string v) : value_(std::move(v)) {}
  JsonValue(std::string_view v) : value_(std::string(v)) {}
  JsonValue(const char* v) : value_(std::string(v)) {}
  JsonValue(JsonObject v);
  JsonValue(JsonArray v);

  Kind GetKind() const { return static_cast<Kind>(value_.index()); }
  bool IsNull() const { return GetKind() == Kind::Null; }

  /// The value as it stands, or null when it is of another kind.
  const std::string* AsString() const { return std::get_if<std::string>(&value_); }
  JsonObject* AsObject() const;
  JsonArray* AsArray() const;

  /// The value converted to T (bool, an integer, a float, std::string): numbers from texts and the reverse, 1 for
  /// true, doubles rounded to even, null to the empty text. Throws FormatError or OverflowError when it cannot be;
  /// the message then begins with `name`.
  template <class T>
  T To(std::string_view name = {}) const {
    if constexpr (std::is_same_v<T, bool>)
      return ToBool(name);
    else if constexpr (std::is_integral_v<T>)
      return static_cast<T>(ToInteger(Lowest<T>, Highest<T>, name));
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(ToNumber(name));
    else
      return ToText(name);
  }

  /// Reads the text form of the value and never throws: for data from outside. What is no such number gives the
  /// fallback (also 2.5 or true for an integer); what is neither true nor false gives false.
  template <class T>
  T ToOr(T fallback) const {
    if constexpr (std::is_same_v<T, bool>)
      return IsTrue();
    else if constexpr (std::is_integral_v<T>)
      return static_cast<T>(ToIntegerOr(fallback, Lowest<T>, Highest<T>));
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(ToNumberOr(fallback, Lowest<T>, Highest<T>));
    else
      return IsNull() ? std::move(fallback) : ToTextForm();
  }

  std::string ToJson() const;
  void WriteTo(std::string& out) const;

 private:
  friend class JsonReader;
  friend class JsonScanner;
  // Conversions go through the widest type, with the ends of the one wanted.
  template <class T>
  using Widest = std::conditional_t<std::is_integral_v<T>, std::int64_t, double>;
  template <class T>
  static constexpr Widest<T> Lowest = std::numeric_limits<T>::lowest();
  template <class T>
  static constexpr Widest<T> Highest = std::is_same_v<T, std::uint64_t> ? std::numeric_limits<std::int64_t>::max()
                                                                        : std::numeric_limits<T>::max();
  bool ToBool(std::string_view name) const;
  std::int64_t ToInteger(std::int64_t lowest, std::int64_t highest, std::string_view name) const;
  double ToNumber(std::string_view name) const;
  std::string ToText(std::string_view name) const;
  bool IsTrue() const;
  std::int64_t ToIntegerOr(std::int64_t fallback, std::int64_t lowest, std::int64_t highest) const;
  double ToNumberOr(double fallback, double lowest, double highest) const;
  std::string ToTextForm() const;

  std::variant<std::monostate, bool, std::int32_t, std::int64_t, double, std::string, std::shared_ptr<JsonObject>,
               std::shared_ptr<JsonArray>>
      value_;
};

/// Members in the order in which they were read or put. Strict getters throw and name the member; `Or` getters never
/// do. A copy has members of its own, but shares the objects and arrays among them.
class JsonObject {
 public:
  using Member = std::pair<std::string, JsonValue>;

  JsonObject() = default;
  JsonObject(std::initializer_list<Member> members);

  /// Throws FormatError, saying where, for anything that does not begin with one JSON object, or when a member
  /// occurs twice. Strings may stand in single quotes, and comments may stand in arrays.
  static JsonObject Parse(std::string_view text);

  /// Null when there is no such member.
  const JsonValue* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  /// Throws KeyError when there is no such member.
  const JsonValue& At(std::string_view name) const;

  /// Replaces the value, which keeps its place, or adds the member.
  void Put(std::string_view name, JsonValue value);
  /// Throws ArgumentError when the member is there already.
  void Add(std::string name, JsonValue value);
  bool Remove(std::string_view name);
  void Clear();

  /// Converted strictly, see JsonValue::To. The fallback is for an absent member only.
  template <class T>
  T Get(std::string_view name) const {
    return At(name).To<T>(name);
  }
  template <class T>
  T Get(std::string_view name, T fallback) const {
    const JsonValue* value = Find(name);
    return value ? value->To<T>(name) : fallback;
  }
  /// Converted leniently, see JsonValue::ToOr.
  template <class T>
  T GetOr(std::string_view name, T fallback) const {
    const JsonValue* value = Find(name);
    return value ? value->ToOr<T>(std::move(fallback)) : fallback;
  }
  std::string GetOr(std::string_view name, const char* fallback) const { return GetOr<std::string>(name, fallback); }

  /// The member as object or array; null when it is absent or of another kind.
  JsonObject* FindObject(std::string_view name) const;
  JsonArray* FindArray(std::string_view name) const;
  /// The same, but anything else throws KeyError or FormatError.
  JsonObject& GetObject(std::string_view name) const;
  JsonArray& GetArray(std::string_view name) const;
  /// The elements of an array, converted strictly.
  template <class T>
  std::vector<T> GetList(std::string_view name) const;

  std::size_t Size() const { return members_.size(); }
  auto begin() const { return members_.begin(); }
  auto end() const { return members_.end(); }

  std::string ToJson() const;
  void WriteTo(std::string& out) const;

 private:
  friend class JsonReader;
  std::uint32_t Position(std::string_view name) const;
  void Append(std::string&& name, JsonValue&& value);
  /// Indexes the members from here on; false when one of them has a name that stands before it.
  bool IndexFrom(std::size_t first);

  std::vector<Member> members_;
  NameIndex index_;  // above a handful of members
};

/// Copy with parentheses: `JsonArray copy{array}` holds the array as its one value.
class JsonArray {
 public:
  JsonArray() = default;
  JsonArray(std::initializer_list<JsonValue> values) : values_(values) {}
  template <class Range>
  static JsonArray Of(const Range& range) {
    JsonArray array;
    for (const auto& value : range) array.Add(value);
    return array;
  }
  static JsonArray Parse(std::string_view text);

  void Add(JsonValue value) { values_.push_back(std::move(value)); }
  /// Throws KeyError for a bad index.
  const JsonValue& At(std::size_t index) const;
  template <class T>
  T Get(std::size_t index) const {
    return At(index).To<T>();
  }

  std::size_t Size() const { return values_.size(); }
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }

  std::string ToJson() const;
  void WriteTo(std::string& out) const;

 private:
  friend class JsonReader;
  std::vector<JsonValue> values_;
};

template <class T>
std::vector<T> JsonObject::GetList(std::string_view name) const {
  std::vector<T> list;
  for (const JsonValue& value : GetArray(name)) list.push_back(value.To<T>(name));
  return list;
}

}  // namespace corvane

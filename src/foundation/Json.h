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

/// A JSON value. Keeps 32-bit, 64-bit and floating-point numbers apart, because they are written differently. Copies
/// share objects and arrays.
class JsonValue {
 public:
  enum class Kind : std::uint8_t { Null, Boolean, Int, Long, Double, String, Object, Array };

  JsonValue() = default;
  JsonValue(std::nullptr_t) {}
  template <class T>
  requires std::is_integral_v<T> JsonValue(T v) {  // a template, so that pointers do not convert to bool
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

  /// Return the value, or null if it has another type.
  const std::string* AsString() const { return std::get_if<std::string>(&value_); }
  JsonObject* AsObject() const;
  JsonArray* AsArray() const;

  /// Converts the value to bool, an integer, a float or std::string. Converts between numbers and texts, true to 1, and
  /// null to an empty text. Rounds doubles to the nearest integer, halves to even. Throws FormatError or OverflowError
  /// if the value cannot be converted. The message begins with `name`.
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

  /// For data from outside: reads the text form of the value and never throws. Returns the fallback for invalid
  /// numbers, including 2.5 and true for an integer. Flags ignore the fallback: only true and the text "true" are true.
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
  // Converts by way of the widest type, within the limits of the target type.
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

/// Keeps its members in the order in which they were read or added. Strict getters throw and name the member, `Or`
/// getters never throw. Copies have their own members, but share nested objects and arrays.
class JsonObject {
 public:
  using Member = std::pair<std::string, JsonValue>;

  JsonObject() = default;
  JsonObject(std::initializer_list<Member> members);

  /// Throws FormatError with the position if the text does not begin with a JSON object or if a member occurs twice.
  /// Accepts strings in single quotes, and comments inside arrays.
  static JsonObject Parse(std::string_view text);

  /// Returns null if the member is missing.
  const JsonValue* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  /// Throws KeyError if the member is missing.
  const JsonValue& At(std::string_view name) const;

  /// Adds the member, or replaces its value and keeps its position.
  void Put(std::string_view name, JsonValue value);
  /// Throws ArgumentError if the member exists.
  void Add(std::string name, JsonValue value);
  bool Remove(std::string_view name);
  void Clear();

  /// Converts strictly like JsonValue::To. Returns the fallback only if the member is missing.
  template <class T>
  T Get(std::string_view name) const {
    return At(name).To<T>(name);
  }
  template <class T>
  T Get(std::string_view name, T fallback) const {
    const JsonValue* value = Find(name);
    return value ? value->To<T>(name) : fallback;
  }
  /// Converts leniently like JsonValue::ToOr.
  template <class T>
  T GetOr(std::string_view name, T fallback) const {
    const JsonValue* value = Find(name);
    return value ? value->ToOr<T>(std::move(fallback)) : fallback;
  }
  std::string GetOr(std::string_view name, const char* fallback) const { return GetOr<std::string>(name, fallback); }

  /// Return null if the member is missing or has another type.
  JsonObject* FindObject(std::string_view name) const;
  JsonArray* FindArray(std::string_view name) const;
  /// Throw KeyError or FormatError if the member is missing or has another type.
  JsonObject& GetObject(std::string_view name) const;
  JsonArray& GetArray(std::string_view name) const;
  /// Converts the elements of an array strictly.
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
  /// Indexes the members from this position on. Returns false if a name occurs twice.
  bool IndexFrom(std::size_t first);

  std::vector<Member> members_;
  NameIndex index_;  // only used for objects with more than a few members
};

/// Use parentheses to copy an array: `JsonArray copy{array}` creates an array that contains the other one.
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
  /// Throws KeyError if the index is out of range.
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

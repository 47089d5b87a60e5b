#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/Errors.h"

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
  JsonValue(bool v) : value_(v) {}
  template <class T>
  requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) JsonValue(T v) {
    if constexpr (sizeof(T) < 4 || std::is_same_v<T, std::int32_t>)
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
  /// true, doubles rounded to even. Throws FormatError or OverflowError when it cannot be.
  template <class T>
  T To() const;

  /// The same, but anything that cannot be converted gives the fallback: for data from outside.
  template <class T>
  T ToOr(T fallback) const;

  std::string ToJson() const;

 private:
  std::variant<std::monostate, bool, std::int32_t, std::int64_t, double, std::string, std::shared_ptr<JsonObject>,
               std::shared_ptr<JsonArray>>
      value_;
};

/// Members in the order in which they were read or put. Strict getters throw and name the member; `Or` getters never
/// do.
class JsonObject {
 public:
  using Member = std::pair<std::string, JsonValue>;

  JsonObject() = default;
  JsonObject(std::initializer_list<Member> members);

  /// Throws FormatError, saying where, for anything that is not one JSON object.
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

  template <class T>
  T Get(std::string_view name) const;
  template <class T>
  T GetOr(std::string_view name, T fallback) const {
    const JsonValue* value = Find(name);
    return value ? value->ToOr<T>(std::move(fallback)) : fallback;
  }
  std::string GetOr(std::string_view name, const char* fallback) const { return GetOr<std::string>(name, fallback); }
  /// The member as object or array; null when it is absent or of another kind.
  JsonObject* FindObject(std::string_view name) const;
  JsonArray* FindArray(std::string_view name) const;

  std::size_t Size() const { return members_.size(); }
  auto begin() const { return members_.begin(); }
  auto end() const { return members_.end(); }

  std::string ToJson() const;

 private:
  std::vector<Member> members_;
  // Made above a handful of members; positions by name.
  struct Index;
  std::shared_ptr<Index> index_;
};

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

  std::size_t Size() const { return values_.size(); }
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }

  std::string ToJson() const;

 private:
  std::vector<JsonValue> values_;
};

}  // namespace corvane

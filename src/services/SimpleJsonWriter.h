#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/DateTime.h"

namespace corvane {

/// The JSON format of the publisher's tracking service. Omits absent texts, lists and records, and numbers and dates
/// that are 0. Numbers are as short as possible, dates are milliseconds since 1970.
///
///   SimpleJsonWriter json;
///   json("u", user)("r", reason);
class SimpleJsonWriter {
 public:
  /// Adds a member. Records implement `ToJson`.
  template <class T>
  SimpleJsonWriter& operator()(std::string_view name, const T& value) {
    if constexpr (std::is_enum_v<T>) {
      Number(name, static_cast<std::int64_t>(value));
    } else if constexpr (std::is_same_v<T, bool>) {
      Begin(name) += value ? "true" : "false";
    } else if constexpr (std::is_integral_v<T>) {
      Number(name, value);
    } else {
      Member(name, value);
    }
    return *this;
  }

  std::string ToString() const { return '{' + text_ + '}'; }

 private:
  template <class T>
  void Member(std::string_view name, const std::optional<T>& value) {
    if (value) (*this)(name, *value);
  }
  template <class Record>
  void Member(std::string_view name, const std::vector<Record>& records) {
    std::string& out = Begin(name) += '[';
    for (const Record& record : records) (out += &record == records.data() ? "" : ",") += Object(record);
    out += ']';
  }
  template <class Record>
  void Member(std::string_view name, const Record& record) {
    Begin(name) += Object(record);
  }
  void Member(std::string_view name, const std::string& text);
  void Member(std::string_view name, double number);
  void Member(std::string_view name, DateTime date);
  void Member(std::string_view name, const std::vector<std::optional<std::int32_t>>& numbers);
  void Number(std::string_view name, std::int64_t number);

  template <class Record>
  static std::string Object(const Record& record) {
    SimpleJsonWriter json;
    record.ToJson(json);
    return json.ToString();
  }
  std::string& Begin(std::string_view name);

  std::string text_;
};

}  // namespace corvane

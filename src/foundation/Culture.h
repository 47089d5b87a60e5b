#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "foundation/DateTime.h"

namespace corvane {

/// A value that fills a place of a text, such as {0} or {1:N0}.
class FormatArgument : public std::variant<std::string, std::int64_t, float, double, DateTime> {
 public:
  using variant::variant;
  FormatArgument(std::string_view text) : variant(std::string(text)) {}
  FormatArgument(const char* text) : variant(std::string(text)) {}
};

/// The way a language writes and sorts texts, numbers and dates. Immutable. Any thread.
class Culture {
 public:
  /// Takes a name such as "en-US". Unknown names give the invariant culture.
  static const Culture& Named(std::string_view name);
  /// Returns null for unknown names.
  static const Culture* Find(std::string_view name);
  static const Culture& Invariant();
  /// The culture of the player's language, set by the localisation.
  static const Culture& Current();
  static void SetCurrent(const Culture& culture);

  virtual ~Culture() = default;
  virtual const std::string& Name() const = 0;

  /// Fills the places of a text. {0} takes any argument, {1:N0} a grouped number, {1:0.##} a number with at most two
  /// decimals, {2:HH:mm} a time. {0,8} pads the value on the left to eight characters, {0,-8} on the right. {{ gives a
  /// brace. Throws FormatError for missing arguments, unbalanced braces and unknown formats.
  virtual std::string Format(std::string_view text, std::span<const FormatArgument> arguments) const = 0;
  std::string Format(std::string_view text, std::initializer_list<FormatArgument> arguments) const {
    return Format(text, std::span(arguments.begin(), arguments.size()));
  }

  /// Negative, 0 or positive, in the order of the language's dictionaries.
  virtual int Compare(std::string_view a, std::string_view b) const = 0;
  virtual std::string ToUpper(std::string_view text) const = 0;
  virtual std::string ToLower(std::string_view text) const = 0;
};

}  // namespace corvane

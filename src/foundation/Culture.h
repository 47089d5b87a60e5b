#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "foundation/DateTime.h"

namespace corvane {

/// What can stand in the place of a text: {0}, {1:N0}.
class FormatArgument : public std::variant<std::string, std::int64_t, float, double, DateTime> {
 public:
  using variant::variant;
  FormatArgument(std::string_view text) : variant(std::string(text)) {}
  FormatArgument(const char* text) : variant(std::string(text)) {}
};

/// How texts, numbers and dates are written and ordered in one language. Immutable; any thread.
class Culture {
 public:
  /// Named like "en-US"; an unknown name gives the invariant culture.
  static const Culture& Named(std::string_view name);
  /// The same, but null for an unknown name.
  static const Culture* Find(std::string_view name);
  static const Culture& Invariant();
  /// The player's own, which the localisation sets.
  static const Culture& Current();
  static void SetCurrent(const Culture& culture);

  virtual ~Culture() = default;
  virtual const std::string& Name() const = 0;

  /// Fills the places of a text: {0}, {1:N0} for a grouped number, {1:0.##} for at most two decimals, {2:HH:mm} for a
  /// time, {0,8} to fill eight columns from the left, {0,-8} from the right; {{ stands for a brace. A place without an
  /// argument, broken braces or an unknown form throw FormatError.
  virtual std::string Format(std::string_view text, std::span<const FormatArgument> arguments) const = 0;
  std::string Format(std::string_view text, std::initializer_list<FormatArgument> arguments) const {
    return Format(text, std::span(arguments.begin(), arguments.size()));
  }

  /// Below, at or above 0, as the language orders its words.
  virtual int Compare(std::string_view a, std::string_view b) const = 0;
  virtual std::string ToUpper(std::string_view text) const = 0;
  virtual std::string ToLower(std::string_view text) const = 0;
};

}  // namespace corvane

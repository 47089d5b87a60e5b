#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Whether the player is far enough for something: cells of many tables hold conditions between commas, such as
/// "min_account_level 10, quest_completed first_steps".
class ConditionsChecker {
 public:
  /// True when there is none; false when nobody is logged in. What is unknown or malformed is reported and not met.
  static bool HasMetAllConditions(std::string_view conditionsString);

  /// The words behind a keyword, in lower case and as many as it takes.
  struct Arguments {
    std::string_view condition;
    std::vector<std::string_view> words;

    std::string operator[](std::size_t index) const { return std::string(words[index]); }
    /// Nothing, which is reported, when it is no whole number.
    std::optional<std::int32_t> GetInt(std::size_t index) const;
  };
  struct Condition {
    std::string_view keyword;
    std::string_view name;  ///< in reports
    std::size_t argumentCount;
    bool (*holds)(const Arguments& arguments);
  };
  /// Features add at the start what they can answer. The table given must stay.
  static void Add(std::span<const Condition> conditions);
};

}  // namespace corvane

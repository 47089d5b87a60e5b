#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Checks the conditions in table cells, such as "min_account_level 10, quest_completed first_steps".
class ConditionsChecker {
 public:
  /// Returns true if there are no conditions, and false if nobody is logged in. Reports unknown and invalid conditions
  /// and returns false.
  static bool HasMetAllConditions(std::string_view conditionsString);

  /// The lower-case words after a keyword.
  struct Arguments {
    std::string_view condition;
    std::vector<std::string_view> words;

    std::string operator[](std::size_t index) const { return std::string(words[index]); }
    /// Reports invalid numbers and returns nothing.
    std::optional<std::int32_t> GetInt(std::size_t index) const;
  };
  struct Condition {
    std::string_view keyword;
    std::string_view name;  ///< for error reports
    std::size_t argumentCount;
    bool (*holds)(const Arguments& arguments);
  };
  /// Adds the conditions of a feature. The table must stay valid.
  static void Add(std::span<const Condition> conditions);
};

}  // namespace corvane

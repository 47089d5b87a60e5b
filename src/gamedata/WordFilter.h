#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace corvane {

/// Finds the words that players must not write to each other.
class WordFilter {
 public:
  /// Lets everything through.
  WordFilter() = default;
  /// A regular expression, for any letter case. One that cannot be used is reported, and lets everything through.
  explicit WordFilter(std::string_view expression);

  /// Every occurrence of what the filter finds becomes the replacement, also those within longer words.
  std::string Replace(std::string text, std::string_view replacement) const;

 private:
  struct Expression;
  std::shared_ptr<const Expression> expression_;
};

}  // namespace corvane

#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace corvane {

/// Finds words that players must not send to each other.
class WordFilter {
 public:
  /// Does not filter anything.
  WordFilter() = default;
  /// Takes a regular expression, which ignores case. Reports an invalid one and then does not filter.
  explicit WordFilter(std::string_view expression);

  /// Replaces every match, even inside longer words.
  std::string Replace(std::string text, std::string_view replacement) const;

 private:
  struct Expression;
  std::shared_ptr<const Expression> expression_;
};

}  // namespace corvane

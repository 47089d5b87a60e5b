#include "gamedata/WordFilter.h"

#include <unicode/regex.h>

#include "foundation/Logger.h"

namespace corvane {
namespace {

icu::UnicodeString Wide(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
}

/// Limits the work for one text to some milliseconds, because regular expressions can take extremely long.
constexpr std::int32_t timeLimit = 10;

}  // namespace

struct WordFilter::Expression {
  std::unique_ptr<icu::RegexPattern> pattern;
};

WordFilter::WordFilter(std::string_view expression) {
  UErrorCode status = U_ZERO_ERROR;
  UParseError place{};
  std::unique_ptr<icu::RegexPattern> pattern(
      icu::RegexPattern::compile(Wide(expression), UREGEX_CASE_INSENSITIVE, place, status));
  if (U_SUCCESS(status))
    expression_ = std::make_shared<Expression>(Expression{std::move(pattern)});
  else
    Logger::Error("Cannot use a word filter", Logger::LocalAndRemote,
                  {{"error", u_errorName(status)}, {"offset", std::to_string(place.offset)}});
}

std::string WordFilter::Replace(std::string text, std::string_view replacement) const {
  if (!expression_) return text;
  icu::UnicodeString wide = Wide(text);
  const icu::UnicodeString original = wide;
  UErrorCode status = U_ZERO_ERROR;
  const std::unique_ptr<icu::RegexMatcher> matcher(expression_->pattern->matcher(original, status));
  if (U_SUCCESS(status)) matcher->setTimeLimit(timeLimit, status);
  while (U_SUCCESS(status) && matcher->find(status))
    if (const icu::UnicodeString word = matcher->group(status); !word.isEmpty())
      wide.findAndReplace(word, Wide(replacement));
  text.clear();
  return wide.toUTF8String(text);
}

}  // namespace corvane

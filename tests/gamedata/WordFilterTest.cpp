#include "gamedata/WordFilter.h"

#include <gtest/gtest.h>

#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(WordFilter, ReplacesMatches) {
  const LogLines log;
  struct {
    const char *expression, *text, *expected;
  } const cases[] = {
      {R"(\b(darn|mist)\w*)", "Darn! MIST, darned", "@#$!! @#$!, @#$!"},
      {"m\u00fcll", "So ein M\u00dcLL!", "So ein @#$!!"},
      {R"(\bdarn\b)", "darn, darnation", "@#$!, @#$!ation"},
      {"x*", "abc", "abc"},
      {"(unclosed", "abc (unclosed", "abc (unclosed"},
      {"(a*)*b", "aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaac",
       "aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaac"},
  };
  for (const auto& [expression, text, expected] : cases)
    EXPECT_EQ(WordFilter(expression).Replace(text, "@#$!"), expected) << expression;
  EXPECT_TRUE(log.Contain("Cannot use a word filter"));
}

}  // namespace
}  // namespace corvane

/*
 * Checks that built-in files are found by path regardless of letter case, and that unknown files
 * and bundles come back empty rather than throwing.
 */
#include "assets/Assets.h"

#include <algorithm>

#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(AssetsTest, FindsBuiltInFilesByPathInAnyCase) {
  EXPECT_TRUE(Assets::ReadBuiltIn("Templates/STYLESHEET").Text().starts_with('{'));
  EXPECT_FALSE(Assets::ReadBuiltIn("templates/none"));
  EXPECT_TRUE(std::ranges::count(Assets::BuiltInNames("templates"), "templates/stylesheet"));
  const LogLines log;
  EXPECT_FALSE(Assets::Load("no-bundle", "x").Get());
}

}  // namespace
}  // namespace corvane

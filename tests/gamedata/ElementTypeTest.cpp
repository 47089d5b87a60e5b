#include "gamedata/ElementType.h"

#include <gtest/gtest.h>

#include "gamedata/StatType.h"

namespace corvane {
namespace {

TEST(ElementTypeTest, ElementsHaveAdvantagesOverOthers) {
  // D is a disadvantage, A an advantage. Rows are attackers and columns targets, in the order of the enumeration.
  constexpr std::string_view table[] = {"-AD-----", "D-A-----", "AD------", "----A---",
                                        "---A----", "------A-", "-----A--", "--------"};
  for (const auto& [base, name] : elementNames)
    for (const auto& [target, targetName] : elementNames) {
      const char expected = table[static_cast<std::size_t>(base)][static_cast<std::size_t>(target)];
      EXPECT_EQ("D-A"[static_cast<std::size_t>(compareElement(base, target))], expected) << name << ' ' << targetName;
    }
}

TEST(StatTypeTest, SomeStatsArePercentages) {
  for (const StatType stat : {StatType::Dodge, StatType::Crit, StatType::DamageLimit})
    EXPECT_TRUE(isStatPercentage(stat)) << static_cast<int>(stat);
  for (const StatType stat : {StatType::Power, StatType::Speed, StatType::PowerScore})
    EXPECT_FALSE(isStatPercentage(stat)) << static_cast<int>(stat);
}

}  // namespace
}  // namespace corvane

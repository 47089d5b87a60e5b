/*
 * Checks how guild levels, grade text keys and the unlock level are derived. The level and unlock
 * lookups read the current GameData, so their tests install a small table set first.
 */
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"

#include <gtest/gtest.h>

#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(GuildLookups, LevelsFollowFromExperience) {
  GameData::SetCurrent(SmallGameData({{"guild_levels", "level,xpRequired\n1,0\n2,100\n3,300"}}));
  // The fraction covers the span between two levels: 150 lies (150 - 100) / (300 - 100) = 0.25 of
  // the way. At the top level it stays 1.
  for (const auto& [xp, level, fraction] :
       {std::tuple{0, 1, 0.0f}, {99, 1, 0.99f}, {100, 2, 0.0f}, {150, 2, 0.25f}, {300, 3, 1.0f}, {999, 3, 1.0f}}) {
    EXPECT_EQ(GuildLevelForXP(xp), level) << xp;
    EXPECT_EQ(FractionTowardsNextGuildLevel(xp), fraction) << xp;
  }
  EXPECT_EQ(GuildXPForLevel(3), 300);
  // A level beyond the table needs the largest 32-bit amount, so no smaller experience reaches it.
  EXPECT_EQ(GuildXPForLevel(4), 2147483647);
}

TEST(GuildLookups, GradesHaveTextKeys) {
  EXPECT_EQ(GuildMemberGradeStringIDByGrade("officer"), "guild_grade_officer");
  EXPECT_EQ(GuildMemberGradeShortStringIDByGrade("pledge"), "guild_grade_short_pledge");
  EXPECT_EQ(GuildMemberGradeStringIDByGrade("Owner"), "");
}

TEST(GuildLookups, GuildsUnlockAtALevel) {
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"guilds_unlockedLevel": 7})"}}));
  EXPECT_TRUE(GetGuildsLocked(6));
  EXPECT_FALSE(GetGuildsLocked(7));
}

}  // namespace
}  // namespace corvane

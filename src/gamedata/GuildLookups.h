#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

// Guild levels start at 1.
std::int32_t GuildLevelForXP(std::int32_t xp);
/// Returns a number that no guild reaches if the level is above the highest one.
std::int32_t GuildXPForLevel(std::int32_t level);
/// Returns 0 to 1. At the highest level it is 1.
float FractionTowardsNextGuildLevel(std::int32_t xp);

/// Returns the text key of a grade, or an empty text for unknown grades.
std::string GuildMemberGradeStringIDByGrade(std::string_view grade);
std::string GuildMemberGradeShortStringIDByGrade(std::string_view grade);

/// Checks whether the player's level is too low for guilds, and returns the text that says so.
bool GetGuildsLocked(std::int32_t accountLevel);
std::string GetGuildsLockedText(std::string_view key);

}  // namespace corvane

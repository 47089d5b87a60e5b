#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

// Guild levels count from 1.
std::int32_t GuildLevelForXP(std::int32_t xp);
/// More than any guild has, for a level that there is none of.
std::int32_t GuildXPForLevel(std::int32_t level);
/// From 0 to 1; at the highest level 1.
float FractionTowardsNextGuildLevel(std::int32_t xp);

/// The key of a grade's name; empty for an unknown grade.
std::string GuildMemberGradeStringIDByGrade(std::string_view grade);
std::string GuildMemberGradeShortStringIDByGrade(std::string_view grade);

/// Whether the player's level is too low for guilds, and the text that says so.
bool GetGuildsLocked(std::int32_t accountLevel);
std::string GetGuildsLockedText(std::string_view key);

}  // namespace corvane

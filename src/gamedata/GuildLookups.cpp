/*
 * Answers questions about guild levels, grades and the level that unlocks guilds, reading the
 * current game data on each call. Level n is row n - 1 of guildLevelsData, so the rows must be in
 * ascending order of xpRequired. The progress function combines the two conversions between XP and
 * level.
 */
#include "gamedata/GuildLookups.h"

#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

std::int32_t LevelCount() { return static_cast<std::int32_t>(GameData::Current().guildLevelsData.Size()); }
std::int32_t UnlockedLevel() { return GameData::Current().gameDefs.Get<std::int32_t>("guilds_unlockedLevel"); }

std::string OfGrade(const char* textKey, std::string_view grade) {
  // The list keeps an unknown grade from turning into a text key that may not exist.
  for (const std::string_view known : {"owner", "officer", "member", "pledge"})
    if (grade == known) return textKey + std::string(grade);
  return {};
}

}  // namespace

std::int32_t GuildLevelForXP(std::int32_t xp) {
  std::int32_t level = 0;
  for (const Row row : GameData::Current().guildLevelsData) {
    // With rows at 0, 100 and 300, an xp of 150 passes two rows and gives level 2.
    if (row.GetOr("xpRequired", 0) > xp) break;
    ++level;
  }
  return level;
}

std::int32_t GuildXPForLevel(std::int32_t level) {
  constexpr std::int32_t unreachable = std::numeric_limits<std::int32_t>::max();
  if (level < 1) return 0;
  if (level > LevelCount()) return unreachable;
  return GameData::Current().guildLevelsData[static_cast<std::size_t>(level - 1)].GetOr("xpRequired", unreachable);
}

float FractionTowardsNextGuildLevel(std::int32_t xp) {
  const std::int32_t level = GuildLevelForXP(xp);
  // The highest level has no next threshold to divide by. An empty table also ends here, with
  // level 0.
  if (level == LevelCount()) return 1;
  const std::int32_t reached = GuildXPForLevel(level);
  // With the same rows, 150 gives (150 - 100) / (300 - 100) = 0.25.
  return static_cast<float>(xp - reached) / static_cast<float>(GuildXPForLevel(level + 1) - reached);
}

std::string GuildMemberGradeStringIDByGrade(std::string_view grade) { return OfGrade("guild_grade_", grade); }
std::string GuildMemberGradeShortStringIDByGrade(std::string_view grade) {
  return OfGrade("guild_grade_short_", grade);
}

bool GetGuildsLocked(std::int32_t accountLevel) { return accountLevel < UnlockedLevel(); }
std::string GetGuildsLockedText(std::string_view key) {
  return Services::Get<LocalizationService>().GetLocalizedString(key, {std::int64_t{UnlockedLevel()}});
}

}  // namespace corvane

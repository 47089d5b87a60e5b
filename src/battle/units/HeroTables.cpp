/*
 * Loads the growth tables of heroes once and answers questions about levels, experience and ranks
 * from memory. The constructor turns the rows for stars into a list whose index is the number of
 * stars, and the sizes of later tables depend on it. The lookups accept values outside the tables
 * and return the nearest entry, outOfReach or neutral factors.
 */
#include "battle/units/HeroTables.h"

#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

/// Reads the value of a stat. The tables only have columns for some stats.
void ReadStat(const Row& row, const std::string& column, float& value) {
  if (row.Has(column)) row.Read(column, value);
}

// Reads the keys "5_1", "5_2" and so on for 5 stars and stops at the first gap, so rows after a
// gap are not loaded.
std::vector<std::int64_t> ReadLevels(const Keyed<std::int64_t>& xpByStarsAndLevel, std::size_t stars) {
  std::vector<std::int64_t> levels;
  while (const std::int64_t* xp =
             xpByStarsAndLevel.Find(std::to_string(stars) + '_' + std::to_string(levels.size() + 1)))
    levels.push_back(*xp);
  return levels;
}

/// Contains an entry for each number of stars from 3, with one for each rank from 1.
std::vector<std::vector<StatValues>> ReadRankMods(const GameData& data, std::size_t starCounts) {
  std::vector<std::vector<StatValues>> mods(starCounts);
  // Entries 0 to 2 stay empty. The growing size of the list forms the next key, "nat3_r1" and then
  // "nat3_r2", until a row is missing. Factors without a column stay 1.
  for (std::size_t stars = 3; stars < starCounts; ++stars)
    while (const Row row =
               data.rankStatsData.Find("nat" + std::to_string(stars) + "_r" + std::to_string(mods[stars].size() + 1))) {
      StatValues& values = mods[stars].emplace_back(1.0f);
      for (const auto& [stat, name] : statTypeMembers) ReadStat(row, "rankmod_" + LowerCase(name), values[stat]);
    }
  return mods;
}

}  // namespace

HeroTables::HeroTables(const GameData& data)
    : ranksChangeStats(data.RANK_VERSION > 0),
      maxStars_(0),
      maxHeroLevel_(data.gameDefs.GetOr("max_hero_level", 500)),
      levelOfLastRow_(data.gameDefs.GetOr("max_hero_level_xp", 200)),
      xpOfLastRow_(outOfReach) {
  // A row's position serves as its number of stars, starting from 0, and the last row sets
  // maxStars_.
  for (const Row row : data.heroStarsData) {
    Stars& stars = stars_.emplace_back();
    row.Read("maxLevel", stars.maxLevel);
    row.Read("starPowerScoreMultiplier", stars.starPowerScoreMultiplier);
    row.Read("levelPowerScoreMultiplier", stars.levelPowerScoreMultiplier);
    row.Read("levelPowerScoreMultiplier", stars.levelStatMultiplier);
    for (const auto& [stat, name] : statTypeNames) ReadStat(row, std::string(name) + "Base", stars.bases[stat]);
    stars.xpForLevel = ReadLevels(data.heroLevelXPRequired, stars_.size() - 1);
    maxStars_ = row.GetOr("starCount", 0);
  }
  // AtStars needs at least one entry to clamp to.
  if (stars_.empty()) stars_.emplace_back();
  // The row for the highest number of stars sets the cost for all heroes from this level on.
  if (const std::int64_t* xp =
          data.heroLevelXPRequired.Find(std::to_string(maxStars_) + '_' + std::to_string(levelOfLastRow_)))
    xpOfLastRow_ = *xp;

  rankMods_ = ReadRankMods(data, stars_.size());
  const float* perRank = data.effectsData.Find("rankDamageMod");
  rankDamageMod = perRank ? *perRank / 100 : 0;
  if (const JsonObject* given = data.gameDefs.FindObject("stat_floors"))
    for (const auto& [stat, name] : statTypeMembers) floors[stat] = given->GetOr(name, 0.0f);
}

const HeroTables::Stars& HeroTables::AtStars(std::int32_t stars) const {
  return stars_[static_cast<std::size_t>(std::clamp(stars, 0, static_cast<std::int32_t>(stars_.size()) - 1))];
}

std::int64_t HeroTables::xpRequiredForLevelAtStars(std::int32_t level, std::int32_t stars) const {
  if (level <= 0) return 0;
  // With 1000 as the cost of row 200, level 203 costs 1003. A missing row is returned unchanged
  // because adding to the largest value would overflow.
  if (level >= levelOfLastRow_) return xpOfLastRow_ == outOfReach ? outOfReach : xpOfLastRow_ + level - levelOfLastRow_;
  const auto& levels = AtStars(stars).xpForLevel;
  return static_cast<std::size_t>(level) <= levels.size() ? levels[static_cast<std::size_t>(level) - 1] : outOfReach;
}

std::int32_t HeroTables::LevelForXP(std::int64_t xp, std::int32_t stars) const {
  std::int32_t level = 1;
  while (level < maxHeroLevel_) {
    const std::int64_t next = xpRequiredForLevelAtStars(level + 1, stars);
    // With costs of 100 for level 2 and 250 for level 3, 180 XP gives level 2. The second check
    // matters when xp itself equals outOfReach.
    if (next > xp || next == outOfReach) break;
    ++level;
  }
  return level;
}

const StatValues& HeroTables::RankMods(std::int32_t naturalStars, std::int32_t rank) const {
  static constexpr StatValues none(1);
  const auto stars = static_cast<std::size_t>(std::max(naturalStars, 3));
  // Rank 0 wraps to a huge position, which fails the size check and gives neutral factors.
  const auto position = static_cast<std::size_t>(rank) - 1;
  return stars < rankMods_.size() && position < rankMods_[stars].size() ? rankMods_[stars][position] : none;
}

}  // namespace corvane

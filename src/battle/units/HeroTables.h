#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "gamedata/StatType.h"

namespace corvane {

class GameData;

/// The growth of heroes, cached because every level and stat needs it:
///
///   FromGameData<HeroTables>()->xpRequiredForLevelAtStars(30, 5)
class HeroTables {
 public:
  explicit HeroTables(const GameData& data);

  struct Stars {
    std::int32_t maxLevel = 0;
    StatValues bases;  ///< for heroes with this number of natural stars
    float starPowerScoreMultiplier = 0;
    float levelPowerScoreMultiplier = 0;
    float levelStatMultiplier = 1;         ///< factor for stats with each level above the first
    std::vector<std::int64_t> xpForLevel;  ///< from level 1 to the end of the table
  };
  /// Invalid numbers of stars use the nearest valid one.
  const Stars& AtStars(std::int32_t stars) const;
  std::int32_t GetMaxStars() const { return maxStars_; }

  static constexpr std::int64_t outOfReach = std::numeric_limits<std::int64_t>::max();
  std::int64_t xpRequiredForLevelAtStars(std::int32_t level, std::int32_t stars) const;
  std::int32_t LevelForXP(std::int64_t xp, std::int32_t stars) const;

  /// In newer data ranks change stats, in older data only hits.
  const bool ranksChangeStats;
  float rankDamageMod;  ///< for each rank above the first
  /// Returns factors for the stats of a rank. For stats in percent, the part above 1 is added.
  const StatValues& RankMods(std::int32_t naturalStars, std::int32_t rank) const;
  /// Minimum values that effects cannot undercut.
  StatValues floors;

 private:
  std::vector<Stars> stars_;
  std::int32_t maxStars_;
  std::int32_t maxHeroLevel_;
  std::int32_t levelOfLastRow_;  // each further level costs one more
  std::int64_t xpOfLastRow_;
  std::vector<std::vector<StatValues>> rankMods_;  // by natural stars and rank
};

}  // namespace corvane

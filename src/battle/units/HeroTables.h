#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "gamedata/StatType.h"

namespace corvane {

class GameData;

/// How heroes grow, read out of the tables once, since every level and every stat asks for it:
///
///   FromGameData<HeroTables>()->xpRequiredForLevelAtStars(30, 5)
class HeroTables {
 public:
  explicit HeroTables(const GameData& data);

  struct Stars {
    std::int32_t maxLevel = 0;
    StatValues bases;  ///< of heroes that are born with so many stars
    float starPowerScoreMultiplier = 0;
    float levelPowerScoreMultiplier = 0;
    float levelStatMultiplier = 1;         ///< the same, but stats grow without it too
    std::vector<std::int64_t> xpForLevel;  ///< from level 1, as far as the table goes
  };
  /// A number of stars that there is not counts as the nearest.
  const Stars& AtStars(std::int32_t stars) const;
  std::int32_t GetMaxStars() const { return maxStars_; }

  static constexpr std::int64_t outOfReach = std::numeric_limits<std::int64_t>::max();
  std::int64_t xpRequiredForLevelAtStars(std::int32_t level, std::int32_t stars) const;
  std::int32_t LevelForXP(std::int64_t xp, std::int32_t stars) const;

  /// Ranks change stats; otherwise, with older data, only hits.
  const bool ranksChangeStats;
  float rankDamageMod;  ///< of each rank above the first
  /// What a rank makes of the stats: factors, and for stats that are a percentage, the amount above 1.
  const StatValues& RankMods(std::int32_t naturalStars, std::int32_t rank) const;
  /// Below which effects cannot bring a stat.
  StatValues floors;

 private:
  std::vector<Stars> stars_;
  std::int32_t maxStars_;
  std::int32_t maxHeroLevel_;
  std::int32_t levelOfLastRow_;  // beyond it each level costs one more
  std::int64_t xpOfLastRow_;
  std::vector<std::vector<StatValues>> rankMods_;  // by natural stars and rank
};

}  // namespace corvane

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/scene/Ref.h"
#include "foundation/DateTime.h"
#include "gamedata/RewardTexts.h"
#include "protocol/corvaneraids.h"

namespace engine {
class Image;
}

namespace corvane {

class LeaderboardDataSource;

// Rules of boss raids that the client needs. The server calculates the score.

/// Returns the minutes that heroes must rest after an attack with such a bounty.
std::int32_t GetCooldownForBountyQuality(QxCorvaneRaid_BountyQuality quality);
/// Returns the price to end a task's remaining rest time, or 0 if it is over.
std::int32_t GetSpeedUpCost(const QxCorvaneRaid_RaidTask& task);
/// Adds the player's VIP bonus to a reward. `infoPrefix` is the name used in `GetRewardsForBounty`.
float VIPModifyReward(float value, std::string_view infoPrefix);
/// Returns the rewards for a rank on the boss's leaderboard of guild members.
std::vector<RewardItem> RewardsOfPlace(std::int32_t rank, std::string_view raidID);

/// Returns the boss's health in percent, rounded down to five decimals.
float GetPlayerFacingHPForBoss(const QxCorvaneRaid_RaidBoss& boss);
/// Returns the boss's health from 0 to 1.
float HealthFraction(const QxCorvaneRaid_RaidBoss& boss);
void SetPortrait(const engine::Ref<engine::Image>& image, std::string_view raidID, engine::Color color = {});
/// Returns a text such as "Floor 3".
std::string FloorName(std::string_view raidID);

/// The leaderboards of a boss. The last two rank the members of the guild, all others rank guilds.
enum class LeaderboardSubtype : std::int32_t {
  GLOBAL_BOSS_CORVANE_START,         ///< seconds since 1970, like the next one
  GLOBAL_BOSS_CORVANE_END,           ///< when the boss was defeated
  GLOBAL_BOSS_CORVANE_TIME_ELAPSED,  ///< seconds
  GLOBAL_BOSS_CORVANE_SCORE,
  CORVANE_BOSS_INDIVIDUAL_SCORE,
  CORVANE_BOSS_INDIVIDUAL_DAMAGE,
};
std::string FormatLeaderboardID(const QxCorvaneRaid_RaidBoss& boss, LeaderboardSubtype subtype);
/// Returns the shared data source.
LeaderboardDataSource& GetLeaderboardForIDBoss(LeaderboardSubtype subtype, const QxCorvaneRaid_RaidBoss& boss);

}  // namespace corvane

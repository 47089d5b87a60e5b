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

// What the client itself works out about boss raids. The server keeps the score.

/// Minutes for which heroes rest after an attack with such a bounty.
std::int32_t GetCooldownForBountyQuality(QxCorvaneRaid_BountyQuality quality);
/// What the server takes for the time that the heroes of a task would still rest, also when the task is over early.
std::int32_t GetSpeedUpCost(const QxCorvaneRaid_RaidTask& task);
/// A reward of bounties, named as in `GetRewardsForBounty`, with what the player's favour adds.
float VIPModifyReward(float value, std::string_view infoPrefix);
/// What a place among the guild's hunters of that boss brings, for lists.
std::vector<RewardItem> RewardsOfPlace(std::int32_t rank, std::string_view raidID);

/// In percent, never rounded up.
float GetPlayerFacingHPForBoss(const QxCorvaneRaid_RaidBoss& boss);
/// From 0 to 1.
float HealthFraction(const QxCorvaneRaid_RaidBoss& boss);
void SetPortrait(const engine::Ref<engine::Image>& image, std::string_view raidID, engine::Color color = {});
/// "Floor 3".
std::string FloorName(std::string_view raidID);

/// What the hunt for a boss is measured by. On the first ones stand guilds, on the last two the guild's players.
enum class LeaderboardSubtype : std::int32_t {
  GLOBAL_BOSS_CORVANE_START,         ///< seconds since 1970, like the next
  GLOBAL_BOSS_CORVANE_END,           ///< of the boss
  GLOBAL_BOSS_CORVANE_TIME_ELAPSED,  ///< seconds
  GLOBAL_BOSS_CORVANE_SCORE,
  CORVANE_BOSS_INDIVIDUAL_SCORE,
  CORVANE_BOSS_INDIVIDUAL_DAMAGE,
};
std::string FormatLeaderboardID(const QxCorvaneRaid_RaidBoss& boss, LeaderboardSubtype subtype);
/// The one that all screens share.
LeaderboardDataSource& GetLeaderboardForIDBoss(LeaderboardSubtype subtype, const QxCorvaneRaid_RaidBoss& boss);

}  // namespace corvane

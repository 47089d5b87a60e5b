/*
 * Derives the values that raid screens show from the game data, the player's VIP perks and the
 * state of a boss or task. Cooldowns and rewards start from a base value and then include the perk
 * found by FavourOf. Lookups of unknown raids or qualities fall back to zero or do nothing.
 * Leaderboards are addressed by a text ID composed of the raid, a column and the board of the
 * world or the guild.
 */
#include "features/corvaneraids/RaidRules.h"

#include <cmath>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "assets/SpriteLoaderManager.h"
#include "features/rewards/RewardItems.h"
#include "foundation/Localized.h"
#include "foundation/Numbers.h"
#include "foundation/Utils.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"
#include "net/ClientTime.h"
#include "protocol/EnumNames.h"

namespace corvane {
namespace {

/// Returns the bonus of the player's raid VIP level.
float FavourOf(QxAccount_PerkType type) {
  // A missing perk counts as 0, which leaves both sums and percentages unchanged.
  const QxAccount_PerkMod* mod = LocalPlayer().perkManager.GetPerkModByTypeAndSource(type, "raid vip level");
  return mod ? mod->data : 0;
}

}  // namespace

std::int32_t GetCooldownForBountyQuality(QxCorvaneRaid_BountyQuality quality) {
  const Row row = GameData::Current().corvaneRaidBountyData.Find(convertToString(quality));
  // The perk is a number of minutes and not a percentage: a base of 120 and a perk of -30 give 90.
  return (row ? row.GetOr("cooldownMinutes", 0) : 0) +
         RoundToInt32(FavourOf(QxAccount_PerkType::CorvaneRaidVIP_HeroRecoveryMinutes));
}

std::int32_t GetSpeedUpCost(const QxCorvaneRaid_RaidTask& task) {
  const DateTime now = ClientTime::CurrentTime();
  // The end itself already counts as over, so the remaining time passed on is always positive.
  return now >= task.endDate ? 0 : GetSpeedUpCostForTimeRemaining(GameData::Current(), task.endDate - now);
}

float VIPModifyReward(float value, std::string_view infoPrefix) {
  // The perk is a percentage: a value of 200 with a perk of 15 becomes 230.
  const auto with = [value](QxAccount_PerkType type) { return value * (1 + FavourOf(type) / 100); };
  if (infoPrefix == "raidScoreMult") return with(QxAccount_PerkType::CorvaneRaidVIP_ScoreBonusMultiplier);
  // Any prefix that belongs to a currency gets the skill bonus. Other prefixes return the value
  // unchanged.
  if (!CurrencyOfBountyReward(infoPrefix).empty()) return with(QxAccount_PerkType::CorvaneRaidVIP_SkillBonusMultiplier);
  return value;
}

std::vector<RewardItem> RewardsOfPlace(std::int32_t rank, std::string_view raidID) {
  return RewardItemsOf(GetLeaderboardRewardsForRank(GameData::Current(), rank, raidID));
}

float HealthFraction(const QxCorvaneRaid_RaidBoss& boss) {
  // A boss without maximum health, such as a default one, yields 0 instead of a division by zero.
  // With 123,456 of 200,000 the result is about 0.617.
  return boss.maxHp > 0 ? static_cast<float>(boss.hp) / static_cast<float>(boss.maxHp) : 0;
}

float GetPlayerFacingHPForBoss(const QxCorvaneRaid_RaidBoss& boss) {
  return SetPrecision(HealthFraction(boss) * 100, 5, RoundStyle::Down);
}

void SetPortrait(const engine::Ref<engine::Image>& image, std::string_view raidID, engine::Color color) {
  // An unknown raid leaves the image as it is. Otherwise the old sprite is hidden during loading,
  // so that a reused image doesn't show the wrong boss.
  if (const Row row = GameData::Current().corvaneRaidData.Find(raidID))
    SafeSetSpriteAsync(image, "corvane-raid", row.GetOr("portrait", ""),
                       {.targetColor = color, .hidePreviousSpriteWhenLoading = true});
}

std::string FloorName(std::string_view raidID) {
  const Row row = GameData::Current().corvaneRaidData.Find(raidID);
  return Localized("corvane_raid_boss_raid_floor", {row ? row.GetOr("raid_floor", 0) : 0});
}

std::string FormatLeaderboardID(const QxCorvaneRaid_RaidBoss& boss, LeaderboardSubtype subtype) {
  // Indexed by the value of LeaderboardSubtype, so both must keep the same order and length.
  constexpr const char* columns[] = {"time_start",    "time_end",         "time_taken",
                                     "corvane_score", "individual_score", "individual_damage"};
  const auto column = static_cast<std::size_t>(subtype);
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  const std::string board =
      subtype < LeaderboardSubtype::CORVANE_BOSS_INDIVIDUAL_SCORE
          ? FormatLeaderboardID("global", "global_leaderboard_corvane_raids")
          : FormatLeaderboardID(guild ? guild->guildID.ToString() : "", "guild_leaderboard_corvane_raids");
  // For a raid "r1" and GLOBAL_BOSS_CORVANE_SCORE, which has index 3, the ID starts with
  // "r1.corvane_score." and ends with the global board.
  return boss.raidId + '.' + columns[column] + '.' + board;
}

LeaderboardDataSource& GetLeaderboardForIDBoss(LeaderboardSubtype subtype, const QxCorvaneRaid_RaidBoss& boss) {
  return LocalPlayer().getLeaderboardData(FormatLeaderboardID(boss, subtype));
}

}  // namespace corvane

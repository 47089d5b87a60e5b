#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/equipment.h"
#include "protocol/reward.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;

/// A quantity of currencies, heroes, equipment or jewels, with the key used in tables.
struct Reward {
  std::string key;
  std::int32_t quantity = 1;
  std::int32_t stars = 0;          ///< for heroes, equipment and jewels; 0 for the natural number
  QxEquipment_Rarity rarity = {};  ///< for equipment; rarer pieces have more sockets
};
/// Parses "5 basic_scroll, power_helm:3", where 3 is the number of stars.
std::vector<Reward> ReadRewards(std::string_view cell);

/// Describes the rewards without granting them. Unknown keys are logged and skipped.
QxReward_RewardDefinition Describe(const GameData& data, const std::vector<Reward>& rewards);
/// Grants the described rewards and the experience. Items get their keys.
void Give(Player& player, QxReward_RewardDefinition& rewards);
/// Describes and grants the rewards.
QxReward_RewardDefinition Grant(Player& player, const std::vector<Reward>& rewards, std::int32_t accountXp = 0);

/// Adds the player's bonus to the experience for heroes.
std::int64_t WithXpBonus(const Player& player, std::int64_t xp);
/// Gives experience to heroes and adds it to the rewards. Skips materials and heroes who are gone.
void Teach(Player& player, const std::vector<QxGukey>& heroes, std::int64_t xp, QxReward_RewardDefinition& rewards);

std::int32_t AccountLevel(const Player& player);
/// Adds experience for real money, and the rewards of new levels.
void AddVipXp(Player& player, std::int32_t xp);
/// Adds points for attacks on the guild's bosses, and the rewards of new levels.
void AddRaidFavour(Player& player, std::int32_t points);
/// Adds the bonuses of the levels that the account already has, without their rewards.
void AddPerksOfLevels(Player& player);

}  // namespace corvane::realm

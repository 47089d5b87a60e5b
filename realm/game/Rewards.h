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

/// So many things of a key: currencies, heroes, equipment or jewels, as tables name them.
struct Reward {
  std::string key;
  std::int32_t quantity = 1;
  std::int32_t stars = 0;          ///< of heroes, equipment and jewels; 0: as they naturally have
  QxEquipment_Rarity rarity = {};  ///< of equipment: rare pieces have sockets
};
/// "5 basic_scroll, power_helm:3": the last has three stars.
std::vector<Reward> ReadRewards(std::string_view cell);

/// What they are, without giving any. Unknown keys are passed over and logged.
QxReward_RewardDefinition Describe(const GameData& data, const std::vector<Reward>& rewards);
/// Gives the player what was described, and the experience. Things get their keys.
void Give(Player& player, QxReward_RewardDefinition& rewards);
/// Both at once.
QxReward_RewardDefinition Grant(Player& player, const std::vector<Reward>& rewards, std::int32_t accountXp = 0);

/// Gives heroes experience, up to what their stars allow, and adds that to the rewards. Materials learn nothing.
void Teach(Player& player, const std::vector<QxGukey>& heroes, std::int64_t xp, QxReward_RewardDefinition& rewards);

std::int32_t AccountLevel(const Player& player);
/// For real money, with what its levels bring.
void AddVipXp(Player& player, std::int32_t xp);
/// For attacks on the guild's bosses, likewise.
void AddRaidFavour(Player& player, std::int32_t points);
/// Those that the account keeps from the day on which it reached the level.
void AddLevelPerks(Player& player, std::int32_t level);

}  // namespace corvane::realm

#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/coop.h"
#include "realm/game/PlainJson.h"
#include "realm/game/Player.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {

class Players;

/// Returns the player's co-op dungeon. Throws Refusal if it is closed.
QxWorldMap_CoopRegion& DungeonOf(Player& player, const QxGukey& region);
/// Charges tow ropes for these battles. A negative number returns them.
void PayForDungeon(Player& player, std::int64_t battles);
/// Returns a task that starts now. It replaces a battle without a result, whose price is returned to the player. Throws
/// Refusal if the region has another task, or if heroes of a raid are busy.
QxCoop_CoopTask BeginDungeonTask(Player& player, QxWorldMap_CoopRegion& region, const std::vector<QxGukey>& heroes,
                                 const QxGukey& airship);
/// Returns the rewards for winning these floors without granting them.
QxReward_RewardDefinition RewardsOf(Player& player, const QxCoop_CoopTask& task,
                                    const std::vector<std::string>& floors);
/// Grants the rewards for winning these floors, except items to be sold at once, and gives experience to the heroes of
/// the task.
void GiveDungeonRewards(Player& player, const QxCoop_CoopTask& task, const std::vector<std::string>& floors,
                        QxReward_RewardDefinition rewards, const QxWorldMap_RaidItemSellInfoRecord& sells);
/// Removes the task without informing the client.
void EndDungeonTask(QxWorldMap_CoopRegion& region);

/// The number of times that each mate's team was borrowed this week, and the team that the player lends.
struct Lending {
  std::map<std::string, std::int32_t> uses;  ///< by owner
  DateTime since;
  Fleeting<DateTime> awaited;  ///< the Monday on which the client is informed of the reset
  std::vector<QxGukey> lent;
};
/// Returns the heroes that the player lends to allies.
QxMultiplayer_Team TeamLentBy(Player& player);
/// Returns other members of the player's guild who have heroes to lend.
std::vector<Player*> MatesOf(Players& players, const Player& player);

}  // namespace corvane::realm

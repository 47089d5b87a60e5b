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

/// The player's dungeon for two of that id. Throws Refusal when it has closed.
QxWorldMap_CoopRegion& DungeonOf(Player& player, const QxGukey& region);
/// In tow ropes.
void PayForDungeon(Player& player, std::int64_t battles);
/// A task in that region that begins now. It replaces a battle that still has no result, which the player gets back the
/// price of. Throws Refusal if the region has any other task, or if a raid's heroes are busy.
QxCoop_CoopTask BeginDungeonTask(Player& player, QxWorldMap_CoopRegion& region, const std::vector<QxGukey>& heroes,
                                 const QxGukey& airship);
/// What these floors bring when they are won, not yet granted.
QxReward_RewardDefinition RewardsOf(Player& player, const QxCoop_CoopTask& task,
                                    const std::vector<std::string>& floors);
/// Gives what a task has brought, but for what is to be sold at once, and teaches its heroes.
void GiveDungeonRewards(Player& player, const QxCoop_CoopTask& task, QxReward_RewardDefinition rewards,
                        const QxWorldMap_RaidItemSellInfoRecord& sells);
/// The task is over; the client is not told.
void EndDungeonTask(QxWorldMap_CoopRegion& region);

/// How often each mate's team was borrowed since Monday, and whom the player lends.
struct Lending {
  std::map<std::string, std::int32_t> uses;  ///< by its owner
  DateTime since;
  Fleeting<DateTime> awaited;  ///< the Monday on which the client hears that all are free again
  std::vector<QxGukey> lent;
};
/// The heroes whom the player lends, or else the first five.
QxMultiplayer_Team TeamLentBy(Player& player);
/// Others of the player's guild who have heroes.
std::vector<Player*> MatesOf(Players& players, const Player& player);

}  // namespace corvane::realm

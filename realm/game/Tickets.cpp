#include "realm/game/Tickets.h"

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/worldmap.h"
#include "realm/answers/Timespans.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

/// Every other victory brings something, each time the next of what drops there often.
std::vector<Reward> Drops(const GameData& data, const std::string& nodeKey, std::uint64_t victory) {
  const ItemDropData* drops = data.itemDropsData.Find(data.nodeTypesData.At(nodeKey).GetOr("itemDropsType", ""));
  if (victory % 2 == 0 || !drops || drops->drops.empty()) return {};
  const auto items = ReadRewards(drops->drops.front().items);
  return items.empty() ? std::vector<Reward>() : std::vector{items[victory / 2 % items.size()]};
}

/// What can only be found there while its festival runs.
std::string FestivalCurrency(const GameData& data, const std::string& nodeKey) {
  const Row region = data.regionSchedulesData.Find(nodeKey.substr(0, nodeKey.rfind('_')));
  const std::string currency = region ? region.GetOr("festivalCurrency", "") : "";
  for (const Row festival : data.festivalsData)
    if (!currency.empty() && std::ranges::count(Split(festival.GetOr("currencies", ""), ','), currency) > 0 &&
        IsOpen(festival.GetOr("timespan", ""), Clock::UtcNow()))
      return currency;
  return {};
}

}  // namespace

std::vector<QxGukey> Battle::OwnHeroes() const {
  std::vector<QxGukey> own = characterIDs;
  std::erase_if(own, [&](const QxGukey& id) { return std::ranges::count(allyIDs, id) > 0; });
  return own;
}

QxMission_MissionInfo IssueTicket(Player& player, Battle battle) {
  const std::vector<QxGukey> own = battle.OwnHeroes();
  for (const QxGukey& id : own) player.Hero(id);
  player.Of<BorrowedHeroes>().Borrow(battle.allyIDs);

  QxMission_MissionInfo mission;
  mission.missionName = player.Data().nodeTypesData.At(battle.nodeKey).Get<std::string>("missionFixed");
  mission.missionXMLString = player.content.Mission(mission.missionName);
  QxMission_Ticket& ticket = mission.ticket;
  ticket.ticket = player.NewKey();
  ticket.characterIDs = battle.characterIDs;
  ticket.allyIDs = battle.allyIDs;
  ticket.airshipID = battle.airshipID;
  ticket.regionID = battle.regionID;
  ticket.nodeKey = battle.nodeKey;
  ticket.dateTime = Clock::UtcNow();

  QxWorldMap_UpdateLastUsedTeamMessage team;
  team.regionID = battle.regionID;
  team.lastUsedTeam = own;
  player.Push(team);
  player.Of<Tickets>().open[ticket.ticket.ToString()] = std::move(battle);
  return mission;
}

std::vector<Reward> VictoryDrops(Player& player, const Battle& battle) {
  auto rewards = Drops(player.Data(), battle.nodeKey, player.NewKey().c1);
  rewards.push_back({"soft_currency", 150 + 40 * battle.level});
  if (std::string currency = FestivalCurrency(player.Data(), battle.nodeKey); !currency.empty())
    rewards.push_back({std::move(currency), 5 + battle.level / 5});
  return rewards;
}

QxReward_RewardDefinition RewardVictory(Player& player, const Battle& battle) {
  QxReward_RewardDefinition granted = Grant(player, VictoryDrops(player, battle), 5 + 2 * battle.level);
  Teach(player, battle.OwnHeroes(), VictoryXp(battle), granted);
  return granted;
}

}  // namespace corvane::realm

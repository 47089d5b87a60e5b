#include "realm/game/Tickets.h"

#include <bit>

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/worldmap.h"
#include "realm/answers/Timespans.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

struct Victories {
  std::size_t count = 0;
};

/// Returns the drops of a victory. In the story every second victory has one, elsewhere every victory. Every eighth
/// drop is rare.
std::vector<Reward> Drops(const GameData& data, const Battle& battle, std::size_t victory) {
  constexpr std::size_t seldom = 8;
  const Row node = data.nodeTypesData.Find(battle.nodeKey);
  const ItemDropData* table = node ? data.itemDropsData.Find(node.GetOr("itemDropsType", "")) : nullptr;
  const bool isStory = battle.nodeKey.starts_with("story_");
  if ((isStory && victory % 2 == 0) || !table || table->drops.empty()) return {};
  const std::size_t drop = isStory ? victory / 2 + 1 : victory;
  const bool isSeldom = drop % seldom == 0 && table->drops.size() > 1;
  const auto items = ReadRewards(table->drops[isSeldom].items);
  if (items.empty()) return {};
  Reward found = items[(isSeldom ? drop / seldom : drop) % items.size()];
  if (found.key.starts_with("essence_") || found.key.starts_with("shard_")) found.quantity += battle.level / 15;
  return {std::move(found)};
}

/// Returns the currency that is only available during the region's festival.
std::string FestivalCurrency(const GameData& data, const std::string& nodeKey) {
  const Row region = data.regionSchedulesData.Find(nodeKey.substr(0, nodeKey.rfind('_')));
  const std::string currency = region ? region.GetOr("festivalCurrency", "") : "";
  for (const Row festival : data.festivalsData)
    if (!currency.empty() && std::ranges::count(Split(festival.GetOr("currencies", ""), ','), currency) > 0 &&
        IsOpen(festival.GetOr("timespan", ""), Now()))
      return currency;
  return {};
}

/// Returns true while the event "Double Marks" is active.
bool AreMarksDoubled(const GameData& data) {
  const Row event = data.eventsData.Find("double_marks");
  return event && IsOpen(event.GetOr("activeTimespan", ""), Now());
}

/// Returns the points for the player's guild, or 0 if the battle gives none.
std::int32_t ConquestPoints(const Player& player, const Battle& battle) {
  constexpr std::string_view kinds[] = {"temple", "equipmentDungeon", "lostDungeon"};
  const Row region = player.Data().regionSchedulesData.Find(battle.nodeKey.substr(0, battle.nodeKey.rfind('_')));
  const bool counts = region && std::ranges::count(kinds, region.GetOr("regionType", "")) > 0;
  return counts && !player.guild.IsEmpty() ? 5 + battle.level / 2 : 0;
}

}  // namespace

std::vector<QxGukey> Battle::OwnHeroes() const {
  std::vector<QxGukey> own = characterIDs;
  std::erase_if(own, [&](const QxGukey& id) { return std::ranges::count(allyIDs, id) > 0; });
  return own;
}

std::string OpenTicket(const Player& player, std::string_view nodeKey) {
  for (const auto& [ticket, battle] : *player.Of<Tickets>().open)
    if (battle.nodeKey == nodeKey && Now() - battle.begun < TimeSpan::FromDays(1)) return ticket;
  return {};
}

QxMission_MissionInfo IssueTicket(Player& player, Battle battle) {
  const std::vector<QxGukey> own = battle.OwnHeroes();
  for (const QxGukey& id : own) player.Hero(id);
  auto& open = *player.Of<Tickets>().open;
  if (const auto earlier = open.find(OpenTicket(player, battle.nodeKey)); earlier != open.end()) {
    player.Of<BorrowedHeroes>().Return(earlier->second.allyIDs);
    open.erase(earlier);
  }
  player.Of<BorrowedHeroes>().Borrow(battle.allyIDs, FriendsDay(player));

  QxMission_MissionInfo mission;
  mission.missionName = !battle.mission.empty()
                            ? battle.mission
                            : player.Data().nodeTypesData.At(battle.nodeKey).Get<std::string>("missionFixed");
  mission.missionXMLString = player.content.Mission(mission.missionName);
  QxMission_Ticket& ticket = mission.ticket;
  ticket.ticket = player.NewKey();
  ticket.characterIDs = battle.characterIDs;
  ticket.allyIDs = battle.allyIDs;
  ticket.airshipID = battle.airshipID;
  ticket.regionID = battle.regionID;
  ticket.nodeKey = battle.nodeKey;
  ticket.dateTime = Now();

  if (!battle.regionID.IsEmpty()) {
    QxWorldMap_UpdateLastUsedTeamMessage team;
    team.regionID = battle.regionID;
    team.lastUsedTeam = own;
    player.Push(team);
    // Offers the same heroes in nodes where the player has not fought yet.
    const auto offer = [&](const QxWorldMap_BaseServerRegion& region) {
      if (region.isNull || !region.lastUsedTeam.empty() || region.regionID == battle.regionID) return;
      team.regionID = region.regionID;
      player.Push(team);
    };
    offer(player.map.arenaRegion);
    offer(player.map.mineRegion);
    std::ranges::for_each(player.map.dailyRegions, offer);
    std::ranges::for_each(player.map.heroEventRegions, offer);
  }
  open[ticket.ticket.ToString()] = std::move(battle);
  return mission;
}

std::vector<Reward> VictoryDrops(Player& player, const Battle& battle) {
  auto rewards = Drops(player.Data(), battle, ++player.Of<Victories>().count);
  // Half of the equipment is normal, half of the rest uncommon, and so on.
  for (Reward& found : rewards) found.rarity = static_cast<QxEquipment_Rarity>(std::countr_zero(player.Draw(31) + 1));
  rewards.push_back({"soft_currency", (150 + 40 * battle.level) * (AreMarksDoubled(player.Data()) ? 2 : 1)});
  if (std::string currency = FestivalCurrency(player.Data(), battle.nodeKey); !currency.empty())
    rewards.push_back({std::move(currency), 5 + battle.level / 5});
  if (const std::int32_t points = ConquestPoints(player, battle); points > 0)
    rewards.push_back({"conquest_points", points});
  return rewards;
}

std::int64_t VictoryXp(const Player& player, const Battle& battle) {
  return WithXpBonus(player, 300 + 40 * battle.level);
}

QxReward_RewardDefinition RewardVictory(Player& player, const Battle& battle) {
  QxReward_RewardDefinition granted = Grant(player, VictoryDrops(player, battle), 4 + battle.level / 3);
  Teach(player, battle.OwnHeroes(), VictoryXp(player, battle), granted);
  return granted;
}

}  // namespace corvane::realm

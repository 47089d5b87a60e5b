// Co-op dungeons with the team of a guild member who can be offline, and raids there.
#include "realm/answers/Dungeons.h"

#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_CoopRegion;
using Run = QxCoop_RaidSummary;
using enum QxCoop_CoopState;

std::int32_t Tunable(const Player& player, const char* name) { return player.Data().gameDefs.Get<std::int32_t>(name); }

std::vector<QxCoop_Ally> AlliesOf(Players& players, Player& player) {
  std::vector<QxCoop_Ally> allies;
  for (Player* mate : MatesOf(players, player)) {
    QxCoop_Ally& ally = allies.emplace_back();
    ally.team = TeamLentBy(*mate);
    ally.maxFloor = std::min(AccountLevel(*mate) / 12, 4);
    ally.uses = player.Of<Lending>().uses[mate->id.ToString()];
  }
  return allies;
}

/// All teams can be borrowed again each week.
void BeginWeek(Players& players, Player& player) {
  Lending& lending = player.Of<Lending>();
  const DateTime monday = TimeTools::GetLastDateForDayOfWeek(Now(), DayOfWeek::Monday, 0);
  if (std::exchange(lending.since, monday) != monday) lending.uses.clear();
  const DateTime next = TimeTools::GetNextDateForDayOfWeek(Now(), DayOfWeek::Monday, 0);
  if (std::exchange(*lending.awaited, next) == next) return;
  player.After(SecondsUntil(next), [&players](Player& its) {
    BeginWeek(players, its);
    QxCoop_ResetAllyUsesMessage message;
    message.allies = AlliesOf(players, its);
    its.Push(message);
  });
}

QxCoop_BeginRaidResponse Begin(Players& players, const QxCoop_BeginRaidRequest& ask, Player& player) {
  Region& region = DungeonOf(player, ask.regionID);
  const auto mates = MatesOf(players, player);
  const auto mate = std::ranges::find(mates, ask.ally.ownerGukey, &Player::id);
  if (mate == mates.end()) throw Refusal("coop_dungeon_err_ally_has_left");
  std::int32_t& uses = player.Of<Lending>().uses[(*mate)->id.ToString()];
  if (ask.count < 1 || ask.count > Tunable(player, "async_coop_ally_uses") - uses) throw Refusal("label_error");

  QxCoop_CoopTask task = BeginDungeonTask(player, region, ask.participants, ask.airshipID);
  PayForDungeon(player, ask.count);
  uses += ask.count;
  task.coopState = RaidPreComputing;
  task.allyID = (*mate)->id;
  task.teams = {TeamLentBy(**mate)};
  task.attackOrders = ask.attackOrders;
  task.raidCount = ask.count;
  task.raidNodeStartIndex = std::max(region.floorsDefeated - 1, 0);
  region.coopTask = task;
  QxCoop_BeginRaidResponse answer;
  answer.regionID = ask.regionID;
  answer.participants = task.participantIDs;
  answer.coopTask = std::move(task);
  return answer;
}

QxCoop_CoopTask& TaskOf(Region& region, QxCoop_CoopState state) {
  if (region.coopTask.isNull || region.coopTask.coopState != state) throw Refusal("coop_dungeon_err_raid_is_over");
  return region.coopTask;
}

/// Gives back the price of runs and the uses of the ally's team.
void GiveBack(Player& player, const QxCoop_CoopTask& task, std::int32_t runs) {
  PayForDungeon(player, -runs);
  std::int32_t& uses = player.Of<Lending>().uses[task.allyID.ToString()];
  uses = std::max(uses - runs, 0);  // a new week may have reset the number
}

std::vector<std::string> FloorsWon(const Run& run) {
  std::vector<std::string> floors;
  for (const QxCoop_BattleSummary& battle : run.battles)
    if (battle.result == QxMission_MissionResult::Victory && battle.endDate > battle.beginDate)
      floors.push_back(battle.nodeKey);
  return floors;
}

/// Handles the client's report that all battles are fought, or that the player gave up.
QxCoop_PreComputeRaidCompleteResponse Fought(const QxCoop_PreComputeRaidCompleteRequest& ask, Player& player) {
  Region& region = DungeonOf(player, ask.regionID);
  QxCoop_PreComputeRaidCompleteResponse answer;
  answer.regionID = ask.regionID;
  if (!region.coopTask.isNull && region.coopTask.coopState == Raid) {  // the client asks again after a lost answer
    answer.coopTask = region.coopTask;
    return answer;
  }
  QxCoop_CoopTask& task = TaskOf(region, RaidPreComputing);
  if (ask.results.empty()) {
    GiveBack(player, task, task.raidCount);
    EndDungeonTask(region);
    return answer;
  }
  if (std::ssize(ask.results) != task.raidCount) throw Refusal("label_error");
  task.raidSegments = ask.results;
  for (Run& run : task.raidSegments) {
    if (run.battles.empty()) throw Refusal("label_error");
    run.beginDate = run.battles.front().beginDate;
    task.endDate = run.endDate = run.battles.back().endDate;
    run.rewards = RewardsOf(player, task, FloorsWon(run));
  }
  task.coopState = Raid;
  answer.coopTask = task;
  return answer;
}

/// Gives back the runs that are not over.
void Stop(Player& player, QxCoop_CoopTask& task) {
  const DateTime now = Now();
  std::int32_t left = 0;
  for (Run& run : task.raidSegments)
    if (run.endDate > now) {
      run = {};
      run.beginDate = run.endDate = now;
      ++left;
    }
  GiveBack(player, task, left);
  task.endDate = task.stoppedDate = std::min(task.endDate, now);
}

void SpeedUp(Player& player, QxCoop_CoopTask& task) {
  const DateTime now = Now();
  const bool isOnSale = IsOpen(player.Data().gameDefs.GetOr("speed_up_sale_timespans", std::string()), now);
  const auto left = std::ranges::count_if(task.raidSegments, [&](const Run& run) { return run.endDate > now; });
  player.Pay("hard_currency",
             left * Tunable(player, isOnSale ? "coop_raid_speed_up_cost_on_sale" : "coop_raid_speed_up_cost"));
  const auto end = [&](auto& its) {
    its.beginDate = std::min(its.beginDate, now);
    its.endDate = std::min(its.endDate, now);
  };
  for (Run& run : task.raidSegments) {
    std::ranges::for_each(run.battles, end);
    end(run);
  }
  end(task);
  task.isSpedUp = true;
}

void Collect(const QxCoop_CompleteRaidRequest& ask, Player& player) {
  Region& region = DungeonOf(player, ask.regionID);
  if (region.coopTask.isNull &&
      region.regionState == QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed)
    return;  // the client asks again, because it did not get the answer
  if (TaskOf(region, Raid).endDate > Now()) throw Refusal("label_error");
  const QxCoop_CoopTask task = region.coopTask;
  EndDungeonTask(region);
  for (std::size_t i = 0; i < task.raidSegments.size(); ++i) {
    const auto sells = std::ranges::find(ask.sellInfos, static_cast<std::int32_t>(i),
                                         &QxWorldMap_RaidItemSellInfoRecord::segmentIndex);
    GiveDungeonRewards(player, task, FloorsWon(task.raidSegments[i]), task.raidSegments[i].rewards,
                       sells == ask.sellInfos.end() ? QxWorldMap_RaidItemSellInfoRecord() : *sells);
  }
}

/// Answers with the new state of the raid.
template <class Request>
void AnswerWithRaid(GameServer& server, void (*change)(Player& player, QxCoop_CoopTask& task)) {
  server.On<Request>([change](const Request& ask, Player& player) {
    QxCoop_CoopTask& task = TaskOf(DungeonOf(player, ask.regionID), Raid);
    change(player, task);
    typename Request::Response answer;
    answer.regionID = ask.regionID;
    answer.coopTask = task;
    return answer;
  });
}

}  // namespace

Region& DungeonOf(Player& player, const QxGukey& id) {
  const auto region = std::ranges::find(player.map.coopRegions, id, &Region::regionID);
  return region == player.map.coopRegions.end() ? throw Refusal("coop_dungeon_err_cant_find_region") : *region;
}

void PayForDungeon(Player& player, std::int64_t battles) {
  player.Pay("coop_dungeon_energy", battles * Tunable(player, "coop_dungeon_energy_cost"));
}

QxCoop_CoopTask BeginDungeonTask(Player& player, Region& region, const std::vector<QxGukey>& heroes,
                                 const QxGukey& airship) {
  // A battle without a result must not lock the player out of the dungeon.
  if (!region.coopTask.isNull && region.coopTask.coopState == PreComputing) {
    PayForDungeon(player, -1);
    EndDungeonTask(region);
  }
  std::vector<QxGukey> team = heroes;
  for (const QxGukey& id : heroes) player.Hero(id);
  team.push_back(airship);
  // Only raids send an airship. Battles are over at once, so busy heroes can fight in them.
  const bool isAnyBusy = !airship.IsEmpty() && AnyBusy(player, team);
  if (heroes.empty() || !region.coopTask.isNull || isAnyBusy) throw Refusal("label_error");
  QxCoop_CoopTask task;
  task.isNull = false;
  task.regionID = region.regionID;
  task.leaderID = player.id;
  task.participantIDs = heroes;
  task.airshipID = airship;
  task.beginDate = task.endDate = Now();
  return task;
}

QxReward_RewardDefinition RewardsOf(Player& player, const QxCoop_CoopTask& task,
                                    const std::vector<std::string>& floors) {
  const Row schedule = player.Data().regionSchedulesData.At(DungeonOf(player, task.regionID).regionKey);
  std::map<std::string, Reward> sums;
  std::int64_t xp = 0;
  for (std::int32_t number = 1; schedule.Has("node" + std::to_string(number)); ++number) {
    const std::string column = "node" + std::to_string(number);
    Battle battle{.nodeKey = schedule.GetOr(column, ""), .level = schedule.GetOr(column + "Level", 1)};
    if (std::ranges::count(floors, battle.nodeKey) == 0) continue;
    xp += VictoryXp(player, battle);
    for (const Reward& reward : VictoryDrops(player, battle)) {
      const auto [sum, isNew] = sums.try_emplace(reward.key, reward);
      if (!isNew) sum->second.quantity += reward.quantity;
    }
  }
  std::vector<Reward> rewards;
  for (const auto& [key, reward] : sums) rewards.push_back(reward);
  QxReward_RewardDefinition all = Describe(player.Data(), rewards);
  all.heroXPReward = xp;
  if (xp > 0) all.heroXpUpdatedHeroIDs = task.participantIDs;
  return all;
}

void GiveDungeonRewards(Player& player, const QxCoop_CoopTask& task, const std::vector<std::string>& floors,
                        QxReward_RewardDefinition rewards, const QxWorldMap_RaidItemSellInfoRecord& sells) {
  const std::int64_t xp = std::exchange(rewards.heroXPReward, 0);
  if (xp == 0) return;  // no battle was won
  Give(player, rewards);
  Teach(player, task.participantIDs, xp, rewards);
  for (const std::string& floor : floors) Score(player, QxQuest_ObjectiveType::NodeDefeat, floor);
  std::vector<QxGukey> sold;
  if (sells.sellEquipment)
    for (const auto& piece : rewards.equipmentRewards) sold.push_back(piece.uniqueID);
  if (sells.sellJewel)
    for (const auto& jewel : rewards.jewelRewards) sold.push_back(jewel.uniqueID);
  if (!sold.empty()) Sell(player, std::move(sold));
}

void EndDungeonTask(Region& region) {
  region.coopTask = {};
  region.regionState = QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed;
}

QxMultiplayer_Team TeamLentBy(Player& player) {
  QxMultiplayer_Team team;
  team.ownerGukey = player.id;
  for (const QxItem_HeroItem* hero : player.TeamOf(player.Of<Lending>().lent)) {
    team.indices.push_back(static_cast<std::int32_t>(team.heroes.size()));
    team.heroes.push_back(player.Shown(*hero));
  }
  return team;
}

std::vector<Player*> MatesOf(Players& players, const Player& player) {
  std::vector<Player*> mates;
  if (const QxGuild* guild = players.guilds.Find(player.guild))
    for (const QxGuildMembership& member : guild->members)
      if (const auto mate = players.Find(member.playerID);
          mate && mate.get() != &player && !mate->TeamOf(mate->Of<Lending>().lent).empty())
        mates.push_back(mate.get());
  return mates;
}

void AnswerDungeons(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxCoop_BeginRaidRequest>([&players](const QxCoop_BeginRaidRequest& ask, Player& player) {
    BeginWeek(players, player);
    return Begin(players, ask, player);
  });
  server.On<QxCoop_PreComputeRaidCompleteRequest>(Fought);
  AnswerWithRaid<QxCoop_StopRaidRequest>(server, Stop);
  AnswerWithRaid<QxCoop_SpeedUpRaidRequest>(server, SpeedUp);
  server.On<QxCoop_CompleteRaidRequest>([](const QxCoop_CompleteRaidRequest& ask, Player& player) {
    Collect(ask, player);
    QxCoop_CompleteRaidResponse answer;
    answer.regionID = ask.regionID;
    return answer;
  });

  server.On<QxCoop_GetAsyncCoopAlliesRequest>([&players](const QxCoop_GetAsyncCoopAlliesRequest&, Player& player) {
    BeginWeek(players, player);
    QxCoop_GetAsyncCoopAlliesResponse answer;
    answer.allies = AlliesOf(players, player);
    return answer;
  });
  server.On<QxCoop_ResetAllyUsesRequest>([&players](const QxCoop_ResetAllyUsesRequest&, Player& player) {
    const auto allies = AlliesOf(players, player);
    const auto used = std::ranges::count_if(allies, [](const QxCoop_Ally& ally) { return ally.uses > 0; });
    player.Pay("hard_currency",
               std::max<std::int64_t>(Tunable(player, "async_coop_reset_allies_base_cost") -
                                          used * Tunable(player, "async_coop_reset_allies_cost_decrement"),
                                      Tunable(player, "async_coop_reset_allies_min_cost")));
    player.Of<Lending>().uses.clear();
    QxCoop_ResetAllyUsesResponse answer;
    answer.allies = AlliesOf(players, player);
    return answer;
  });
  server.On<QxCoop_SetCoopTeamRequest>([](const QxCoop_SetCoopTeamRequest& ask, Player& player) {
    for (const QxGukey& id : ask.heroIDs) player.Hero(id);
    player.Of<Lending>().lent = ask.heroIDs;
  });

  // For testers: restarts all dungeons at the first floor.
  server.On<QxDebug_ClearCoopRegionsRequest>([](const QxDebug_ClearCoopRegionsRequest&, Player& player) {
    for (Region& region : player.map.coopRegions) {
      region.floorsAttempted = region.floorsDefeated = 0;
      EndDungeonTask(region);
    }
    SendMap(player);
  });
}

}  // namespace corvane::realm

/*
 * Lets a team fight a won node several times in a row without playing, while the realm keeps the
 * schedule, the price and the rewards. Begin takes the payment and stores a RaidTask in the
 * region, Fought enters the client's results and makes the raid Active, and Collect hands out the
 * rewards once stoppedDate has passed. In between, Stop ends the raid early and gives back part of
 * the price, and SpeedUp ends it at once for hard currency. All steps share region.raidTask, and
 * RaidOf refuses those that come in the wrong state.
 */
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "protocol/pvp.h"
#include "protocol/raid.h"

#include "foundation/Numbers.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Arena.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_BaseServerRegion;
using Segment = QxWorldMap_RaidTaskSegment;
using enum QxWorldMap_RaidState;

constexpr TimeSpan battleTime = TimeSpan::FromMinutes(1);
constexpr double mostDuels = 3;  // per raid in the arena

/// A node for raids, with the price of one battle.
struct Node {
  std::int32_t level = 1;
  std::string currency = {};
  std::int32_t cost = 0;
  bool isWon = false;
};

Region& Find(Player& player, const QxGukey& id) {
  // Generic, because the lists hold different region types; each is returned as the common base,
  // and HighestNode and NodeOf find the real type again with dynamic_cast.
  const auto in = [&](auto& regions) -> Region* {
    const auto region = std::ranges::find_if(regions, [&](const Region& its) { return its.regionID == id; });
    return region == regions.end() ? nullptr : &*region;
  };
  QxWorldMap_WorldMap& map = player.map;
  if (Region* region = in(map.storyRegions)) return *region;
  if (Region* region = in(map.dailyRegions)) return *region;
  if (Region* region = in(map.guildTempleRegions)) return *region;
  if (Region* region = in(map.heroEventRegions)) return *region;
  if (map.arenaRegion.regionID == id) return map.arenaRegion;
  throw Refusal("event_dialog_expired_msg");
}

/// Returns the index of the last unlocked node of the region.
std::int32_t HighestNode(const Player& player, const Region& region) {
  // Story and hero event regions keep their own index. For other regions it comes from the temple
  // progress under the region's key, and without an entry only the first node, index 0, is
  // unlocked.
  if (const auto* story = dynamic_cast<const QxWorldMap_ServerStoryRegion*>(&region)) return story->highestNode;
  if (const auto* event = dynamic_cast<const QxWorldMap_HeroEventRegion*>(&region)) return event->highestNode;
  const auto& temples = player.map.templeProgress;
  const auto temple = std::ranges::find(temples, region.regionKey, &QxWorldMap_TempleProgress::templeRegionKey);
  return temple == temples.end() ? 0 : temple->currentNodeIndex;
}

Node NodeOf(const Player& player, const Region& region, const std::string& key) {
  // The arena node has no row in the game data, so its price is fixed here and the search below is
  // skipped.
  if (key == arenaNode) return {.currency = "arena_energy", .cost = 1, .isWon = true};
  const GameData& data = player.Data();
  const auto* story = dynamic_cast<const QxWorldMap_ServerStoryRegion*>(&region);
  const Row row = (story ? data.storyRegionData : data.regionSchedulesData).At(region.regionKey);
  std::int32_t index = 0;
  std::string column;
  do {
    column = "node" + std::to_string(++index);
    if (!row.Has(column)) throw Refusal("label_error");
  } while (row.GetOr(column, "") != key);

  // `index` counts from 1 but HighestNode from 0, so this means that a later node is unlocked. For
  // node3, `index` is 3 and HighestNode must be at least 3, which is node4.
  Node node{.level = row.GetOr(column + "Level", 1), .isWon = index <= HighestNode(player, region)};
  float cost = data.nodeTypesData.At(key).GetOr("currencyCostMult", 1.0f);
  if (story) {
    const std::string difficulty = row.GetOr(column + "Difficulty", "");
    node.currency = "energy";
    // The last node of a story region has no later node to unlock, so only its completed
    // difficulty shows that it was won.
    node.isWon |= std::ranges::count(story->completedDifficulties, difficulty) > 0;
    for (const Row its : data.storyDifficultyData)
      if (its.Key() == difficulty) cost *= static_cast<float>(its.GetOr("energyCost", 1));
  } else {
    node.currency = row.GetOr("currency_override", "temple_key");
  }
  // The fraction is cut off once, after all factors: a multiplier of 1.5 and an energy cost of 5
  // give 7.5, so one battle costs 7.
  node.cost = TruncateToInt32(cost);
  return node;
}

/// Schedules the battles one after another, starting at `begin`. The raid ends after the last one.
void Plan(QxWorldMap_RaidTask& raid, DateTime begin) {
  for (Segment& segment : raid.segments) {
    segment.beginDate = begin;
    // The end of one battle becomes the beginning of the next. Three battles from 12:00 end at
    // 12:01, 12:02 and 12:03, and stoppedDate becomes 12:03.
    segment.endDate = begin = begin + battleTime;
  }
  raid.stoppedDate = begin;
}

QxWorldMap_RaidRegionResponse Begin(const Players& players, const QxWorldMap_RaidRegionRequest& ask, Player& player) {
  Region& region = Find(player, ask.regionID);
  const bool isArena = &region == &player.map.arenaRegion;
  // The arena region goes only with the arena node and needs opponents; any other region must come
  // without them.
  if (isArena != (ask.nodeKey == arenaNode) || isArena == ask.opponents.empty()) throw Refusal("label_error");
  const auto answer = [&region] {
    QxWorldMap_RaidRegionResponse answer;
    answer.regionID = region.regionID;
    answer.participants = region.raidTask.participantIDs;
    answer.raidTask = region.raidTask;
    return answer;
  };
  // The same node, amount and team count as a repeated request, which gets the existing raid and
  // pays nothing. Any other request is refused below while a raid is stored.
  if (!region.raidTask.isNull && region.raidTask.nodeKey == ask.nodeKey &&
      region.raidTask.maxSegments == ask.raidAmount && region.lastUsedTeam == ask.heroParticipantIDs)
    return answer();  // the client asks again after a lost answer
  const Node node = NodeOf(player, region, ask.nodeKey);
  const double most = isArena ? mostDuels
                              : player.Perk(QxAccount_PerkType::RaidAmountLimit) +
                                    player.Perk(QxAccount_PerkType::RaidAmountLimitIncrease);
  if (!region.raidTask.isNull || !node.isWon || ask.raidAmount < 1 || ask.raidAmount > most)
    throw Refusal("label_error");
  std::vector<QxGukey> participants = ask.heroParticipantIDs;
  if (participants.empty()) throw Refusal("label_error");

  QxWorldMap_RaidTask raid;
  raid.opponents = ask.opponents;
  for (QxPVP_ArenaOpponent& opponent : raid.opponents) {
    const auto known = players.Find(opponent.player.playerID);
    if (!known) throw Refusal("arena_failed_to_get_opponent");
    opponent.player = known->Summary();  // the summary contains the trophies, which decide the rewards
  }
  // Must run before the airship is appended, because these are looked up as heroes. The list keeps
  // the order of the heroes in the request.
  for (const QxGukey& id : participants) raid.heroStartXPs.push_back(player.Hero(id).xp);
  if (!isArena) participants.push_back(ask.airshipID);
  if (!isArena && AnyBusy(player, participants)) throw Refusal("label_error");
  // Paid after the checks above, so a refused raid costs nothing. The wider type keeps the product
  // of cost and amount from overflowing.
  player.Pay(node.currency, std::int64_t{node.cost} * ask.raidAmount);

  raid.isNull = false;
  raid.regionID = region.regionID;
  raid.nodeKey = ask.nodeKey;
  raid.participantIDs = std::move(participants);
  raid.attackOrders = ask.attackOrders;
  raid.maxSegments = ask.raidAmount;
  raid.beginDate = Now();
  raid.segments.resize(static_cast<std::size_t>(ask.raidAmount));
  for (Segment& segment : raid.segments) {
    segment.ticket = player.NewKey();
    segment.nodeKey = ask.nodeKey;
  }
  // A first schedule only; Fought plans the battles again when the results arrive.
  Plan(raid, raid.beginDate);
  // Holds the heroes without the airship. The check for repeated requests compares it, and Fought
  // uses it as the team that earns the experience.
  region.lastUsedTeam = ask.heroParticipantIDs;
  region.regionState = QxWorldMap_ServerRegionState::RiftRegionRaiding;
  region.raidTask = std::move(raid);
  return answer();
}

QxWorldMap_RaidTask& RaidOf(Region& region, std::initializer_list<QxWorldMap_RaidState> states) {
  QxWorldMap_RaidTask& raid = region.raidTask;
  if (raid.isNull || std::ranges::count(states, raid.raidState) == 0) throw Refusal("label_error");
  return raid;
}

/// Handles the client's battle results. The rewards are kept until the raid is collected.
QxWorldMap_RaidTask Fought(const QxWorldMap_RaidCompletePrecomputeRequest& ask, Player& player) {
  Region& region = Find(player, ask.regionID);
  QxWorldMap_RaidTask& raid = RaidOf(region, {PreComputing});
  // Results are matched to battles by position, so there must be exactly one for each.
  if (ask.results.size() != raid.segments.size()) throw Refusal("label_error");
  Battle battle{.regionID = region.regionID,
                .nodeKey = raid.nodeKey,
                .level = NodeOf(player, region, raid.nodeKey).level,
                .characterIDs = region.lastUsedTeam};
  for (std::size_t i = 0; i < ask.results.size(); ++i) {
    Segment& segment = raid.segments[i];
    segment.result = ask.results[i].result;
    segment.damageSummaries = ask.results[i].damageSummaries;
    segment.lastStage = ask.results[i].lastStage;
    if (segment.result != QxMission_MissionResult::Victory) continue;
    if (!raid.opponents.empty()) {
      // The opponents take turns: with 2 opponents and 3 battles, the indexes are 0, 1 and 0.
      const auto& opponent = raid.opponents[i % raid.opponents.size()].player;
      segment.rewards = Describe(player.Data(), ArenaSpoils(player, opponent.trophyCount));
      continue;
    }
    // Only noted in the segment here. The player receives nothing before Collect, which leaves out
    // battles that were paid back.
    segment.rewards = Describe(player.Data(), VictoryDrops(player, battle));
    segment.rewards.heroXPReward = VictoryXp(player, battle);
    segment.rewards.heroXpUpdatedHeroIDs = battle.characterIDs;
  }
  // The clock starts anew, so the time the client took to compute the results does not count as
  // battle time.
  Plan(raid, Now());
  raid.raidState = Active;
  return raid;
}

/// Gives back the price of the battles that are not over.
QxWorldMap_RaidTask Stop(Player& player, Region& region) {
  QxWorldMap_RaidTask& raid = RaidOf(region, {PreComputing, Active});
  // A raid that is already over keeps its earlier end, so none of its battles is paid back.
  raid.stoppedDate = std::min(raid.stoppedDate, Now());
  raid.raidState = Stopped;
  // The running battle counts as left. If five battles began at 12:00 and the raid stops at
  // 12:02:30, those ending at 12:03, 12:04 and 12:05 are paid back. At a cost of 6, Pay gets -18,
  // and the negative amount returns the currency.
  const auto left = std::ranges::count_if(
      raid.segments, [&raid](const Segment& segment) { return segment.endDate > raid.stoppedDate; });
  const Node node = NodeOf(player, region, raid.nodeKey);
  player.Pay(node.currency, -left * node.cost);
  return raid;
}

QxWorldMap_RaidTask SpeedUp(Player& player, Region& region) {
  QxWorldMap_RaidTask& raid = RaidOf(region, {Active});
  const JsonObject& defs = player.Data().gameDefs;
  const DateTime now = Now();
  const bool isOnSale = IsOpen(defs.GetOr("speed_up_sale_timespans", std::string()), now);
  // Only battles that are not over cost something, the running one included. With the default
  // price of 5, two battles left cost 10.
  const auto left = std::ranges::count_if(raid.segments, [&](const Segment& segment) { return segment.endDate > now; });
  player.Pay("hard_currency",
             left * defs.GetOr(isOnSale ? "mission_raid_speed_up_cost_on_sale" : "mission_raid_speed_up_cost", 5));
  for (Segment& segment : raid.segments) {
    // Finished battles keep their dates, while the running and the coming ones end now. No battle
    // then ends after stoppedDate, so Collect counts them all as fought.
    segment.beginDate = std::min(segment.beginDate, now);
    segment.endDate = std::min(segment.endDate, now);
  }
  raid.stoppedDate = now;
  raid.isSpedUp = true;
  return raid;
}

void Collect(const QxWorldMap_RaidRegionEndConfirmedRequest& ask, Player& player) {
  Region& region = Find(player, ask.regionID);
  constexpr auto collected = QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed;
  // The client asks again, because it did not get the answer.
  if (region.raidTask.isNull && region.regionState == collected) return;
  const DateTime now = Now();
  // A stopped raid can be collected at once, since Stop sets this date to now at the latest. A
  // raid still waiting for its results is refused by its state.
  if (RaidOf(region, {Active, Stopped}).stoppedDate > now) throw Refusal("label_error");
  // Must be read before the next line empties the raid, because the node key is taken from it.
  const Node node = NodeOf(player, region, region.raidTask.nodeKey);
  const QxWorldMap_RaidTask raid = std::exchange(region.raidTask, {});
  region.regionState = collected;
  std::vector<QxGukey> sold;
  const auto sell = [&](const auto& items) {
    for (const auto& item : items) sold.push_back(item.uniqueID);
  };
  for (std::size_t i = 0; i < raid.segments.size(); ++i) {
    const Segment& segment = raid.segments[i];
    // The same comparison as in Stop, so a battle is either paid back or counted here, never both.
    if (segment.endDate > raid.stoppedDate) continue;  // paid back
    // Scored now and not in Begin, so that energy which was given back does not count. Lost
    // battles do count.
    if (node.currency == "energy") Score(player, QxQuest_ObjectiveType::SpendEnergy, node.currency, node.cost);
    if (segment.result != QxMission_MissionResult::Victory) continue;
    // Give and Teach work on this copy, and the sale below takes the ids of the items from it
    // afterwards.
    QxReward_RewardDefinition rewards = segment.rewards;
    Give(player, rewards);
    Teach(player, segment.rewards.heroXpUpdatedHeroIDs, segment.rewards.heroXPReward, rewards);
    Score(player, QxQuest_ObjectiveType::NodeDefeat, raid.nodeKey);
    for (const auto& info : ask.sellInfos) {
      if (info.segmentIndex != static_cast<std::int32_t>(i)) continue;
      if (info.sellEquipment) sell(rewards.equipmentRewards);
      if (info.sellJewel) sell(rewards.jewelRewards);
    }
  }
  // The items of all battles are sold in one go, after every reward has been given.
  if (!sold.empty()) Sell(player, std::move(sold));
}

/// Answers with the new state of the raid.
template <class Request>
void AnswerWithRaid(GameServer& server, QxWorldMap_RaidTask (*change)(Player& player, Region& region)) {
  // `change` is either Stop or SpeedUp; Find refuses an unknown region before it is called.
  server.On<Request>([change](const Request& ask, Player& player) {
    typename Request::Response answer;
    answer.raidTask = change(player, Find(player, ask.regionID));
    return answer;
  });
}

}  // namespace

void AnswerRaids(GameServer& server) {
  const auto begin = [&players = server.GetPlayers()](const QxWorldMap_RaidRegionRequest& ask, Player& player) {
    return Begin(players, ask, player);
  };
  server.On<QxWorldMap_RaidRegionRequest>(begin);
  // Both requests share one handler, as Begin tells arena raids apart by the region and the node
  // key.
  server.On<QxWorldMap_RaidArenaRequest>(begin);
  server.OnClaim<QxWorldMap_RaidCompletePrecomputeRequest>(
      &QxWorldMap_RaidCompletePrecomputeRequest::regionID,
      [](const QxWorldMap_RaidCompletePrecomputeRequest& ask, Player& player) {
        QxWorldMap_RaidCompletePrecomputeResponse answer;
        answer.raidTask = Fought(ask, player);
        return answer;
      });
  AnswerWithRaid<QxWorldMap_StopRaidRegionRequest>(server, Stop);
  AnswerWithRaid<QxWorldMap_RaidSpeedUpRequest>(server, SpeedUp);
  server.On<QxWorldMap_RaidRegionEndConfirmedRequest>(
      [](const QxWorldMap_RaidRegionEndConfirmedRequest& ask, Player& player) {
        Collect(ask, player);
        return QxWorldMap_RaidRegionEndConfirmedResponse();
      });
}

}  // namespace corvane::realm

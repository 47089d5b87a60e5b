/*
 * Runs story battles from the request to the unlocked progress, and redeems the results of guild
 * war battles as well. Begin checks the node, the team and the energy and stores a Battle under a
 * ticket; End takes it out again by that ticket, runs its onEnd callback and adds the rewards. For
 * story battles the callback calls Advance and may open the next region. Progress lives in two
 * fields of a region, highestNode and completedDifficulties, and both are needed to tell whether a
 * node was won.
 */
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "protocol/guildwar.h"
#include "protocol/guildwar2.h"
#include "protocol/mission.h"

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Friends.h"
#include "realm/answers/Regions.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_ServerStoryRegion;

/// A node as described in the row of its region.
struct StoryNode {
  std::int32_t index;  ///< counted from 0 across all difficulties
  std::string key, difficulty;
  std::int32_t level;
};

// The reference points into player.map.storyRegions, so look the region up again after
// OpenStoryRegion, which appends to that list. A region that the player has not opened is refused.
Region& RegionOf(Player& player, const std::string& key) {
  auto& regions = player.map.storyRegions;
  const auto region = std::ranges::find(regions, key, &Region::regionKey);
  return region == regions.end() ? throw Refusal("label_error") : *region;
}

// Columns count from 1 and indexes from 0: index 0 comes from node1, node1Difficulty and
// node1Level. Reading stops at the first missing number, so a gap in the row would hide the nodes
// after it.
std::vector<StoryNode> NodesOf(const GameData& data, const std::string& region) {
  std::vector<StoryNode> nodes;
  const Row row = data.storyRegionData.At(region);
  for (std::int32_t i = 0; row.Has("node" + std::to_string(i + 1)); ++i) {
    const std::string column = "node" + std::to_string(i + 1);
    nodes.push_back({i, row.GetOr(column, ""), row.GetOr(column + "Difficulty", ""), row.GetOr(column + "Level", 0)});
  }
  return nodes;
}

// Multiplies the energy cost of the difficulty by the multiplier of the node type and cuts off the
// fraction: 5 times 1.5 is 7.5 and costs 7. A difficulty without a row costs 0.
std::int32_t EnergyFor(const GameData& data, const StoryNode& node) {
  for (const Row difficulty : data.storyDifficultyData)
    if (difficulty.Key() == node.difficulty)
      return TruncateToInt32(static_cast<float>(difficulty.GetOr("energyCost", 1)) *
                             data.nodeTypesData.At(node.key).GetOr("currencyCostMult", 1.0f));
  return 0;
}

/// Unlocks the nodes after a victory. Returns true if it was the first victory there.
bool Advance(Player& player, const std::string& key, const StoryNode& node) {
  Region& region = RegionOf(player, key);
  const auto nodes = NodesOf(player.Data(), key);
  const bool isLast = static_cast<std::size_t>(node.index) + 1 == nodes.size();
  // The nodes of one difficulty must stand next to each other, as only the following node is
  // compared. Testing isLast first keeps the index inside the list.
  const bool endsDifficulty = isLast || nodes[static_cast<std::size_t>(node.index) + 1].difficulty != node.difficulty;
  const bool wasDone = std::ranges::count(region.completedDifficulties, node.difficulty) > 0;
  // highestNode cannot move past the last node, so after the final victory the index still
  // matches. With 3 nodes it stays at 2, and only the completed difficulty shows that another
  // victory at index 2 is a repeat.
  const bool isFirst = node.index == region.highestNode && !(endsDifficulty && wasDone);

  QxWorldMap_NodeCompletedMessage done;
  done.nodeKey = node.key;
  player.Push(done);
  if (!isFirst) return false;
  if (!isLast) region.highestNode = node.index + 1;
  QxWorldMap_UpdateStoryProgressMessage progress;
  progress.storyKey = key;
  if (endsDifficulty) {
    region.completedDifficulties.push_back(node.difficulty);
    progress.completedDifficulty = node.difficulty;
    Score(player, QxQuest_ObjectiveType::RegionDefeat, key);
  }
  progress.storyRegion = region;
  player.Push(progress);
  return true;
}

/// Opens the next region of the story after the first difficulty of this one is completed.
void OpenNextRegion(Player& player, const std::string& key) {
  bool isNext = false;
  for (const Row row : player.Data().storyRegionData) {
    const std::string next(row.Key());
    // std::exchange yields whether the previous row was `key` and notes whether this one is. With
    // rows A, B, C and key A, only B gets past this line. If the key is in the last row, nothing
    // opens.
    if (!std::exchange(isNext, next == key)) continue;
    // Repeated victories in a completed difficulty lead here again, so a region that is already
    // open must not be added twice.
    if (std::ranges::count(player.map.storyRegions, next, &Region::regionKey) > 0) return;
    const Region& region = OpenStoryRegion(player, next);
    QxWorldMap_UpdateStoryProgressMessage progress;
    progress.storyKey = next;
    progress.storyRegion = region;
    player.Push(progress);
  }
}

/// For testers: completes all nodes.
void Complete(const QxDebug_CompleteStoryRegionRequest& ask, Player& player) {
  const Region& region = RegionOf(player, ask.storyKey);
  for (const StoryNode& node : NodesOf(player.Data(), ask.storyKey))
    if (node.index >= region.highestNode) Advance(player, ask.storyKey, node);
  OpenNextRegion(player, ask.storyKey);
  SendMine(player);
}

/// New players must win these battles before they can do anything else.
bool IsFirstLesson(const Player& player, std::string_view node) {
  for (const Row row : player.Data().questMissionData)
    if (row.GetOr("node_key", "") == node) return !HasWon(player, node);
  return false;
}

QxMission_BeginStoryMissionResponse Begin(const QxMission_BeginStoryMissionRequest& ask, Player& player) {
  Region& region = RegionOf(player, ask.regionKey);
  const auto nodes = NodesOf(player.Data(), ask.regionKey);
  const auto found = std::ranges::find(nodes, ask.nodeKey, &StoryNode::key);
  if (found == nodes.end() || found->index > region.highestNode)
    return Refuse<QxMission_BeginStoryMissionResponse>(QxMission_FailReasonCode::WorldMapNodeNotFound);
  const StoryNode& node = *found;
  if (ask.characterIDs.empty())
    return Refuse<QxMission_BeginStoryMissionResponse>(QxMission_FailReasonCode::EmptyCharacterList);
  std::int32_t energy = OpenTicket(player, node.key).empty() ? EnergyFor(player.Data(), node) : 0;
  // The price is already 0 if a ticket for this node is open. A first lesson is free only when the
  // balance is too low: at a cost of 6, a player with 4 energy pays nothing, but one with 6 pays
  // all of it.
  if (player.Balance("energy") < energy) {
    if (!IsFirstLesson(player, node.key))
      return Refuse<QxMission_BeginStoryMissionResponse>(QxMission_FailReasonCode::NotEnoughEnergy,
                                                         "currency_not_enough_energy_message");
    energy = 0;
  }

  // The callback runs during a later request, so it holds its own copies of the key and the node
  // instead of references into `ask` or `nodes`.
  Battle battle{.regionID = region.regionID,
                .nodeKey = node.key,
                .level = node.level,
                .characterIDs = ask.characterIDs,
                .allyIDs = ask.allyIDs,
                .airshipID = ask.airshipID,
                .onEnd = [key = ask.regionKey, node](Player& player, bool isWon, auto& answer) {
                  if (!isWon) return;
                  answer.isFirstComplete = Advance(player, key, node);
                  // Asks for the completed difficulty instead of isFirstComplete, so a repeated
                  // victory can also open a next region that is not open yet.
                  if (std::ranges::count(RegionOf(player, key).completedDifficulties, node.difficulty) == 0) return;
                  OpenNextRegion(player, key);
                  SendMine(player);
                }};
  std::vector<QxGukey> team = battle.OwnHeroes();
  QxMission_BeginStoryMissionResponse answer;
  answer.missionInfo = IssueTicket(player, std::move(battle));
  region.lastUsedTeam = std::move(team);
  player.Pay("energy", energy);
  Score(player, QxQuest_ObjectiveType::SpendEnergy, "energy", energy);
  return answer;
}

QxMission_MissionResultsResponse End(const QxMission_MissionResultsRequest& ask, Player& player) {
  auto& open = *player.Of<Tickets>().open;
  const auto ticket = open.find(ask.ticket.ToString());
  if (ticket == open.end())
    return Refuse<QxMission_MissionResultsResponse>(QxMission_FailReasonCode::InvalidTicketNumber,
                                                    "missionend_unknown_battle");
  QxMission_MissionResultsResponse answer;
  answer.result = ask.result;
  // The ticket is spent before anything is scored or granted, so the same battle cannot be
  // redeemed here twice.
  const Battle battle = std::move(open.extract(ticket).mapped());
  Score(player, QxQuest_ObjectiveType::NodePlay, battle.nodeKey);
  const bool isWon = ask.result == QxMission_MissionResult::Victory;
  if (battle.onEnd) battle.onEnd(player, isWon, answer);
  if (!isWon) return answer;

  if (!ask.disableRewards) answer.rewards = RewardVictory(player, battle);
  Score(player, QxQuest_ObjectiveType::NodeDefeat, battle.nodeKey);
  return answer;
}

}  // namespace

// The node at highestNode is unlocked but not yet won, hence the strict comparison. The final node
// of a region never falls below it and is recognised by its completed difficulty. Nodes of
// unopened regions count as not won.
bool HasWon(const Player& player, std::string_view node) {
  for (const Region& region : player.map.storyRegions)
    for (const StoryNode& its : NodesOf(player.Data(), region.regionKey))
      if (its.key == node)
        return its.index < region.highestNode || std::ranges::count(region.completedDifficulties, its.difficulty) > 0;
  return false;
}

// The player must already have a region, because the team is taken from the last one in the list.
Region& OpenStoryRegion(Player& player, const std::string& key) {
  Region region;
  region.isNull = false;
  region.regionID = player.NewKey();
  region.regionKey = key;
  region.regionLevel = 1;
  region.lastUsedTeam = player.map.storyRegions.back().lastUsedTeam;  // offered for the first battle, too
  region.currentDifficulty = player.Data().storyDifficultyData[0].Key();
  return player.map.storyRegions.emplace_back(std::move(region));
}

void AnswerMissions(GameServer& server) {
  server.On<QxMission_BeginStoryMissionRequest>(
      [&players = server.GetPlayers()](const QxMission_BeginStoryMissionRequest& ask, Player& player) {
        for (const QxGukey& hero : ask.allyIDs)
          if (!IsHeroOfFriend(players, player, hero)) throw Refusal("friends_hero_gone");
        return Begin(ask, player);
      });
  server.On<QxDebug_CompleteStoryRegionRequest>(Complete);
  server.OnClaim<QxMission_MissionResultsRequest>(&QxMission_MissionResultsRequest::ticket, End);
  server.OnClaim<QxGuildWar_BattleResultsRequest>(&QxMission_MissionResultsRequest::ticket, End);
  server.OnClaim<QxGuildWar2_BattleResultsRequest>(
      &QxMission_MissionResultsRequest::ticket, [](const auto& ask, Player& player) {
        // Stored before End, so that the battle's onEnd can already read it from the player.
        player.Of<QxGuildWar2_BattleResultsRequest>() = ask;  // contains the wounds
        return End(ask, player);
      });
  server.On<QxMission_MissionXMLsRequest>([](const QxMission_MissionXMLsRequest& ask, Player& player) {
    QxMission_MissionXMLsResponse answer;
    for (const std::string& name : ask.missionNames) {
      QxTextProperty& mission = answer.missionXMLStringPairs.emplace_back();
      mission.key = name;
      mission.value = player.content.Mission(name);
    }
    return answer;
  });
  server.On<QxWorldMap_SetStoryDifficultyRequest>([](const QxWorldMap_SetStoryDifficultyRequest& ask, Player& player) {
    Region& region = RegionOf(player, ask.storyKey);
    const auto nodes = NodesOf(player.Data(), ask.storyKey);
    const auto first = std::ranges::find(nodes, ask.difficulty, &StoryNode::difficulty);
    // A difficulty can be chosen once its first node is unlocked: if it starts at index 10,
    // highestNode must be at least 10, which Advance sets on the first victory at index 9.
    if (first == nodes.end() || first->index > region.highestNode) throw Refusal("label_error");
    region.currentDifficulty = ask.difficulty;
    return QxWorldMap_SetStoryDifficultyResponse();
  });
}

}  // namespace corvane::realm

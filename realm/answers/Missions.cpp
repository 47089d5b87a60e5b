#include "protocol/mission.h"

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/GameServer.h"
#include "realm/game/NewItems.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_ServerStoryRegion;

/// A node as the row of its region has it.
struct StoryNode {
  std::int32_t index;  ///< from 0, through all difficulties
  std::string key, difficulty;
  std::int32_t level;
};

/// What a player was allowed to fight, by the key of the ticket.
struct Tickets {
  struct Battle {
    std::string region;
    StoryNode node;
    std::vector<QxGukey> heroes;
  };
  std::map<std::string, Battle> open;
};

Region& RegionOf(Player& player, const std::string& key) {
  auto& regions = player.map.storyRegions;
  const auto region = std::ranges::find(regions, key, &Region::regionKey);
  return region == regions.end() ? throw Refusal("label_error") : *region;
}

std::vector<StoryNode> NodesOf(const GameData& data, const std::string& region) {
  std::vector<StoryNode> nodes;
  const Row row = data.storyRegionData.At(region);
  for (std::int32_t i = 0;; ++i) {
    const std::string column = "node" + std::to_string(i + 1);
    const std::string key = row.GetOr(column, "");
    if (key.empty()) return nodes;
    nodes.push_back({i, key, row.GetOr(column + "Difficulty", ""), row.GetOr(column + "Level", 0)});
  }
}

std::int32_t EnergyFor(const GameData& data, const StoryNode& node) {
  for (const Row difficulty : data.storyDifficultyData)
    if (difficulty.Key() == node.difficulty)
      return TruncateToInt32(static_cast<float>(difficulty.GetOr("energyCost", 1)) *
                             data.nodeTypesData.At(node.key).GetOr("currencyCostMult", 1.0f));
  return 0;
}

QxMission_BeginStoryMissionResponse Refuse(QxMission_FailReasonCode reason, const char* text = "label_error") {
  QxMission_BeginStoryMissionResponse answer;
  answer.failReasonCode = reason;
  answer.failReasonStr = text;
  return answer;
}

QxMission_BeginStoryMissionResponse Begin(const QxMission_BeginStoryMissionRequest& ask, Player& player) {
  Region& region = RegionOf(player, ask.regionKey);
  const auto nodes = NodesOf(player.Data(), ask.regionKey);
  const auto node = std::ranges::find(nodes, ask.nodeKey, &StoryNode::key);
  if (node == nodes.end() || node->index > region.highestNode)
    return Refuse(QxMission_FailReasonCode::WorldMapNodeNotFound);
  if (ask.characterIDs.empty()) return Refuse(QxMission_FailReasonCode::EmptyCharacterList);
  std::vector<QxGukey> own;
  for (const QxGukey& id : ask.characterIDs)
    if (std::ranges::count(ask.allyIDs, id) == 0) own.push_back(player.Hero(id).uniqueID);
  const std::int32_t energy = EnergyFor(player.Data(), *node);
  if (player.Balance("energy") < energy)
    return Refuse(QxMission_FailReasonCode::NotEnoughEnergy, "currency_not_enough_energy_title");
  player.Of<BorrowedHeroes>().Borrow(ask.allyIDs);
  player.Pay("energy", energy);
  Score(player, QxQuest_ObjectiveType::SpendEnergy, "energy", energy);

  QxMission_BeginStoryMissionResponse answer;
  answer.missionInfo.missionName = player.Data().nodeTypesData.At(node->key).Get<std::string>("missionFixed");
  answer.missionInfo.missionXMLString = player.content.Mission(answer.missionInfo.missionName);
  QxMission_Ticket& ticket = answer.missionInfo.ticket;
  ticket.ticket = player.NewKey();
  ticket.characterIDs = ask.characterIDs;
  ticket.allyIDs = ask.allyIDs;
  ticket.airshipID = ask.airshipID;
  ticket.regionID = region.regionID;
  ticket.nodeKey = node->key;
  ticket.dateTime = Clock::UtcNow();
  player.Of<Tickets>().open[ticket.ticket.ToString()] = {ask.regionKey, *node, own};

  region.lastUsedTeam = own;
  QxWorldMap_UpdateLastUsedTeamMessage team;
  team.regionID = region.regionID;
  team.lastUsedTeam = own;
  player.Push(team);
  return answer;
}

/// Every other victory brings something, each time the next of what drops there often.
std::vector<Reward> Drops(const GameData& data, const StoryNode& node, std::uint64_t victory) {
  const ItemDropData* drops = data.itemDropsData.Find(data.nodeTypesData.At(node.key).GetOr("itemDropsType", ""));
  if (victory % 2 == 0 || !drops || drops->drops.empty()) return {};
  const auto items = ReadRewards(drops->drops.front().items);
  return items.empty() ? std::vector<Reward>() : std::vector{items[victory / 2 % items.size()]};
}

/// Opens what lies behind the node. True when it had not been won before.
bool Advance(Player& player, const std::string& key, const StoryNode& node) {
  Region& region = RegionOf(player, key);
  const auto nodes = NodesOf(player.Data(), key);
  const bool isLast = static_cast<std::size_t>(node.index) + 1 == nodes.size();
  const bool endsDifficulty = isLast || nodes[static_cast<std::size_t>(node.index) + 1].difficulty != node.difficulty;
  const bool wasDone = std::ranges::count(region.completedDifficulties, node.difficulty) > 0;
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

/// The next region of the story opens once the first difficulty of this one is done.
void OpenNextRegion(Player& player, const std::string& key) {
  bool isNext = false;
  for (const Row row : player.Data().storyRegionData) {
    const std::string next(row.Key());
    if (!std::exchange(isNext, next == key)) continue;
    if (std::ranges::count(player.map.storyRegions, next, &Region::regionKey) > 0) return;
    Region region = player.map.storyRegions.front();
    region.regionID = player.NewKey();
    region.regionKey = next;
    region.highestNode = 0;
    region.completedDifficulties.clear();
    region.currentDifficulty = player.Data().storyDifficultyData[0].Key();
    region.lastUsedTeam.clear();
    player.map.storyRegions.push_back(region);
    QxWorldMap_UpdateStoryProgressMessage progress;
    progress.storyKey = next;
    progress.storyRegion = region;
    player.Push(progress);
  }
}

QxMission_MissionResultsResponse End(const QxMission_MissionResultsRequest& ask, Player& player) {
  auto& open = player.Of<Tickets>().open;
  QxMission_MissionResultsResponse answer;
  answer.result = ask.result;
  const auto ticket = open.find(ask.ticket.ToString());
  if (ticket == open.end()) {
    answer.failReasonCode = QxMission_FailReasonCode::InvalidTicketNumber;
    answer.failReasonStr = "label_error";
    return answer;
  }
  const Tickets::Battle battle = std::move(open.extract(ticket).mapped());
  Score(player, QxQuest_ObjectiveType::NodePlay, battle.node.key);
  if (ask.result != QxMission_MissionResult::Victory) return answer;

  answer.isFirstComplete = Advance(player, battle.region, battle.node);
  if (std::ranges::count(RegionOf(player, battle.region).completedDifficulties, battle.node.difficulty) > 0)
    OpenNextRegion(player, battle.region);
  if (!ask.disableRewards) {
    auto rewards = Drops(player.Data(), battle.node, player.NewKey().c1);
    rewards.push_back({"soft_currency", 150 + 40 * battle.node.level});
    answer.rewards = Grant(player, rewards, 5 + 2 * battle.node.level);
    Teach(player, battle.heroes, 40 + 30 * battle.node.level, answer.rewards);
  }
  Score(player, QxQuest_ObjectiveType::NodeDefeat, battle.node.key);
  return answer;
}

}  // namespace

void AnswerMissions(GameServer& server) {
  server.On<QxMission_BeginStoryMissionRequest>(Begin);
  server.On<QxMission_MissionResultsRequest>(End);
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
    if (first == nodes.end() || first->index > region.highestNode) throw Refusal("label_error");
    region.currentDifficulty = ask.difficulty;
    return QxWorldMap_SetStoryDifficultyResponse();
  });
}

}  // namespace corvane::realm

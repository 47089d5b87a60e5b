#include "protocol/mine.h"
#include "gamedata/GameData.h"

#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "protocol/MessageJson.h"
#include "protocol/mission.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/HeroGrowth.h"
#include "realm/answers/Regions.h"
#include "realm/game/GameServer.h"
#include "realm/game/Rewards.h"
#include "realm/game/Tickets.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_ServerMineRegion;
using Node = QxWorldMap_ServerMineNode;
using enum QxWorldMap_ServerMineNodeState;

constexpr TimeSpan yields = TimeSpan::FromHours(20);
constexpr TimeSpan staysClosed = TimeSpan::FromHours(1);  ///< time to collect the rest
constexpr TimeSpan rivalsCome = TimeSpan::FromHours(4);   ///< attack on a mine without defenders

const char* const nodeKey = "region_mine_1";

/// Returns the player's node. Throws if the request means another one.
Node& At(Player& player, const QxGukey& node) {
  Node& mine = player.Of<Mine>().node;
  return !player.map.mineRegion.isNull && mine.nodeID == node ? mine : throw Refusal("worldmap_mine_inactive");
}

bool IsOpen(const Region& region) { return !region.isNull && Now() < region.expirationTask.endTime; }

double SecondsOfAYield(Player& player) {
  const Table& levels = player.Data().minesData;
  const auto level = static_cast<std::size_t>(player.Of<Mine>().node.nodeLevel);
  return 60 * (level < levels.Size() ? levels[level].GetOr("yieldTime", 10.0f) : 10);
}

std::int32_t YieldsWaiting(Player& player) {
  const Node& node = player.Of<Mine>().node;
  if (node.lastCollectionTime <= TimeTools::javaStartDate) return 0;
  const DateTime held = node.mineState == MineNodeStateOwnedByPlayer ? Now() : node.captureTime;
  const DateTime until = std::min(held, player.map.mineRegion.expirationTask.endTime);
  return std::max(0, TruncateToInt32((until - node.lastCollectionTime).TotalSeconds() / SecondsOfAYield(player)));
}

Reward Gems(std::int32_t yieldCount) { return {"hard_currency", 2 * yieldCount}; }

/// The player keeps the yields until this date.
void Lose(Player& player, DateTime when) {
  Node& node = player.Of<Mine>().node;
  node.mineState = MineNodeStateOwnedByEnemy;
  node.captureTime = when;
  node.defenders.clear();
  node.raidedTask = {};
  WriteMine(player);
  QxWorldMap_MineLostMessage lost;
  lost.nodeID = node.nodeID;
  lost.hasRewards = YieldsWaiting(player) > 0;
  lost.mine = node;
  player.Push(lost);
}

/// Returns the hero's strength including equipment, as the client calculates it.
float PowerScoreOf(const Player& player, const QxItem_HeroItem& hero) {
  const GameData& data = player.Data();
  const HeroData& kind = data.heroData[hero.heroKey];
  if (kind.heroType == HeroType::material) return 1;
  const Row stars = data.heroStarsData[static_cast<std::size_t>(kind.natStars)];
  const float growth = stars.GetOr("starPowerScoreMultiplier", 0.0f) +
                       static_cast<float>(LevelOf(data, hero) - 1) * stars.GetOr("levelPowerScoreMultiplier", 0.0f);
  const float ascension = hero.isAscended ? data.gameDefs.GetOr("ascensionPowerScoreMultiplier", 1.0f) : 1;
  auto score = static_cast<float>(RoundToInt32(stars.GetOr("powerScoreBase", 0.0f) * growth * ascension));
  for (const QxItem_EquipmentItem& piece : player.equipment)
    if (piece.equippedHeroID == hero.uniqueID) score += PowerScoreOf(player, piece);
  return score;
}

/// Returns the defence rating that the client shows, from 0 to 1.
double DefenseRating(const Player& player, const Node& node) {
  const GameData& data = player.Data();
  float score = 0;
  for (const QxItem_HeroItem& hero : player.heroes)
    if (std::ranges::count(node.defenders, hero.uniqueID) > 0) score += PowerScoreOf(player, hero);
  const auto level = static_cast<std::size_t>(node.nodeLevel);
  const float target = level < data.minesData.Size()
                           ? data.minesData[level].GetOr("mineCapturingTargetPowerScore", 0.0f)
                           : 0,
              wanted = target * data.gameDefs.Get<float>("mine_capturing_ceiling");
  return wanted > 0 ? std::min(score / wanted, 1.0f) : 1;
}

void AwaitRivals(Player& player) {
  const DateTime attack = player.Of<Mine>().attack;
  if (!attack.IsSet() || attack > player.map.mineRegion.expirationTask.endTime) return;
  player.After(SecondsUntil(attack), [attack](Player& player) {
    Mine& mine = player.Of<Mine>();
    if (mine.attack != attack || mine.node.mineState != MineNodeStateOwnedByPlayer) return;
    if (DefenseRating(player, mine.node) < 1) return Lose(player, attack);
    mine.attack = attack + yields;  // the client calls this mine safe, so the next attack comes after it has closed
  });
}

/// Returns the number of seconds that the defenders can hold the mine.
double HoldingTime(const Player& player) {
  return rivalsCome.TotalSeconds() +
         (yields - rivalsCome).TotalSeconds() * DefenseRating(player, player.Of<Mine>().node);
}

void PlanAttack(Player& player, double seconds) {
  player.Of<Mine>().attack = Now() + TimeSpan::FromSeconds(TruncateToInt64(seconds));
  AwaitRivals(player);
}

/// Does nothing if another mine has replaced this one during the battle.
void Win(Player& player, const QxGukey& id) {
  Node& node = player.Of<Mine>().node;
  if (node.nodeID != id || node.mineState != MineNodeStateOwnedByEnemy) return;
  node.mineState = MineNodeStateOwnedByPlayer;
  node.captureTime = node.lastCollectionTime = Now();
  WriteMine(player);
  QxWorldMap_MineWonMessage won;
  won.nodeID = node.nodeID;
  won.mine = node;
  player.Push(won);
  PlanAttack(player, HoldingTime(player));
}

void Close(Player& player, const QxGukey& id) {
  if (player.map.mineRegion.regionID != id) return;
  QxWorldMap_ExpiredMineRegionMessage expired;
  expired.regionID = id;
  expired.hasRewards = YieldsWaiting(player) > 0;
  player.Push(expired);
  player.After(SecondsUntil(player.map.mineRegion.expirationTask.endTime + staysClosed), [id](Player& player) {
    if (player.map.mineRegion.regionID != id) return;
    if (const std::int32_t count = YieldsWaiting(player); count > 0)
      SendVoucher(player, Gems(count), "voucher_subject_mine");
    QxWorldMap_RemoveRegionMessage removed;
    removed.regionID = id;
    removed.riftLocation = -1;
    player.map.mineRegion = {};
    player.Of<Mine>() = {};
    player.Push(removed);
    SendMine(player);
  });
}

void AwaitEnd(Player& player) {
  const Region& mine = player.map.mineRegion;
  player.After(SecondsUntil(mine.expirationTask.endTime), [id = mine.regionID](Player& player) { Close(player, id); });
}

QxMission_BeginMineMissionResponse Begin(const QxMission_BeginMineMissionRequest& ask, Player& player) {
  const Node& node = At(player, ask.nodeID);
  if (!IsOpen(player.map.mineRegion) || node.mineState != MineNodeStateOwnedByEnemy)
    throw Refusal("worldmap_mine_inactive");
  if (ask.characterIDs.empty())
    return Refuse<QxMission_BeginMineMissionResponse>(QxMission_FailReasonCode::EmptyCharacterList);
  QxMission_BeginMineMissionResponse answer;
  answer.missionInfo = IssueTicket(player, {.regionID = ask.regionID,
                                            .nodeKey = node.nodeKey,
                                            .level = node.nodeLevel,
                                            .characterIDs = ask.characterIDs,
                                            .airshipID = ask.airshipID,
                                            .onEnd = [id = ask.nodeID](Player& player, bool isWon, auto&) {
                                              if (isWon) Win(player, id);
                                            }});
  return answer;
}

QxWorldMap_UpdateMineDefendersResponse Defend(const QxWorldMap_UpdateMineDefendersRequest& ask, Player& player) {
  Node& node = At(player, ask.nodeID);
  if (node.mineState != MineNodeStateOwnedByPlayer) throw Refusal("worldmap_mine_lost_body");
  std::vector<QxGukey> defenders = ask.defenders;
  for (const QxGukey& hero : defenders) player.Hero(hero);
  if (!defenders.empty()) defenders.push_back(ask.airshipID);
  const double timeBefore = HoldingTime(player);
  const std::vector<QxGukey> before = std::exchange(node.defenders, {});
  if (AnyBusy(player, defenders)) {
    node.defenders = before;
    throw Refusal("label_error");
  }
  node.defenders = defenders;
  const double left = (player.map.mineRegion.expirationTask.endTime - Now()).TotalSeconds();
  node.raidedTask = defenders.empty() ? QxWorldMap_TimedTask() : Lasting(std::max(0.0, left), defenders);
  WriteMine(player);
  // Only better defenders gain time. Mines saved by earlier versions have no planned attack.
  const DateTime attack = player.Of<Mine>().attack;
  const double timeLeft = attack.IsSet() ? SecondsUntil(attack) / timeBefore : 1;
  PlanAttack(player, timeLeft * HoldingTime(player));
  QxWorldMap_UpdateMineDefendersResponse answer;
  answer.raidTask = node.raidedTask;
  return answer;
}

QxWorldMap_ClaimGemNodeRewardsResponse Claim(const QxWorldMap_ClaimGemNodeRewardsRequest& ask, Player& player) {
  Node& node = At(player, ask.nodeID);
  const std::int32_t count = YieldsWaiting(player);
  if (count < 1) throw Refusal("label_error");
  node.lastCollectionTime = node.lastCollectionTime + TimeSpan::FromSeconds(count * SecondsOfAYield(player));
  WriteMine(player);
  QxWorldMap_ClaimGemNodeRewardsResponse answer;
  answer.nodeID = ask.nodeID;
  answer.lastCollectionTime = node.lastCollectionTime;
  answer.rewards = Grant(player, {Gems(count)});
  return answer;
}

}  // namespace

void WriteMine(Player& player) {
  JsonArray nodes;
  nodes.Add(WriteRecord(player.Of<Mine>().node));
  player.map.mineRegion.nodesJsonData = JsonObject{{"nodes", std::move(nodes)}}.ToJson();
}

void SendMine(Player& player, Tell tell) {
  const JsonObject& defs = player.Data().gameDefs;
  const auto& story = player.map.storyRegions;
  const auto region = std::ranges::find(story, defs.Get<std::string>("mines_region_unlockedStoryKey"),
                                        &QxWorldMap_ServerStoryRegion::regionKey);
  if (!player.map.mineRegion.isNull || region == story.end() ||
      std::ranges::count(region->completedDifficulties, defs.Get<std::string>("mines_region_unlockedStoryDiff")) == 0)
    return;
  Region& mine = player.map.mineRegion;
  mine.isNull = false;
  mine.regionID = player.NewKey();
  mine.regionKey = "region_mine";
  mine.regionLevel = AccountLevel(player);
  mine.worldMapLocation = -1;
  mine.expirationTask = Lasting(yields.TotalSeconds());
  Node& node = player.Of<Mine>().node;
  node.nodeID = player.NewKey();
  node.ownerRegionID = mine.regionID;
  node.nodeKey = nodeKey;
  node.nodeLevel = mine.regionLevel;
  node.missionFileName = player.Data().nodeTypesData.At(node.nodeKey).Get<std::string>("missionFixed");
  node.mineState = MineNodeStateOwnedByEnemy;
  node.captureTime = mine.expirationTask.startTime;
  node.lastCollectionTime = TimeTools::javaStartDate;
  WriteMine(player);
  AwaitEnd(player);
  if (tell == Tell::No) return;
  QxWorldMap_AddMineRegionMessage added;
  added.mineRegion = mine;
  player.Push(added);
}

void AnswerMine(GameServer& server) {
  for (const auto& [device, player] : server.GetPlayers()) {
    if (player->map.mineRegion.isNull) continue;
    AwaitRivals(*player);
    AwaitEnd(*player);
  }

  server.On<QxMission_BeginMineMissionRequest>(Begin);
  server.On<QxWorldMap_UpdateMineDefendersRequest>(Defend);
  server.On<QxWorldMap_ClaimGemNodeRewardsRequest>(Claim);
}

}  // namespace corvane::realm

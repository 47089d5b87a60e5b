#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/dailydungeon.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

using HeroEvent = QxWorldMap_HeroEventRegion;
using Progress = QxWorldMap_TempleProgress;

/// The prices of allowed battles, by ticket.
struct Owed {
  struct Price {
    std::string currency;
    std::int64_t amount;
    std::shared_ptr<bool> isPaid;
  };
  Fleeting<std::map<std::string, Price>> prices;
};

/// Reopened regions keep the player's progress.
template <class Region>
struct ClosedRegions {
  std::map<std::string, Region, std::less<>> byKey;
};

/// Regions stay until the rewards of a raid or co-op task are collected.
template <class Region>
bool IsBusy(const Region& region) {
  if constexpr (requires { region.coopTask; })
    if (!region.coopTask.isNull) return true;
  return !region.raidTask.isNull;
}

template <class Region>
void Update(Player& player, std::vector<Region>& regions, std::initializer_list<std::string_view> types) {
  auto& closed = player.Of<ClosedRegions<Region>>().byKey;
  for (const Row row : player.Data().regionSchedulesData) {
    if (std::ranges::count(types, row.GetOr("regionType", "")) == 0) continue;
    const std::string key(row.Key()), timespan = row.GetOr("activeTimespan", "");
    const bool isOpen = row.GetOr("active", false) && IsOpen(timespan, Now());
    const auto found = std::ranges::find(regions, key, &Region::regionKey);
    if (isOpen && found == regions.end()) {
      Region& region = closed[key];
      if (region.regionID.IsEmpty()) region.regionID = player.NewKey();
      region.isNull = false;
      region.regionKey = key;
      region.regionLevel = 1;
      region.activeTimeSpanKey = timespan;
      regions.push_back(region);
    } else if (!isOpen && found != regions.end() && !IsBusy(*found)) {
      closed[key] = *found;
      regions.erase(found);
    }
  }
}

template <class Region>
Region* FindByID(std::vector<Region>& regions, const QxGukey& id) {
  const auto region = std::ranges::find(regions, id, &Region::regionID);
  return region == regions.end() ? nullptr : &*region;
}

struct Node {
  std::int32_t index = -1;  ///< counted from 0; -1 if the node does not exist
  std::int32_t level = 0;
  std::int64_t price = 0;
};
Node FindNode(const GameData& data, const std::string& region, const std::string& nodeKey) {
  const Row row = data.regionSchedulesData.At(region);
  for (std::int32_t i = 0; row.Has("node" + std::to_string(i + 1)); ++i) {
    const std::string column = "node" + std::to_string(i + 1);
    if (row.GetOr(column, "") == nodeKey)
      return {i, row.GetOr(column + "Level", 1),
              TruncateToInt32(data.nodeTypesData.At(nodeKey).GetOr("currencyCostMult", 1.0f))};
  }
  return {};
}

Progress& ProgressOf(Player& player, const std::string& region) {
  auto& all = player.map.templeProgress;
  const auto found = std::ranges::find(all, region, &Progress::templeRegionKey);
  if (found != all.end()) return *found;
  all.emplace_back().templeRegionKey = region;
  return all.back();
}

void TellProgress(Player& player, const Progress& progress) {
  QxWorldMap_UpdateTempleProgressMessage update;
  update.progress = progress;
  player.Push(update);
}

/// Handles requests that temples and hero events share.
template <class Response, class Request, class Region>
Response Begin(const Request& ask, Player& player, Region& region, const Node& node, std::int32_t highest,
               const std::string& currency, decltype(Battle::onEnd) onEnd) {
  if (node.index < 0 || node.index > highest) return Refuse<Response>(QxMission_FailReasonCode::WorldMapNodeNotFound);
  if (ask.characterIDs.empty()) return Refuse<Response>(QxMission_FailReasonCode::EmptyCharacterList);
  if (player.Balance(currency) < node.price)
    return Refuse<Response>(QxMission_FailReasonCode::NotEnoughEnergy, "currency_not_enough_energy_title");
  Response answer;
  answer.missionInfo = IssueTicket(player, {.regionID = region.regionID,
                                            .nodeKey = ask.nodeKey,
                                            .level = node.level,
                                            .characterIDs = ask.characterIDs,
                                            .airshipID = ask.airshipID,
                                            .onEnd = std::move(onEnd)});
  region.lastUsedTeam = ask.characterIDs;
  return answer;
}

QxMission_BeginTempleMissionResponse BeginTemple(const QxMission_BeginTempleMissionRequest& ask, Player& player) {
  using Response = QxMission_BeginTempleMissionResponse;
  QxWorldMap_ServerDailyRegion* region = FindByID(player.map.dailyRegions, ask.regionID);
  if (!region) region = FindByID(player.map.guildTempleRegions, ask.regionID);
  if (!region) return Refuse<Response>(QxMission_FailReasonCode::WorldMapRegionNotFound, "worldmap_temple_has_closed");
  const std::string key = region->regionKey;
  Node node = FindNode(player.Data(), key, ask.nodeKey);
  auto& prices = *player.Of<Owed>().prices;
  const auto earlier = prices.find(OpenTicket(player, ask.nodeKey));
  if (earlier != prices.end() && *earlier->second.isPaid) node.price = 0;
  const std::string currency = player.Data().regionSchedulesData.At(key).GetOr("currency_override", "temple_key");
  const auto isPaid = std::make_shared<bool>(node.price == 0);
  const auto onEnd = [key, isPaid, index = node.index](Player& winner, bool isWon, auto& answer) {
    if (!*isPaid) throw Refusal("worldmap_spend_temple_key_error");
    Progress& progress = ProgressOf(winner, key);
    if (!isWon || index < progress.currentNodeIndex) return;
    answer.isFirstComplete = true;
    progress.currentNodeIndex = index + 1;
    TellProgress(winner, progress);
  };
  Response answer =
      Begin<Response>(ask, player, *region, node, ProgressOf(player, key).currentNodeIndex, currency, onEnd);
  if (!answer.failReasonStr.empty()) return answer;
  prices[answer.missionInfo.ticket.ticket.ToString()] = {currency, node.price, isPaid};
  Progress& progress = ProgressOf(player, key);
  progress.recentAttemptedIndex = node.index;
  progress.highestAttemptedIndex = std::max(progress.highestAttemptedIndex, node.index);
  TellProgress(player, progress);
  return answer;
}

template <class Response, class Request>
Response SpendKey(const Request& ask, Player& player, const char* currency, QxQuest_ObjectiveType objective) {
  auto& prices = *player.Of<Owed>().prices;
  const auto owed = prices.find(ask.ticket.ToString());
  if (owed == prices.end() || owed->second.currency != currency) throw Refusal("label_error");
  if (!*owed->second.isPaid) {  // the client asks again if the answer was lost
    player.Pay(currency, owed->second.amount);
    Score(player, objective, currency, static_cast<std::int32_t>(owed->second.amount));
    *owed->second.isPaid = true;
  }
  Response answer;
  answer.regionID = ask.regionID;
  answer.nodeKey = ask.nodeKey;
  return answer;
}

QxMission_BeginHeroEventNodeMissionResponse BeginHeroEvent(const QxMission_BeginHeroEventNodeMissionRequest& ask,
                                                           Player& player) {
  using Response = QxMission_BeginHeroEventNodeMissionResponse;
  HeroEvent* region = FindByID(player.map.heroEventRegions, ask.regionID);
  if (!region) return Refuse<Response>(QxMission_FailReasonCode::NotHeroEventRegion, "event_dialog_expired_msg");
  Node node = FindNode(player.Data(), region->regionKey, ask.nodeKey);
  if (!OpenTicket(player, ask.nodeKey).empty()) node.price = 0;
  const std::string currency =
      player.Data().regionSchedulesData.At(region->regionKey).Get<std::string>("currency_override");
  const auto onEnd = [id = ask.regionID, index = node.index](Player& winner, bool isWon, auto& answer) {
    HeroEvent* won = FindByID(winner.map.heroEventRegions, id);
    for (auto& [key, region] : winner.Of<ClosedRegions<HeroEvent>>().byKey)  // the event may have ended meanwhile
      if (!won && region.regionID == id) won = &region;
    if (!isWon || !won || index < won->highestNode) return;
    answer.isFirstComplete = true;
    won->highestNode = index + 1;
    QxWorldMap_UpdateHeroRegionProgressMessage update;
    update.heroRegionKey = won->regionKey;
    update.currentNodeIndex = won->highestNode;
    winner.Push(update);
  };
  Response answer = Begin<Response>(ask, player, *region, node, region->highestNode, currency, onEnd);
  if (!answer.failReasonStr.empty()) return answer;
  player.Pay(currency, node.price);
  region->lastAttemptedNodeIndex = node.index;
  return answer;
}

}  // namespace

void UpdateTimedRegions(Player& player) {
  Update(player, player.map.dailyRegions, {"temple", "lostDungeon"});
  Update(player, player.map.guildTempleRegions, {"equipmentDungeon"});
  Update(player, player.map.coopRegions, {"coop"});
  Update(player, player.map.heroEventRegions, {"heroEvent", "heroVault"});
}

void SendMap(Player& player) {
  UpdateTimedRegions(player);
  QxWorldMap_UpdateWorldMessage world;
  world.map = player.map;
  player.Push(world);
}

void AnswerTemples(GameServer& server) {
  using enum QxQuest_ObjectiveType;
  server.On<QxMission_BeginTempleMissionRequest>(BeginTemple);
  server.On<QxMission_BeginHeroEventNodeMissionRequest>(BeginHeroEvent);
  server.OnClaim<QxWorldMap_SpendTempleKeyRequest>(
      &QxWorldMap_SpendTempleKeyRequest::ticket, [](const QxWorldMap_SpendTempleKeyRequest& ask, Player& player) {
        return SpendKey<QxWorldMap_SpendTempleKeyResponse>(ask, player, "temple_key", SpendTempleKeys);
      });
  server.OnClaim<QxWorldMap_SpendDungeonEventKeyRequest>(
      &QxWorldMap_SpendDungeonEventKeyRequest::ticket,
      [](const QxWorldMap_SpendDungeonEventKeyRequest& ask, Player& player) {
        return SpendKey<QxWorldMap_SpendDungeonEventKeyResponse>(ask, player, "dungeon_event_key",
                                                                 SpendDungeonEventKeys);
      });
}

}  // namespace corvane::realm

#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "protocol/hero.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

using Region = QxWorldMap_ServerExploreRegion;
using enum QxWorldMap_ServerRegionState;

// In seconds.
constexpr double stays = 2 * 86400;
constexpr double staysEmpty = 60;

/// The number of rifts so far. An epic one follows after every five others.
struct Seen {
  std::size_t rifts = 0, epics = 0;
  std::vector<QxGukey> called;  ///< created by scrolls; they don't use the places of others
};

/// Additional places on the board.
constexpr std::ptrdiff_t mostCalled = 2, mostEpics = 2;

/// Returns null if the rift is gone.
Region* Find(Player& player, const QxGukey& id) {
  for (auto* regions : {&player.map.regions, &player.map.epicRegions})
    if (const auto region = std::ranges::find(*regions, id, &Region::regionID); region != regions->end())
      return &*region;
  return nullptr;
}
Region& At(Player& player, const QxGukey& id) {
  Region* region = Find(player, id);
  return region ? *region : throw Refusal("worldmap_rift_has_gone");
}

bool IsExploring(const Region& region) {
  return region.regionState == RiftRegionStateUnexplored && !region.explorationTask.isNull;
}

/// Returns the kinds of rifts. Rifts with the longest exploration are epic.
std::vector<std::string> Kinds(const GameData& data, bool epic) {
  std::vector<std::string> kinds;
  for (const Row row : data.regionTypesData)
    if (!row.GetOr("worldViewPrefab", "").empty() && (row.GetOr("baseExploreTime", "") == "explored_epic") == epic)
      kinds.emplace_back(row.Key());
  return kinds;
}

/// Removes the rift when its time ends, unless heroes are exploring it.
void AwaitEnd(Player& player, const Region& region) {
  const DateTime end = region.expirationTask.endTime;
  player.After(SecondsUntil(end), [id = region.regionID, end](Player& player) {
    const Region* region = Find(player, id);
    if (!region || region->expirationTask.endTime != end || !region->explorationTask.isNull) return;
    QxWorldMap_RemoveRegionMessage removed;
    removed.regionID = id;
    removed.riftLocation = region->worldMapLocation;
    for (auto* regions : {&player.map.regions, &player.map.epicRegions})
      std::erase_if(*regions, [&](const Region& its) { return its.regionID == id; });
    player.Push(removed);
    SendRifts(player);
  });
}

QxWorldMap_AddRegionMessage Add(Player& player, QxWorldMap_RiftRegionType type, std::string key) {
  const bool isEpic = type == QxWorldMap_RiftRegionType::EpicRegion;
  Region& region = (isEpic ? player.map.epicRegions : player.map.regions).emplace_back();
  region.isNull = false;
  region.regionID = player.NewKey();
  region.regionKey = std::move(key);
  region.regionLevel = AccountLevel(player);
  region.worldMapLocation = -1;
  region.expirationTask = Lasting(stays);
  AwaitEnd(player, region);
  QxWorldMap_AddRegionMessage added;
  added.type = type;
  added.region = region;
  return added;
}

/// Returns false if the kind does not exist.
bool Send(Player& player, QxWorldMap_RiftRegionType type, std::size_t& seen, Tell tell) {
  const auto kinds = Kinds(player.Data(), type == QxWorldMap_RiftRegionType::EpicRegion);
  if (kinds.empty()) return false;
  const auto added = Add(player, type, kinds[seen++ % kinds.size()]);
  if (tell == Tell::Yes) player.Push(added);
  return true;
}

/// Returns the number of remaining rifts created by scrolls.
std::ptrdiff_t CountCalled(Player& player) {
  auto& called = player.Of<Seen>().called;
  std::erase_if(called, [&](const QxGukey& id) { return !Find(player, id); });
  return std::ssize(called);
}

/// A scroll has the same key as the kind of rift that it creates.
QxWorldMap_SpendRiftScrollResponse Call(const QxWorldMap_SpendRiftScrollRequest& ask, Player& player) {
  const std::string& key = ask.riftScrollCurrencyKey;
  const auto isOfKind = [&](bool epic) { return std::ranges::count(Kinds(player.Data(), epic), key) > 0; };
  const bool isEpic = isOfKind(true);
  if (!player.Data().currencyData.Find(key) || (!isEpic && !isOfKind(false))) throw Refusal("label_error");
  if (isEpic ? std::ssize(player.map.epicRegions) >= mostEpics : CountCalled(player) >= mostCalled)
    throw Refusal("riftsummon_too_many_rifts");
  player.Pay(key, 1);
  using enum QxWorldMap_RiftRegionType;
  QxWorldMap_SpendRiftScrollResponse answer;
  answer.addedRegionMessage = Add(player, isEpic ? EpicRegion : RiftRegion, key);
  if (!isEpic) player.Of<Seen>().called.push_back(answer.addedRegionMessage.region.regionID);
  return answer;
}

/// For testers: adds any number of rifts. Those without a place wait for one.
QxDebug_SpawnRegionResponse Spawn(const QxDebug_SpawnRegionRequest& ask, Player& player) {
  const auto isEpic = [](const auto& rift) { return rift.type == QxWorldMap_RiftRegionType::EpicRegion; };
  for (const QxDebug_RiftInfo& rift : ask.regions)
    if (std::ranges::count(Kinds(player.Data(), isEpic(rift)), rift.regionKey) == 0)
      throw Refusal("Unknown rift \"" + rift.regionKey + "\".");
  for (const QxDebug_RiftInfo& rift : ask.regions) player.Push(Add(player, rift.type, rift.regionKey));
  return {};
}

/// Adds rifts for a tutorial. Repeated requests add nothing.
QxWorldMap_TutorialSpawnRiftsResponse SendForLesson(const QxWorldMap_TutorialSpawnRiftsRequest& ask, Player& player) {
  const auto kinds = Kinds(player.Data(), false);
  for (const std::string& key : ask.regionIDs) {
    if (std::ranges::count(kinds, key) == 0) throw Refusal("label_error");
    if (std::ranges::count(player.map.regions, key, &Region::regionKey) > 0 || CountCalled(player) >= mostCalled)
      continue;
    const auto added = Add(player, QxWorldMap_RiftRegionType::RiftRegion, key);
    player.Of<Seen>().called.push_back(added.region.regionID);
    player.Push(added);
  }
  return {};
}

// --- explorations ---

void BecomeExplored(Player& player, Region& region) {
  region.regionState = RiftRegionStateExplored;
  QxWorldMap_RegionExploredMessage explored;
  explored.regionID = region.regionID;
  player.Push(explored);
}

void AwaitExplored(Player& player, const Region& region) {
  const DateTime end = region.explorationTask.endTime;
  player.After(SecondsUntil(end), [id = region.regionID, end](Player& player) {
    Region* region = Find(player, id);
    if (region && IsExploring(*region) && region->explorationTask.endTime == end) BecomeExplored(player, *region);
  });
}

/// Returns the row with the duration of explorations in this region and the factor for their rewards.
Row ExploreTimeOf(const GameData& data, const Region& region) {
  return data.exploreTimesData.At(data.regionTypesData.At(region.regionKey).Get<std::string>("baseExploreTime"));
}

QxWorldMap_ExploreRegionResponse Explore(const QxWorldMap_ExploreRegionRequest& ask, Player& player) {
  Region& region = At(player, ask.regionID);
  QxWorldMap_ExploreRegionResponse answer;
  answer.regionID = ask.regionID;
  answer.heroParticipantIDs = ask.heroParticipantIDs;
  answer.airshipID = ask.airshipID;
  std::vector<QxGukey> participants = ask.heroParticipantIDs;
  participants.push_back(ask.airshipID);
  if (region.explorationTask.participantIDs == participants)
    return answer;  // the client asks again after a lost answer
  if (region.regionState != RiftRegionStateUnexplored || IsExploring(region) || ask.heroParticipantIDs.empty())
    throw Refusal("label_error");
  for (const QxGukey& hero : ask.heroParticipantIDs) player.Hero(hero);
  if (AnyBusy(player, participants)) throw Refusal("label_error");

  const double seconds = ExploreTimeOf(player.Data(), region).Get<float>("time") * 60 *
                         (1 - player.Perk(QxAccount_PerkType::ExploreTimeDecrease));
  region.lastUsedTeam = participants;
  region.explorationTask = Lasting(seconds, participants);
  AwaitExplored(player, region);
  return answer;
}

Region& Exploring(Player& player, const QxGukey& id) {
  Region& region = At(player, id);
  return IsExploring(region) ? region : throw Refusal("label_error");
}

std::int32_t SpeedUpPrice(const JsonObject& defs, double seconds) {
  if (seconds <= RoundToInt32(defs.Get<double>("explore_free_threshold")) * 60) return 0;
  const bool isOnSale = IsOpen(defs.Get<std::string>("speed_up_sale_timespans"), Now());
  const double limit = defs.Get<double>("exploration_speed_up_limit");
  const double factor =
      defs.Get<double>(isOnSale ? "exploration_speed_up_factor_on_sale" : "exploration_speed_up_factor");
  return RoundToInt32(limit * (1 - limit / (limit + std::trunc(seconds) / 60 / factor)));
}

/// Returns the rewards of each node: one of the region's first row, and sometimes one of the second.
std::vector<std::vector<Reward>> FindsOf(Player& player, const Region& region, std::int32_t factor) {
  const GameData& data = player.Data();
  std::vector<std::vector<Reward>> nodes;
  const ItemDropData* drops = data.itemDropsData.Find(region.regionKey);
  if (!drops || drops->drops.empty()) return nodes;
  auto often = ReadRewards(drops->drops.front().items);
  for (Reward& find : often)
    if (data.currencyData.Has(find.key)) find.quantity *= factor;  // more wisps would only fill the barracks
  for (int i = 0; i < data.regionTypesData.At(region.regionKey).GetOr("maxNodes", 0) && !often.empty(); ++i)
    nodes.push_back({often[static_cast<std::size_t>(i) % often.size()]});
  constexpr std::size_t seldom = 4;
  if (!nodes.empty() && drops->drops.size() > 1 && player.Draw(seldom) == 0)
    for (const Reward& find : ReadRewards(drops->drops[1].items)) nodes.back().push_back(find);
  return nodes;
}

QxWorldMap_ClaimExploreRewardsResponse Claim(const QxWorldMap_ClaimExploreRewardsRequest& ask, Player& player) {
  Region& region = At(player, ask.regionID);
  if (region.regionState != RiftRegionStateExplored) throw Refusal("label_error");
  const std::vector<QxGukey> participants = std::exchange(region.explorationTask, {}).participantIDs;
  region.regionState = RiftRegionStateExploredRewardsClaimed;
  region.expirationTask = Lasting(staysEmpty);
  AwaitEnd(player, region);

  QxWorldMap_ClaimExploreRewardsResponse answer;
  answer.regionID = region.regionID;
  answer.regionLevel = region.regionLevel;
  answer.expirationTask = region.expirationTask;
  const std::int32_t level = region.regionLevel;
  const auto factor = ExploreTimeOf(player.Data(), region).Get<std::int32_t>("rewardFactor");
  constexpr const char* pieces[] = {"power_ring", "hp_chest", "speed_boots", "crit_gloves", "armor_helm"};
  // Longer explorations also find better equipment.
  const Reward piece{.key = pieces[player.Draw(std::size(pieces))], .stars = factor};
  answer.rewards = Grant(player, {{"soft_currency", factor * (400 + 60 * level)}, piece}, 10 * factor);
  Teach(player, participants, WithXpBonus(player, factor * (100 + 40 * level)), answer.rewards);
  for (const auto& finds : FindsOf(player, region, factor)) answer.nodeRewards.push_back(Grant(player, finds));
  return answer;
}

}  // namespace

QxWorldMap_TimedTask Lasting(double seconds, std::vector<QxGukey> participants) {
  QxWorldMap_TimedTask task;
  task.isNull = false;
  task.startTime = Now();
  task.endTime = task.startTime + TimeSpan::FromSeconds(seconds);
  task.participantIDs = std::move(participants);
  return task;
}

bool AnyBusy(Player& player, const std::vector<QxGukey>& ids) {
  const auto in = [&](const std::vector<QxGukey>& busy) {
    return std::ranges::any_of(ids, [&](const QxGukey& id) { return std::ranges::count(busy, id) > 0; });
  };
  const auto raids = [&](const auto& regions) {
    return std::ranges::any_of(regions, [&](const auto& region) { return in(region.raidTask.participantIDs); });
  };
  const auto explores = [&](const Region& region) { return in(region.explorationTask.participantIDs); };
  const auto plays = [&](const QxWorldMap_CoopRegion& region) {
    std::vector<QxGukey> busy = region.coopTask.participantIDs;
    if (!region.coopTask.airshipID.IsEmpty()) busy.push_back(region.coopTask.airshipID);
    return in(busy);
  };
  const QxWorldMap_WorldMap& map = player.map;
  return std::ranges::any_of(map.regions, explores) || std::ranges::any_of(map.epicRegions, explores) ||
         raids(map.storyRegions) || raids(map.dailyRegions) || raids(map.guildTempleRegions) ||
         raids(map.heroEventRegions) || std::ranges::any_of(map.coopRegions, plays) ||
         in(player.Of<Mine>().node.defenders);
}

void SendRifts(Player& player, Tell tell) {
  std::int32_t places = 0;
  for (const Row zone : player.Data().zoneData)
    if (AccountLevel(player) >= zone.GetOr("accountLevelUnlocked", 0)) places = zone.GetOr("regionCount", places);
  using enum QxWorldMap_RiftRegionType;
  Seen& seen = player.Of<Seen>();
  while (std::ssize(player.map.regions) < places + CountCalled(player) && Send(player, RiftRegion, seen.rifts, tell)) {
  }
  if (seen.rifts / 5 > seen.epics && player.map.epicRegions.empty()) Send(player, EpicRegion, seen.epics, tell);
}

void AnswerRifts(GameServer& server) {
  for (const auto& [device, player] : server.GetPlayers())
    for (const auto* regions : {&player->map.regions, &player->map.epicRegions})
      for (const Region& region : *regions) {
        AwaitEnd(*player, region);
        if (IsExploring(region)) AwaitExplored(*player, region);
      }

  server.On<QxWorldMap_ExploreRegionRequest>(Explore);
  server.On<QxDebug_SpawnRegionRequest>(Spawn);
  server.OnClaim<QxWorldMap_ClaimExploreRewardsRequest>(&QxWorldMap_ClaimExploreRewardsRequest::regionID, Claim);
  server.On<QxWorldMap_SpendRiftScrollRequest>(Call);
  server.On<QxWorldMap_TutorialSpawnRiftsRequest>(SendForLesson);
  server.On<QxWorldMap_CancelExploreRegionRequest>(
      [](const QxWorldMap_CancelExploreRegionRequest& ask, Player& player) {
        Region& region = Exploring(player, ask.regionID);
        region.explorationTask = {};
        AwaitEnd(player, region);
        QxWorldMap_CancelExploreRegionResponse answer;
        answer.regionID = ask.regionID;
        return answer;
      });
  server.On<QxWorldMap_PurchaseSpeedUpExploreRequest>(
      [](const QxWorldMap_PurchaseSpeedUpExploreRequest& ask, Player& player) {
        Region& region = Exploring(player, ask.regionID);
        const double seconds = (region.explorationTask.endTime - Now()).TotalSeconds();
        player.Pay("hard_currency", SpeedUpPrice(player.Data().gameDefs, seconds));
        BecomeExplored(player, region);
        return QxWorldMap_PurchaseSpeedUpExploreResponse();
      });
  server.On<QxWorldMap_PlaceRegionsRequest>([](const QxWorldMap_PlaceRegionsRequest& ask, Player& player) {
    if (ask.locations.size() != ask.regionIDs.size()) throw Refusal("label_error");
    QxWorldMap_PlaceRegionsResponse answer;
    answer.locations = ask.locations;
    for (std::size_t i = 0; i < ask.regionIDs.size(); ++i) {
      Region* region = Find(player, ask.regionIDs[i]);
      const bool fits = region && region->worldMapLocation == -1;
      if (fits) region->worldMapLocation = ask.locations[i];
      answer.placed.push_back(fits);
    }
    return answer;
  });
}

}  // namespace corvane::realm

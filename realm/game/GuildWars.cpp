#include "realm/game/GuildWars.h"

#include <algorithm>

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "realm/game/Players.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

using Deeds = QxGuildWar_Definitions;

constexpr double tick = 30;  // seconds between two counts of the banners

constexpr TimeSpan Minutes(std::int32_t minutes) { return TimeSpan::FromMinutes(minutes); }

/// As tables name a moment: 20190704-18-30.
std::string DateText(DateTime time) {
  const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return std::to_string(time.Year()) + two(time.Month()) + two(time.Day()) + '-' + two(time.Hour()) + '-' +
         two(time.Minute());
}

Row RowOf(const Player& player, const GuildWar& war, const std::string& territory) {
  for (const Row row : player.Data().guildWarTerritoryData[war.warMapID])
    if (row.GetOr("mapPositionID", "") == territory) return row;
  throw Refusal("label_error");
}

/// A territory belongs to who holds more than half of its nodes.
QxGukey HolderOf(const QxGuildWar_Territory& territory) {
  for (const QxGuildWar_Node& node : territory.nodes) {
    const auto held =
        std::ranges::count(territory.nodes, node.controllingGuildID, &QxGuildWar_Node::controllingGuildID);
    if (2 * held > std::ssize(territory.nodes)) return node.controllingGuildID;
  }
  return {};
}

QxGuildWar_Node_UnclaimedBanners& Unclaimed(QxGuildWar_Node& node, const QxGukey& player) {
  auto& all = node.unclaimedBanners;
  const auto its = std::ranges::find(all, player, &QxGuildWar_Node_UnclaimedBanners::playerID);
  if (its != all.end()) return *its;
  all.emplace_back().playerID = player;
  return all.back();
}

void Defend(QxGuildWar_Node& node, const Player& player) {
  constexpr std::size_t most = 4;
  node.controllingPlayerID = player.id;
  for (const QxItem_HeroItem& hero : player.heroes)
    if (node.controllingTeamIDs.size() < most) node.controllingTeamIDs.push_back(hero.uniqueID);
}

}  // namespace

// --- when ---

WarTimetable::WarTimetable(DateTime firstWar) : first_(firstWar - TimeSpan{firstWar.ticks % Minutes(1).ticks}) {}

DateTime WarTimetable::EndOf(DateTime start) const {
  return start + Minutes(prepMinutes + battleMinutes + postMinutes);
}

DateTime WarTimetable::StartAt(DateTime time) const {
  const std::int64_t period = Minutes(prepMinutes + battleMinutes + postMinutes + pauseMinutes).ticks;
  return first_ + TimeSpan{(time - first_).ticks / period * period};
}

std::vector<QxGuildWarScheduleData> WarTimetable::Ahead() const {
  std::vector<QxGuildWarScheduleData> wars;
  DateTime start = StartAt(Now());
  for (int i = 0; i < 24; ++i) {
    QxGuildWarScheduleData& war = wars.emplace_back();
    war.scheduleID = "war_" + std::to_string(i + 1);
    war.startTime = DateText(start);
    war.endTime = DateText(EndOf(start));
    start = EndOf(start) + Minutes(pauseMinutes);
  }
  return wars;
}

// --- one war ---

bool GuildWar::IsFoughtNow() const {
  return Now() >= start + Minutes(WarTimetable::prepMinutes) && Now() < end - Minutes(WarTimetable::postMinutes);
}

QxGuildWar_Territory& GuildWar::Territory(const std::string& id) {
  const auto found = std::ranges::find(territories, id, &QxGuildWar_Territory::territoryID);
  return found == territories.end() ? throw Refusal("label_error") : *found;
}

QxGuildWar_Node& GuildWar::Node(const std::string& id, std::int32_t version) {
  for (QxGuildWar_Territory& territory : territories)
    for (QxGuildWar_Node& node : territory.nodes)
      if (node.nodeID == id) return node.versionNumber == version ? node : throw Refusal("cw_node_out_of_date");
  throw Refusal("label_error");
}

QxGuildWar_GuildInfo& GuildWar::GuildOf(const Player& player) {
  return *std::ranges::find(guilds, player.guild, &QxGuildWar_GuildInfo::guildID);
}

std::int32_t& GuildWar::ArtifactPointsOf(const Player& player) {
  const auto its = std::ranges::find(players, player.id, &QxGuildWar_PlayerInfo::playerID);
  if (its != players.end()) return its->freeArtifactPoints;
  players.emplace_back().playerID = player.id;
  return players.back().freeArtifactPoints;
}

// --- all of them ---

GuildWar& GuildWars::Of(Player& player) {
  const WarTimetable times(players_.began);
  const DateTime start = times.StartAt(Now());
  if (player.guild.IsEmpty() || Now() >= times.EndOf(start)) throw Refusal("guildwar_not_active_message");
  std::erase_if(wars_, [&](const GuildWar& war) { return war.start < start; });
  for (GuildWar& war : wars_)
    if (std::ranges::count(war.guilds, player.guild, &QxGuildWar_GuildInfo::guildID) > 0) return war;
  GuildWar& war = Begin(player, start);
  player.After(tick, [this, id = war.activityID](Player& its) { GoOn(its, id); });
  return war;
}

GuildWar& GuildWars::Begin(const Player& player, DateTime start) {
  GuildWar& war = wars_.emplace_back();
  war.start = start;
  war.end = WarTimetable(players_.began).EndOf(start);
  war.activityID = {player.guild.c1, static_cast<std::uint64_t>(start.ticks)};
  war.warMapID = "ring";
  war.warTierID = "war_tier_1";
  war.guilds.emplace_back().guildID = player.guild;
  for (const QxGuild& rival : players_.guilds)
    if (war.guilds.size() < 3 && rival.guildID != player.guild && !InhabitantsOf(rival.guildID).empty())
      war.guilds.emplace_back().guildID = rival.guildID;

  for (const Row row : player.Data().guildWarTerritoryData[war.warMapID]) {
    QxGuildWar_Territory& territory = war.territories.emplace_back();
    territory.territoryID = row.GetOr("mapPositionID", "");
    territory.bannersPerTick = 3;
    territory.freeArtifactPointsForNodeAttack = 10;
    const auto home = static_cast<std::size_t>(row.GetOr("guildHomeIndex", 0));
    const auto ways = static_cast<std::int32_t>(Split(row.GetOr("connectsTo", ""), ',').size());
    const QxGukey holder = home > 0 && home <= war.guilds.size() ? war.guilds[home - 1].guildID : QxGukey();
    const std::vector<Player*> defenders = InhabitantsOf(holder);
    for (std::int32_t i = 1; i <= 3; ++i) {
      QxGuildWar_Node& node = territory.nodes.emplace_back();
      node.territoryID = territory.territoryID;
      node.nodeID = territory.territoryID + '_' + std::to_string(i);
      node.missionXML = "mission_war_" + std::to_string(i);
      node.nodeLevel = 4 * ways + 3 * i;
      node.energyCost = 1;
      node.bannersPerTick = 1;
      node.freeartifactPerTick = 1;
      node.controllingGuildID = holder;
      // The player finds one that waits for defenders.
      if (!defenders.empty() && (i < 3 || holder != player.guild))
        Defend(node, *defenders[static_cast<std::size_t>(i) % defenders.size()]);
    }
    territory.controllingGuildID = holder;
  }
  return war;
}

template <class State>
State GuildWars::StateOf(Player& player) {
  GuildWar& war = Of(player);
  State state;
  state.success = true;
  state.war = war;
  state.events = player.Of<WarNotices>().events;
  state.startTime = war.start;
  state.endTime = war.end;
  state.prepTimeInMins = WarTimetable::prepMinutes;
  state.postTimeInMins = WarTimetable::postMinutes;
  state.doubleBannerTimeInMins = WarTimetable::battleMinutes / 4;
  return state;
}
template QxGuildWar_RefreshStateResponse GuildWars::StateOf(Player&);
template QxGuildWar_RefreshStateMessage GuildWars::StateOf(Player&);

bool GuildWars::CanAttack(const Player& player, GuildWar& war, const QxGukey& guild,
                          const std::string& territory) const {
  const Row row = RowOf(player, war, territory);
  const auto home = static_cast<std::size_t>(row.GetOr("guildHomeIndex", 0));
  if (home > 0 && home <= war.guilds.size() && war.guilds[home - 1].guildID == guild) return true;
  const std::string connections = row.GetOr("connectsTo", "") + ',' + territory;
  return std::ranges::any_of(Split(connections, ','), [&](std::string_view id) {
    return war.Territory(std::string(id)).controllingGuildID == guild;
  });
}

bool GuildWars::AnyBusy(const GuildWar& war, const std::vector<QxGukey>& ids, const std::string& butAt) const {
  return std::ranges::any_of(war.territories, [&](const QxGuildWar_Territory& territory) {
    return std::ranges::any_of(territory.nodes, [&](const QxGuildWar_Node& node) {
      return node.nodeID != butAt && std::ranges::any_of(ids, [&](const QxGukey& id) {
               return std::ranges::count(node.controllingTeamIDs, id) > 0 ||
                      (!id.IsEmpty() && node.controllingAirshipID == id);
             });
    });
  });
}

void GuildWars::Conquer(Player& player, GuildWar& war, QxGuildWar_Node& node) {
  node.controllingGuildID = player.guild;
  node.controllingPlayerID = node.controllingAirshipID = {};
  node.controllingTeamIDs.clear();
  if (std::ranges::count(players_.Inhabitants(), &player) > 0) Defend(node, player);
  node.takenTimestamp = Now();
  ++node.versionNumber;

  Count(war, player, Deeds::GUILDWAR_LEADERBOARD_ATTACKS);

  QxGuildWar_Territory& territory = war.Territory(node.territoryID);
  war.GuildOf(player).score += territory.bannersPerTick;
  war.ArtifactPointsOf(player) += territory.freeArtifactPointsForNodeAttack;
  const QxGukey before = std::exchange(territory.controllingGuildID, HolderOf(territory));
  if (before != territory.controllingGuildID) territory.fortBuilt = false;
  Tell(war, territory);
  if (territory.controllingGuildID != player.guild || before == player.guild) return;
  QxGuildWar_MajorityTerritoryControlChangedMessage change;
  change.territoryID = territory.territoryID;
  change.conqueringPlayerGukey = player.id;
  change.newControllingGuildGukey = player.guild;
  change.oldControllingGuildGukey = before;
  player.Push(change);
}

void GuildWars::Rebuild(Player& player) {
  GuildWar& war = Of(player);
  const GuildWar fresh = Begin(player, war.start);
  wars_.pop_back();
  war.territories = fresh.territories;
  war.guilds = fresh.guilds;
  ForAllAt(war, [this](Player& its) { its.Push(StateOf<QxGuildWar_RefreshStateMessage>(its)); });
}

void GuildWars::Claim(const Player& player, GuildWar& war, QxGuildWar_Territory& territory) const {
  std::int32_t& score = war.GuildOf(player).score;
  for (QxGuildWar_Node& node : territory.nodes) score += std::exchange(Unclaimed(node, player.id).banners, 0);
  Tell(war, territory);
}

void GuildWars::Count(const GuildWar& war, const Player& player, std::string_view deed, std::int32_t times) const {
  players_.scores.Add(war.activityID.ToString() + '-' + std::string(deed), player.id.ToString(), times);
}

void GuildWars::Tell(const GuildWar& war, const QxGuildWar_Territory& territory) const {
  QxGuildWar_RefreshTerritoryMessage change;
  change.territory = territory;
  ForAllAt(war, [&](Player& player) {
    player.Push(change);
    QxGuildWar_RefreshOccupiedIDsMessage busy;
    for (const QxGuildWar_Territory& its : war.territories)
      for (const QxGuildWar_Node& node : its.nodes) {
        if (node.controllingPlayerID != player.id) continue;
        busy.ids.insert(busy.ids.end(), node.controllingTeamIDs.begin(), node.controllingTeamIDs.end());
        if (!node.controllingAirshipID.IsEmpty()) busy.ids.push_back(node.controllingAirshipID);
      }
    player.Push(busy);
  });
}

void GuildWars::TellAll(const GuildWar& war) {
  ForAllAt(war, [this](Player& player) { player.Push(StateOf<QxGuildWar_RefreshStateMessage>(player)); });
}

// --- what happens by itself ---

/// Whoever defends a node earns banners by it.
void GuildWars::GoOn(Player& player, const QxGukey& warID) {
  const auto war = std::ranges::find(wars_, warID, &GuildWar::activityID);
  if (war == wars_.end() || Now() >= war->end) return;
  if (war->IsFoughtNow()) {
    for (QxGuildWar_Territory& territory : war->territories)
      for (QxGuildWar_Node& node : territory.nodes) {
        const auto holder = players_.Find(node.controllingPlayerID);
        const auto guild = std::ranges::find(war->guilds, node.controllingGuildID, &QxGuildWar_GuildInfo::guildID);
        if (!holder || guild == war->guilds.end()) continue;
        if (holder->Online())
          Unclaimed(node, holder->id).banners += node.bannersPerTick;
        else
          guild->score += node.bannersPerTick;
        war->ArtifactPointsOf(*holder) += node.freeartifactPerTick;
        Count(*war, *holder, Deeds::GUILDWAR_LEADERBOARD_BANNERS_EARNED, node.bannersPerTick);
      }
    if (player.Draw(6) == 0) AttackOfRivals(player, *war);
  }
  if (Now() >= war->end - Minutes(WarTimetable::postMinutes) && !std::exchange(war->endingRewardsProcessed, true))
    RewardPlaces(player.Data(), *war);
  TellAll(*war);
  player.After(tick, [this, warID](Player& its) { GoOn(its, warID); });
}

/// By its place the guild gains a rating, and each member something to keep.
void GuildWars::RewardPlaces(const GameData& data, const GuildWar& war) const {
  using Boards = QxLeaderboard_Definitions;
  constexpr std::string_view placeBoards[] = {Boards::GLOBAL_GUILD_WAR_FIRST_PLACES,
                                              Boards::GLOBAL_GUILD_WAR_SECOND_PLACES,
                                              Boards::GLOBAL_GUILD_WAR_THIRD_PLACES};
  std::vector<QxGuildWar_GuildInfo> ranks = war.guilds;
  std::ranges::stable_sort(ranks, std::greater(), &QxGuildWar_GuildInfo::score);
  for (std::size_t i = 0; i < ranks.size(); ++i) {
    const std::string guild = ranks[i].guildID.ToString(), place = "place" + std::to_string(i + 1);
    const Row row = data.guildWarCompletionRewards.At(war.warTierID);
    players_.scores.Add(std::string(placeBoards[i]), guild, 1);
    players_.scores.Add(std::string(Boards::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID), guild,
                        row.GetOr(place + "GuildWarRating", 0));
    for (const auto& [device, player] : players_)
      if (player->guild == ranks[i].guildID) Grant(*player, ReadRewards(row.GetOr(place + "Rewards", "")));
  }
}

void GuildWars::AttackOfRivals(Player& player, GuildWar& war) {
  const QxGukey rival = war.guilds[1 + player.Draw(war.guilds.size() - 1)].guildID;
  const std::vector<Player*> attackers = InhabitantsOf(rival);
  std::vector<QxGuildWar_Node*> aims;
  for (QxGuildWar_Territory& territory : war.territories)
    for (QxGuildWar_Node& node : territory.nodes)
      if (node.controllingGuildID != rival && CanAttack(player, war, rival, territory.territoryID))
        aims.push_back(&node);
  if (aims.empty() || attackers.empty()) return;
  QxGuildWar_Node& node = *aims[player.Draw(aims.size())];
  Player& attacker = *attackers[player.Draw(attackers.size())];

  const bool isHeld = !node.controllingTeamIDs.empty() && player.Draw(2) == 0;
  if (const auto defender = players_.Find(node.controllingPlayerID)) {
    QxGuildWar_DefenseEvent& event = defender->Of<WarNotices>().events.emplace_back();
    event.messageID = defender->NewKey();
    event.attackerAccountID = attacker.id;
    event.nodeID = node.nodeID;
    event.defenseSuccess = isHeld;
    if (isHeld) Count(war, *defender, Deeds::GUILDWAR_LEADERBOARD_DEFENSES);
    event.timestamp = Now();
  }
  if (!isHeld) Conquer(attacker, war, node);
}

std::vector<Player*> GuildWars::InhabitantsOf(const QxGukey& guild) const {
  std::vector<Player*> its = players_.Inhabitants();
  std::erase_if(its, [&](const Player* player) { return guild.IsEmpty() || player->guild != guild; });
  return its;
}

template <class Action>
void GuildWars::ForAllAt(const GuildWar& war, Action action) const {
  for (const auto& [device, player] : players_)
    if (player->Online() && std::ranges::count(war.guilds, player->guild, &QxGuildWar_GuildInfo::guildID) > 0)
      action(*player);
}

}  // namespace corvane::realm

#include "realm/game/GuildWars.h"

#include <algorithm>

#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "realm/game/Players.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarKinds.h"
#include "realm/game/WarTimetable.h"

namespace corvane::realm {
namespace {

using Boards = QxLeaderboard_Definitions;
using Deeds = QxGuildWar_Definitions;

constexpr std::int32_t tick = 30;  // seconds between two counts of the banners
constexpr std::int32_t doubleBannerMinutes = WarTimetable::battleMinutes / 4;

/// Banners count twice near the end of the fight.
std::int32_t BannerValue(DateTime warEnd, DateTime when) {
  return when < warEnd - TimeSpan::FromMinutes(WarTimetable::postMinutes + doubleBannerMinutes) ? 1 : 2;
}

/// Guilds reach the next tier after every 500 points of their rating.
std::string TierOf(const Players& players, const GameData& data, const QxGukey& guild) {
  const std::string board(Boards::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID);
  const auto ranks = players.scores.Ranks(board, Scores::PeriodOf(board, Now()));
  const auto its = std::ranges::find(ranks, guild.ToString(), &QxLeaderboardRank::entityID);
  const auto tiers = static_cast<std::int32_t>(data.guildWarCompletionRewards.Size());
  return "war_tier_" + std::to_string(std::clamp(its == ranks.end() ? 1 : its->score / 500, 1, tiers));
}

/// A guild owns a territory if it holds more than half of its nodes.
template <class Territory>
QxGukey HolderOf(const Territory& territory) {
  for (const auto& node : territory.nodes) {
    const auto held = std::ranges::count_if(
        territory.nodes, [&](const auto& its) { return its.controllingGuildID == node.controllingGuildID; });
    if (2 * held > std::ssize(territory.nodes)) return node.controllingGuildID;
  }
  return {};
}

template <class Node>
QxGuildWar_Node_UnclaimedBanners& Unclaimed(Node& node, const QxGukey& player) {
  auto& all = node.unclaimedBanners;
  const auto its = std::ranges::find(all, player, &QxGuildWar_Node_UnclaimedBanners::playerID);
  if (its != all.end()) return *its;
  all.emplace_back().playerID = player;
  return all.back();
}

/// Removes the defenders if there are no heroes.
template <class Node>
void Defend(Node& node, const WarTeam& team) {
  const bool isHeld = !team.heroIDs.empty();
  node.controllingPlayerID = isHeld ? team.playerID : QxGukey();
  node.controllingAirshipID = isHeld ? team.airshipID : QxGukey();
  node.controllingTeamIDs = team.heroIDs;
}

/// Returns the team of an inhabitant.
WarTeam TeamOf(const Player& player) {
  constexpr std::size_t most = 4;
  WarTeam team{.playerID = player.id};
  for (const QxItem_HeroItem& hero : player.heroes)
    if (team.heroIDs.size() < most) team.heroIDs.push_back(hero.uniqueID);
  return team;
}

std::int64_t Strength(const Player& player, const std::vector<QxGukey>& heroes) {
  std::int64_t strength = 0;
  for (const QxItem_HeroItem& hero : player.heroes)
    if (std::ranges::count(heroes, hero.uniqueID) > 0) strength += hero.xp;
  return strength;
}

template <class Kind>
struct AllWars {
  std::list<GuildWar<Kind>> wars;
};

}  // namespace

template <class Kind>
GuildWars<Kind>::GuildWars(Players& players) : players_(players), wars_(players.Of<AllWars<Kind>>().wars) {
  const auto isIncomplete = [](const War& war) {  // a part of it could not be read
    const auto isUnknown = [](const auto& guild) { return guild.guildID.IsEmpty(); };
    return war.guilds.empty() || std::ranges::any_of(war.guilds, isUnknown) || !war.end.IsSet();
  };
  std::erase_if(wars_, isIncomplete);
  for (War& war : wars_) {
    const auto fights = [&](const auto& entry) { return entry.second->guild == war.guilds.front().guildID; };
    const auto its = std::ranges::find_if(players, fights);
    if (its == players.end()) continue;
    FightUntilNow(*its->second, war);
    its->second->After(war.IsFoughtNow() ? tick : 0, [this, id = war.activityID](Player& player) { GoOn(player, id); });
  }
}

template <class Kind>
GuildWar<Kind>& GuildWars<Kind>::Of(Player& player) {
  const DateTime start = WarTimetable(players_.began).StartAt(Now());
  if (player.guild.IsEmpty()) throw Refusal("guildwar_not_active_message");
  if (Now() >= WarTimetable::EndOf(start)) RefuseUntilNext(player, start);
  for (War& war : wars_) EndFight(player, war);
  std::erase_if(wars_, [&](const War& war) {
    if (war.start >= start) return false;
    players_.scores.DeleteBoards(war.activityID.ToString());
    return true;
  });
  if (War* war = WarOf(player.guild)) return *war;
  // The rivals need up to eight minutes for their first attack. Without one, the guild would win by doing nothing.
  if (Now() >= WarTimetable::EndOf(start) - TimeSpan::FromMinutes(WarTimetable::postMinutes + 10))
    RefuseUntilNext(player, start);
  War& war = Begin(player, start);
  for (const auto& [device, its] : players_)
    std::erase_if(its->template Of<WarNotices<Kind>>().events,
                  [&](const auto& event) { return event.timestamp < start; });
  player.After(tick, [this, id = war.activityID](Player& its) { GoOn(its, id); });
  return war;
}

template <class Kind>
void GuildWars<Kind>::RefuseUntilNext(Player& player, DateTime lastStart) {
  const DateTime next = WarTimetable::EndOf(lastStart) + TimeSpan::FromMinutes(WarTimetable::pauseMinutes);
  if (std::exchange(*player.Of<WarNotices<Kind>>().awaited, next) != next)
    player.After(SecondsUntil(next), [this](Player& its) {
      *its.Of<WarNotices<Kind>>().awaited = {};
      try {
        if (its.Online()) its.Push(StateOf<typename Kind::RefreshState>(its));
      } catch (const Refusal&) {  // the player has left the guild
      }
    });
  throw Refusal("guildwar_not_active_message");
}

template <class Kind>
GuildWar<Kind>* GuildWars<Kind>::WarOf(const QxGukey& guild) const {
  const auto its = std::ranges::find_if(
      wars_, [&](const War& war) { return std::ranges::count(war.guilds, guild, &QxGuildWar_GuildInfo::guildID) > 0; });
  return its == wars_.end() ? nullptr : &*its;
}

template <class Kind>
GuildWar<Kind>& GuildWars<Kind>::Begin(const Player& player, DateTime start) {
  War& war = wars_.emplace_back();
  war.start = start;
  war.end = WarTimetable::EndOf(start);
  // Both kinds of war begin at the same time, but have their own leaderboards.
  war.activityID = {player.guild.c1, static_cast<std::uint64_t>(start.ticks + std::is_same_v<Kind, SecondWar>)};
  war.warMapID = "ring";
  war.warTierID = TierOf(players_, player.Data(), player.guild);
  war.guilds.emplace_back().guildID = player.guild;
  // Guilds with real players have their own war.
  for (const QxGuild& rival : players_.guilds)
    if (war.guilds.size() < 3 && rival.guildID != player.guild && !rival.members.empty() &&
        InhabitantsOf(rival.guildID).size() == rival.members.size())
      war.guilds.emplace_back().guildID = rival.guildID;

  for (const Row row : war.Plan(player.Data())) {
    Territory& territory = war.territories.emplace_back();
    territory.territoryID = row.GetOr("mapPositionID", "");
    territory.bannersPerTick = 3;
    territory.freeArtifactPointsForNodeAttack = 10;
    const auto home = static_cast<std::size_t>(row.GetOr("guildHomeIndex", 0));
    const auto ways = static_cast<std::int32_t>(Split(row.GetOr("connectsTo", ""), ',').size());
    const QxGukey holder = home > 0 && home <= war.guilds.size() ? war.guilds[home - 1].guildID : QxGukey();
    const std::vector<Player*> defenders = InhabitantsOf(holder);
    for (std::int32_t i = 1; i <= 3; ++i) {
      Node& node = territory.nodes.emplace_back();
      node.territoryID = territory.territoryID;
      node.nodeID = territory.territoryID + '_' + std::to_string(i);
      node.missionXML = i == 3 ? Content::missionOfRealm : "mission_war_" + std::to_string(i);
      node.nodeLevel = 4 * ways + 3 * i;
      node.energyCost = 1;
      node.bannersPerTick = 1;
      FreeArtifactPerTick(node) = 1;
      node.controllingGuildID = holder;
      // The third home node is left for players to defend.
      if (!defenders.empty() && i < 3) Defend(node, TeamOf(*defenders[static_cast<std::size_t>(i) % defenders.size()]));
      if (holder.IsEmpty()) PostGuards(player, node);
    }
    territory.controllingGuildID = holder;
    ShowWounds(war, territory);
  }
  return war;
}

template <class Kind>
template <class State>
State GuildWars<Kind>::StateOf(Player& player) {
  War& war = Of(player);
  State state;
  state.success = true;
  state.war = war;
  for (QxGuildWar_GuildInfo& guild : state.war.guilds) guild.perks = players_.warBoosts[guild.guildID.ToString()];
  state.events = player.Of<WarNotices<Kind>>().events;
  state.startTime = war.start;
  state.endTime = war.end;
  state.prepTimeInMins = WarTimetable::prepMinutes;
  state.postTimeInMins = WarTimetable::postMinutes;
  state.doubleBannerTimeInMins = doubleBannerMinutes;
  return state;
}

template <class Kind>
void GuildWars<Kind>::Conquer(Player& player, War& war, Node& node, const WarTeam& team, DateTime when) {
  node.controllingGuildID = player.guild;
  Defend(node, std::ranges::count(players_.Inhabitants(), &player) > 0 ? TeamOf(player) : team);
  node.takenTimestamp = when;
  ++node.versionNumber;

  Count(war, player, Deeds::GUILDWAR_LEADERBOARD_ATTACKS);

  Territory& territory = war.Territory(node.territoryID);
  war.GuildOf(player).score += territory.bannersPerTick * BannerValue(war.end, when);
  war.ArtifactPointsOf(player) += territory.freeArtifactPointsForNodeAttack;
  const QxGukey before = std::exchange(territory.controllingGuildID, HolderOf(territory));
  if (before != territory.controllingGuildID) territory.fortBuilt = false;
  Tell(war, territory);
  // Shows the new score. This can end the war, so earlier conquests wait until the fight has caught up.
  if (Now() - when < TimeSpan::FromMinutes(1)) TellAll(war);
  if (territory.controllingGuildID != player.guild || before == player.guild) return;
  typename Kind::MajorityChanged change;
  change.territoryID = territory.territoryID;
  change.conqueringPlayerGukey = player.id;
  change.newControllingGuildGukey = player.guild;
  change.oldControllingGuildGukey = before;
  player.Push(change);
}

template <class Kind>
void GuildWars<Kind>::Rebuild(Player& player) {
  War& war = Of(player);
  const War fresh = Begin(player, war.start);
  wars_.pop_back();
  war.territories = fresh.territories;
  war.guilds = fresh.guilds;
  TellAll(war);
}

template <class Kind>
void GuildWars<Kind>::Seize(Player& player, const std::string& territoryID) {
  War& war = Of(player);
  for (Node& node : war.Territory(territoryID).nodes)
    if (node.controllingGuildID != player.guild) Conquer(player, war, node);
}

template <class Kind>
void GuildWars<Kind>::Claim(const Player& player, War& war, Territory& territory) {
  std::int32_t& score = war.GuildOf(player).score;
  for (Node& node : territory.nodes) score += std::exchange(Unclaimed(node, player.id).banners, 0);
  TellAll(war);
}

template <class Kind>
void GuildWars<Kind>::Recall(Player& player) {
  War* war = WarOf(player.guild);
  if (!war) return;
  Land(*this, *war, player);
  for (Territory& territory : war->territories) {
    if constexpr (requires { territory.deployedAirships; })
      std::erase_if(territory.deployedAirships, [&](const auto& task) { return task.playerID == player.id; });
    for (Node& node : territory.nodes) {
      if (node.controllingPlayerID == player.id) Defend(node, {}), ++node.versionNumber;
      for (QxGuildWar_Node_UnclaimedBanners& earned : node.unclaimedBanners)
        if (earned.playerID == player.id) war->GuildOf(player).score += std::exchange(earned.banners, 0);
    }
    ShowWounds(*war, territory);
  }
  TellWarOf(player.guild);
  TellBusy(player, *war);
}

template <class Kind>
void GuildWars<Kind>::BuildFort(Player& player, const std::string& territoryID) {
  War& war = Of(player);
  Territory& territory = war.Territory(territoryID);
  const bool isWhole =
      std::ranges::all_of(territory.nodes, [&](const Node& node) { return node.controllingGuildID == player.guild; });
  if (!isWhole) throw Refusal("guildwar_cant_build_fort_majority_desc");
  if (territory.fortBuilt) throw Refusal("guildwar_error_fort");
  PayEnergy(war, player, player.Data().gameDefs.GetOr("guild_war_build_fort_energy_cost", 1));
  territory.fortBuilt = true;
  Count(war, player, Deeds::GUILDWAR_LEADERBOARD_FORTS_BUILT);
  Tell(war, territory);
}

template <class Kind>
void GuildWars<Kind>::PayEnergy(const War& war, Player& player, std::int32_t amount) const {
  player.Pay("guild_war_energy", amount);
  Count(war, player, Deeds::GUILDWAR_LEADERBOARD_ENERGY_SPENT, amount);
}

template <class Kind>
QxReward_RewardDefinition GuildWars<Kind>::ClaimArtifactCore(Player& player) {
  std::int32_t& points = Of(player).ArtifactPointsOf(player);
  const std::int32_t price = player.Data().gameDefs.GetOr("guild_war_free_artifact_points_max", 100);
  if (points < price) throw Refusal("guildwar_claim_free_artifact_not_enough_points");
  points -= price;
  return Grant(player, ReadRewards("1 artifact_core"));
}

template <class Kind>
QxPVP_FullTeam GuildWars<Kind>::HeroesOf(const std::vector<QxGukey>& ids) const {
  QxPVP_FullTeam team;
  for (const QxGukey& id : ids)
    for (const auto& [device, owner] : players_)
      for (const QxItem_HeroItem& hero : owner->heroes)
        if (hero.uniqueID == id) team.heroes.push_back(owner->Shown(hero));
  return team;
}

template <class Kind>
void GuildWars<Kind>::Count(const War& war, const Player& player, std::string_view deed, std::int32_t times) const {
  players_.scores.Add(war.activityID.ToString() + '-' + std::string(deed), player.id.ToString(), times);
}

template <class Kind>
void GuildWars<Kind>::Tell(const War& war, Territory& territory) const {
  ShowWounds(war, territory);
  typename Kind::RefreshTerritory change;
  change.territory = territory;
  ForAllAt(war, [&](Player& player) {
    player.Push(change);
    TellBusy(player, war);
  });
}

template <class Kind>
void GuildWars<Kind>::TellAll(const War& war) {
  ForAllAt(war, [this](Player& player) { player.Push(StateOf<typename Kind::RefreshState>(player)); });
}

template <class Kind>
void GuildWars<Kind>::TellWarOf(const QxGukey& guild) {
  if (const War* war = WarOf(guild); war && Now() < war->end) TellAll(*war);
}

// --- timed events ---

/// Continues the fight, and rewards the guilds after it. Repeats itself until the end of the war.
template <class Kind>
void GuildWars<Kind>::GoOn(Player& player, const QxGukey& warID) {
  const auto war = std::ranges::find(wars_, warID, &War::activityID);
  if (war == wars_.end()) return;
  EndFight(player, *war);
  if (Now() >= war->end) return;
  FightUntilNow(player, *war);
  TellAll(*war);
  player.After(tick, [this, warID](Player& its) { GoOn(its, warID); });
}

/// Also catches up on the time while the game was closed or the computer slept.
template <class Kind>
void GuildWars<Kind>::FightUntilNow(Player& player, War& war) {
  const DateTime until = std::min(Now(), war.FightEnd());
  const auto next = [&] { return std::max(war.counted, war.FightStart()) + TimeSpan::FromSeconds(tick); };
  while (!war.endingRewardsProcessed && next() <= until) Logger::Guard([&] { Fight(player, war, next()); });
}

/// Counts the banners of all defenders, and lets rivals attack.
template <class Kind>
void GuildWars<Kind>::Fight(Player& player, War& war, DateTime when) {
  war.counted = when;
  for (Territory& territory : war.territories)
    for (Node& node : territory.nodes) {
      const auto holder = players_.Find(node.controllingPlayerID);
      const auto guild = std::ranges::find(war.guilds, node.controllingGuildID, &QxGuildWar_GuildInfo::guildID);
      if (!holder || guild == war.guilds.end()) continue;
      const std::int32_t banners = node.bannersPerTick * BannerValue(war.end, when);
      if (holder->Online())
        Unclaimed(node, holder->id).banners += banners;
      else
        guild->score += banners;
      war.ArtifactPointsOf(*holder) += FreeArtifactPerTick(node);
      Count(war, *holder, Deeds::GUILDWAR_LEADERBOARD_BANNERS_EARNED, banners);
    }
  if (++war.ticks % 10 == 0) AttackOfRivals(player, war, when);
}

/// Counts what players have earned but not collected, and rewards the guilds. Does nothing during the fight and after
/// the first call.
template <class Kind>
void GuildWars<Kind>::EndFight(Player& player, War& war) {
  // This is also true if testers moved the time past the end.
  if (Now() < war.FightEnd()) return;
  FightUntilNow(player, war);
  if (std::exchange(war.endingRewardsProcessed, true)) return;
  const GameData& data = player.Data();
  for (Territory& territory : war.territories)
    for (Node& node : territory.nodes)
      for (const QxGuildWar_Node_UnclaimedBanners& unclaimed : std::exchange(node.unclaimedBanners, {})) {
        const auto owner = players_.Find(unclaimed.playerID);
        if (owner && std::ranges::count(war.guilds, owner->guild, &QxGuildWar_GuildInfo::guildID) > 0)
          war.GuildOf(*owner).score += unclaimed.banners;
      }
  RewardPlaces(data, war);
  const std::int32_t price = std::max(data.gameDefs.GetOr("guild_war_free_artifact_points_max", 100), 1);
  for (QxGuildWar_PlayerInfo& info : war.players) {
    const std::int32_t cores = info.freeArtifactPoints / price;
    info.freeArtifactPoints -= cores * price;
    const auto owner = players_.Find(info.playerID);
    if (owner && cores > 0) AddToVoucher(*owner, {"artifact_core", cores}, "guildwar_claim_free_artifact_title");
  }
}

/// The guild's rank decides its new rating and the rewards of its members.
template <class Kind>
void GuildWars<Kind>::RewardPlaces(const GameData& data, const War& war) const {
  constexpr std::string_view placeBoards[] = {Boards::GLOBAL_GUILD_WAR_FIRST_PLACES,
                                              Boards::GLOBAL_GUILD_WAR_SECOND_PLACES,
                                              Boards::GLOBAL_GUILD_WAR_THIRD_PLACES};
  std::vector<QxGuildWar_GuildInfo> ranks = war.guilds;
  std::ranges::stable_sort(ranks, std::greater(), &QxGuildWar_GuildInfo::score);
  for (std::size_t i = 0; i < ranks.size(); ++i) {
    if (WarOf(ranks[i].guildID) != &war) continue;
    const std::string guild = ranks[i].guildID.ToString(), place = "place" + std::to_string(i + 1);
    const Row row = data.guildWarCompletionRewards.At(war.warTierID);
    players_.scores.Add(std::string(placeBoards[i]), guild, 1);
    players_.scores.Add(std::string(Boards::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID), guild,
                        row.GetOr(place + "GuildWarRating", 0));
    for (const auto& [device, player] : players_)
      if (player->guild == ranks[i].guildID)
        for (const Reward& reward : ReadRewards(row.GetOr(place + "Rewards", "")))
          AddToVoucher(*player, reward, "guildwar_is_over_text");
  }
}

template <class Kind>
void GuildWars<Kind>::AttackOfRivals(Player& player, War& war, DateTime when) {
  const QxGukey rival = war.guilds[player.Draw(war.guilds.size())].guildID;
  const std::vector<Player*> attackers = InhabitantsOf(rival);
  std::vector<Node*> aims;
  for (Territory& territory : war.territories)
    for (Node& node : territory.nodes)
      if (node.controllingGuildID != rival && war.CanReach(player.Data(), rival, territory.territoryID))
        aims.push_back(&node);
  if (aims.empty() || attackers.empty()) return;
  Node& node = *aims[player.Draw(aims.size())];
  Player& attacker = *attackers[player.Draw(attackers.size())];
  const bool hasArrived = Now() - when > TimeSpan::FromSeconds(flightSeconds);  // while the game was closed
  const std::int64_t way = hasArrived ? 0 : Approach(*this, war, attacker, node);
  if (way == 0) return Attack(attacker, war, node, when);
  player.After(static_cast<double>(way), [this, &attacker, warID = war.activityID, id = node.nodeID,
                                          version = node.versionNumber](const Player&) {
    const auto now = std::ranges::find(wars_, warID, &War::activityID);
    if (now == wars_.end()) return;
    Land(*this, *now, attacker);
    try {
      if (now->IsFoughtNow()) Attack(attacker, *now, now->Node(id, version), Now());
    } catch (const Refusal&) {  // another guild was faster
    }
  });
}

template <class Kind>
void GuildWars<Kind>::Attack(Player& attacker, War& war, Node& node, DateTime when) {
  const auto defender = players_.Find(node.controllingPlayerID);
  std::int64_t defence = defender ? Strength(*defender, node.controllingTeamIDs) : 0;
  if (war.Territory(node.territoryID).fortBuilt) defence *= 2;  // about as much as in a battle against the player
  const bool isHeld = defence > Strength(attacker, TeamOf(attacker).heroIDs);
  if (defender) {
    QxGuildWar_DefenseEvent& event = defender->template Of<WarNotices<Kind>>().events.emplace_back();
    event.messageID = defender->NewKey();
    event.attackerAccountID = attacker.id;
    event.nodeID = node.nodeID;
    event.defenseSuccess = isHeld;
    if (isHeld) Count(war, *defender, Deeds::GUILDWAR_LEADERBOARD_DEFENSES);
    event.timestamp = when;
  }
  if (!isHeld) Conquer(attacker, war, node, {}, when);
}

template <class Kind>
std::vector<Player*> GuildWars<Kind>::InhabitantsOf(const QxGukey& guild) const {
  std::vector<Player*> its = players_.Inhabitants();
  std::erase_if(its, [&](const Player* player) { return guild.IsEmpty() || player->guild != guild; });
  return its;
}

template class GuildWars<FirstWar>;
template class GuildWars<SecondWar>;
template QxGuildWar_RefreshStateResponse GuildWars<FirstWar>::StateOf(Player&);
template QxGuildWar2_RefreshStateResponse GuildWars<SecondWar>::StateOf(Player&);

}  // namespace corvane::realm

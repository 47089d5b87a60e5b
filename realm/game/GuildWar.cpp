#include "realm/game/GuildWar.h"

#include <algorithm>

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"

namespace corvane::realm {
namespace {

const CSVRowsByKey& PlansOf(const GameData& data, const FirstWar&) { return data.guildWarTerritoryData; }
const CSVRowsByKey& PlansOf(const GameData& data, const SecondWar&) { return data.guildWar2TerritoryData; }

std::vector<WarTeam> AirshipsIn(const GuildWar<FirstWar>&) { return {}; }
std::vector<WarTeam> AirshipsIn(const GuildWar<SecondWar>& war) {
  std::vector<WarTeam> teams;
  const auto add = [&](const auto& task) { teams.push_back({task.playerID, task.airshipID, task.participantIDs}); };
  std::ranges::for_each(war.deployingAirships, add);
  for (const QxGuildWar2_Territory& territory : war.territories) std::ranges::for_each(territory.deployedAirships, add);
  return teams;
}

}  // namespace

template <class Kind>
typename Kind::Territory& GuildWar<Kind>::Territory(const std::string& id) {
  const auto found = std::ranges::find(this->territories, id, &Kind::Territory::territoryID);
  return found == this->territories.end() ? throw Refusal("label_error") : *found;
}

template <class Kind>
typename Kind::Node& GuildWar<Kind>::Node(const std::string& id, std::int32_t version) {
  for (auto& territory : this->territories)
    for (auto& node : territory.nodes)
      if (node.nodeID == id) return node.versionNumber == version ? node : throw Refusal("cw_node_out_of_date");
  throw Refusal("label_error");
}

template <class Kind>
QxGuildWar_GuildInfo& GuildWar<Kind>::GuildOf(const Player& player) {
  const auto found = std::ranges::find(this->guilds, player.guild, &QxGuildWar_GuildInfo::guildID);
  return found == this->guilds.end() ? throw Refusal("label_error") : *found;
}

template <class Kind>
std::int32_t& GuildWar<Kind>::ArtifactPointsOf(const Player& player) {
  auto& players = this->players;
  const auto its = std::ranges::find(players, player.id, &QxGuildWar_PlayerInfo::playerID);
  if (its != players.end()) return its->freeArtifactPoints;
  players.emplace_back().playerID = player.id;
  return players.back().freeArtifactPoints;
}

template <class Kind>
std::vector<WarTeam> GuildWar<Kind>::Teams() const {
  std::vector<WarTeam> teams = AirshipsIn(*this);
  for (const auto& territory : this->territories)
    for (const auto& node : territory.nodes)
      if (!node.controllingPlayerID.IsEmpty())
        teams.push_back({node.controllingPlayerID, node.controllingAirshipID, node.controllingTeamIDs, node.nodeID});
  return teams;
}

template <class Kind>
bool GuildWar<Kind>::AnyBusy(const std::vector<QxGukey>& ids, const std::string& butAt) const {
  return std::ranges::any_of(Teams(), [&](const WarTeam& team) {
    return (butAt.empty() || team.nodeID != butAt) && std::ranges::any_of(ids, [&](const QxGukey& id) {
             return !id.IsEmpty() && (std::ranges::count(team.heroIDs, id) > 0 || team.airshipID == id);
           });
  });
}

template <class Kind>
Rows GuildWar<Kind>::Plan(const GameData& data) const {
  return PlansOf(data, Kind())[this->warMapID];
}

template <class Kind>
Row GuildWar<Kind>::PlaceOf(const GameData& data, const std::string& territory) const {
  for (const Row row : Plan(data))
    if (row.GetOr("mapPositionID", "") == territory) return row;
  throw Refusal("label_error");
}

template <class Kind>
bool GuildWar<Kind>::IsHomeOrHeld(const GameData& data, const QxGukey& guild, const std::string& territory) {
  const auto home = static_cast<std::size_t>(PlaceOf(data, territory).GetOr("guildHomeIndex", 0));
  return (home > 0 && home <= this->guilds.size() && this->guilds[home - 1].guildID == guild) ||
         Territory(territory).controllingGuildID == guild;
}

template <class Kind>
std::vector<std::string> GuildWar<Kind>::NeighboursOf(const GameData& data, const std::string& territory) const {
  const std::string names = PlaceOf(data, territory).GetOr("connectsTo", "");
  const auto ids = Split(names, ',');
  return {ids.begin(), ids.end()};
}

template <class Kind>
bool GuildWar<Kind>::CanReach(const GameData& data, const QxGukey& guild, const std::string& territory) {
  return IsHomeOrHeld(data, guild, territory) ||
         std::ranges::any_of(NeighboursOf(data, territory),
                             [&](const std::string& id) { return Territory(id).controllingGuildID == guild; });
}

template struct GuildWar<FirstWar>;
template struct GuildWar<SecondWar>;

}  // namespace corvane::realm

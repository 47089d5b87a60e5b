#include "realm/game/WarKinds.h"

#include <algorithm>

#include "realm/game/WarWounds.h"

namespace corvane::realm {

std::int32_t& FreeArtifactPerTick(QxGuildWar_Node& node) { return node.freeartifactPerTick; }
std::int32_t& FreeArtifactPerTick(QxGuildWar2_Node& node) { return node.freeArtifactPerTick; }

void ShowWounds(const GuildWar<FirstWar>&, QxGuildWar_Territory&) {}
void ShowWounds(const GuildWar<SecondWar>& war, QxGuildWar2_Territory& territory) {
  for (QxGuildWar2_Node& node : territory.nodes) {
    if (node.controllingGuildID.IsEmpty()) continue;
    node.controllingTeamDamageData.clear();
    for (const QxGukey& id : node.controllingTeamIDs) node.controllingTeamDamageData.push_back(WoundsOf(war, id));
  }
}

void PostGuards(const Player&, QxGuildWar_Node&) {}
void PostGuards(const Player& player, QxGuildWar2_Node& node) {
  const std::string mission = player.content.Mission(node.missionXML);
  const std::size_t stages = mission.find("<stages>");  // pools list enemies, too
  constexpr std::string_view guard = "<enemy ";
  for (auto at = mission.find(guard, stages); at != std::string::npos; at = mission.find(guard, at + 1))
    node.controllingTeamDamageData.emplace_back().healthPerc = 1;
}

std::int64_t Approach(const GuildWars<FirstWar>&, GuildWar<FirstWar>&, Player&, const QxGuildWar_Node&) { return 0; }
std::int64_t Approach(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, Player& attacker,
                      const QxGuildWar2_Node& node) {
  const auto neighbours = war.NeighboursOf(attacker.Data(), node.territoryID);
  const auto start = std::ranges::find_if(
      neighbours, [&](const std::string& id) { return war.Territory(id).controllingGuildID == attacker.guild; });
  if (start == neighbours.end()) return 0;
  SetOut(wars, war, attacker.guild, {attacker.id, attacker.NewKey()}, *start, node.territoryID);
  return flightSeconds;
}

void Land(const GuildWars<FirstWar>&, GuildWar<FirstWar>&, const Player&) {}
void Land(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const Player& player) {
  if (std::erase_if(war.deployingAirships, [&](const auto& flight) { return flight.playerID == player.id; }) > 0)
    TellFlights(wars, war);
}

void TellBusy(Player& player, const GuildWar<FirstWar>& war) {
  QxGuildWar_RefreshOccupiedIDsMessage busy;
  for (const WarTeam& team : war.Teams()) {
    if (team.playerID != player.id) continue;
    busy.ids.insert(busy.ids.end(), team.heroIDs.begin(), team.heroIDs.end());
    if (!team.airshipID.IsEmpty()) busy.ids.push_back(team.airshipID);
  }
  player.Push(busy);
}
void TellBusy(Player&, const GuildWar<SecondWar>&) {}

void TellFlights(const GuildWars<SecondWar>& wars, const GuildWar<SecondWar>& war) {
  QxGuildWar2_RefreshDeployingAirshipsMessage update;
  update.deployingAirships = war.deployingAirships;
  wars.ForAllAt(war, [&](Player& player) { player.Push(update); });
}

void SetOut(const GuildWars<SecondWar>& wars, GuildWar<SecondWar>& war, const QxGukey& guild, const WarTeam& team,
            const std::string& from, const std::string& to) {
  QxGuildWar2_DeployingAirshipTask& flight = war.deployingAirships.emplace_back();
  flight.playerID = team.playerID;
  flight.guildID = guild;
  flight.airshipID = team.airshipID;
  flight.participantIDs = team.heroIDs;
  flight.startTerritoryID = from;
  flight.endTerritoryID = to;
  flight.startTime = Now();
  flight.endTime = Now() + TimeSpan::FromSeconds(flightSeconds);
  TellFlights(wars, war);
}

}  // namespace corvane::realm

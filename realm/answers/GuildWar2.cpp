#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/answers/AnyGuildWar.h"
#include "realm/game/WarKinds.h"
#include "realm/game/WarWounds.h"

namespace corvane::realm {
namespace {

using Wars = GuildWars<SecondWar>;
using War = GuildWar<SecondWar>;
using Flight = QxGuildWar2_DeployingAirshipTask;
using Station = QxGuildWar2_DeployedAirshipTask;

bool Holds(Player& player, War& war, const std::string& territory) {
  return war.Territory(territory).controllingGuildID == player.guild;
}

/// Finds the player's airship that has arrived in the territory.
std::vector<Station>::iterator StationOf(const Player& player, QxGuildWar2_Territory& territory,
                                         const QxGukey& airship) {
  return std::ranges::find_if(territory.deployedAirships, [&](const Station& its) {
    return its.playerID == player.id && its.airshipID == airship;
  });
}

// --- airships ---

std::vector<Flight>::iterator FlightOf(const Player& player, War& war, const QxGukey& airship) {
  const auto flight = std::ranges::find_if(
      war.deployingAirships, [&](const Flight& its) { return its.playerID == player.id && its.airshipID == airship; });
  return flight == war.deployingAirships.end() ? throw Refusal("label_error") : flight;
}

void Arrive(const Wars& wars, War& war, std::vector<Flight>::iterator flight) {
  QxGuildWar2_Territory& territory = war.Territory(flight->endTerritoryID);
  Station& station = territory.deployedAirships.emplace_back();
  station.playerID = flight->playerID;
  station.guildID = flight->guildID;
  station.airshipID = flight->airshipID;
  station.territoryID = flight->endTerritoryID;
  station.participantIDs = flight->participantIDs;
  station.startTime = Now();
  station.endTime = war.FightEnd();
  war.deployingAirships.erase(flight);
  TellFlights(wars, war);
  wars.Tell(war, territory);
}

void AwaitArrival(Wars& wars, Player& player, const Flight& flight) {
  player.After(SecondsUntil(flight.endTime), [&wars, airship = flight.airshipID, end = flight.endTime](Player& its) {
    try {
      War& now = wars.Of(its);
      const auto found = FlightOf(its, now, airship);
      if (found->endTime == end) Arrive(wars, now, found);  // it is not a later flight
    } catch (const Refusal&) {                              // the flight was cancelled, or the war has ended
    }
  });
}

void Deploy(Wars& wars, const QxGuildWar2_DeployAirshipRequest& ask, Player& player) {
  War& war = wars.Of(player);
  // The client repeats the request if its answer was lost.
  if (std::ranges::any_of(war.deployingAirships, [&](const Flight& its) {
        return its.playerID == player.id && its.airshipID == ask.airshipID && its.endTerritoryID == ask.endTerritoryID;
      }))
    return;
  std::vector<QxGukey> team = ask.participantIDs;
  for (const QxGukey& id : team) player.Hero(id);
  team.push_back(ask.airshipID);
  if (!war.IsFoughtNow()) throw Refusal("guildwar_over_message");
  if (!Holds(player, war, ask.startTerritoryID) || Holds(player, war, ask.endTerritoryID) ||
      !war.CanReach(player.Data(), player.guild, ask.endTerritoryID))
    throw Refusal("guildwar_error_cantattack");
  if (ask.participantIDs.empty() || ask.airshipID.IsEmpty() || war.AnyBusy(team, "")) throw Refusal("label_error");
  SetOut(wars, war, player.guild, {player.id, ask.airshipID, ask.participantIDs}, ask.startTerritoryID,
         ask.endTerritoryID);
  AwaitArrival(wars, player, war.deployingAirships.back());
}

void SpeedUp(Wars& wars, const QxGuildWar2_SpeedUpDeployingAirshipRequest& ask, Player& player) {
  War& war = wars.Of(player);
  const auto flight = FlightOf(player, war, ask.airshipID);
  const auto factor = player.Data().gameDefs.Get<float>("deploying_airship_speed_up_cost_factor");
  const double left = std::max((flight->endTime - Now()).TotalSeconds(), 0.0);
  player.Pay("hard_currency", static_cast<std::int64_t>(factor * left));
  Arrive(wars, war, flight);
}

void Cancel(Wars& wars, const QxGuildWar2_CancelDeployingAirshipRequest& ask, Player& player) {
  War& war = wars.Of(player);
  war.deployingAirships.erase(FlightOf(player, war, ask.airshipID));
  TellFlights(wars, war);
}

void Return(Wars& wars, const QxGuildWar2_ReturnDeployedAirshipRequest& ask, Player& player) {
  War& war = wars.Of(player);
  for (QxGuildWar2_Territory& territory : war.territories) {
    const auto station = StationOf(player, territory, ask.airshipID);
    if (station == territory.deployedAirships.end()) continue;
    territory.deployedAirships.erase(station);
    return wars.Tell(war, territory);
  }
  throw Refusal("label_error");
}

// --- battles ---

/// Returns true for a new team at home or in the guild's territories, and for a team that has arrived in others.
bool MayFight(War& war, const QxGuildWar2_BeginMissionRequest& ask, Player& player, const std::string& territoryID) {
  if (ask.characterIDs.empty()) return false;
  if (ask.deployedAirshipID.IsEmpty()) {
    std::vector<QxGukey> team = ask.characterIDs;
    team.push_back(ask.airshipID);
    return war.IsHomeOrHeld(player.Data(), player.guild, territoryID) && !war.AnyBusy(team, "");
  }
  QxGuildWar2_Territory& territory = war.Territory(territoryID);
  const auto station = StationOf(player, territory, ask.deployedAirshipID);
  return station != territory.deployedAirships.end() && std::ranges::all_of(ask.characterIDs, [&](const QxGukey& id) {
           return std::ranges::count(station->participantIDs, id) > 0;
         });
}

void End(Wars& wars, War& war, const QxGuildWar2_BeginMissionRequest& ask, Player& player, bool isWon) {
  QxGuildWar2_Node& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  QxGuildWar2_Territory& territory = war.Territory(node.territoryID);
  TakeWounds(war, node, player, player.Of<QxGuildWar2_BattleResultsRequest>());
  if (!isWon) return wars.Tell(war, territory);
  const bool isDeployed = !ask.deployedAirshipID.IsEmpty();
  const auto station = StationOf(player, territory, ask.deployedAirshipID);
  if (station != territory.deployedAirships.end()) territory.deployedAirships.erase(station);  // still there
  wars.Conquer(player, war, node, {player.id, isDeployed ? ask.deployedAirshipID : ask.airshipID, ask.characterIDs});
}

QxGuildWar2_BeginMissionResponse Begin(Wars& wars, const QxGuildWar2_BeginMissionRequest& ask, Player& player) {
  War& war = wars.Of(player);
  const QxGuildWar2_Node& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  if (!war.IsFoughtNow()) throw Refusal("guildwar_over_message");
  const auto shield = TimeSpan::FromSeconds(player.Data().gameDefs.Get<int>("guild_war2_seconds_after_attack_shield"));
  if (node.controllingGuildID == player.guild) throw Refusal("guildwar_error_ownpost");
  if (Now() - node.takenTimestamp < shield) throw Refusal("guildwar_error_shielded");
  if (!MayFight(war, ask, player, node.territoryID)) throw Refusal("guildwar_error_cantattack");
  return BeginWarBattle<SecondWar>(wars, war, ask, player, [&wars, ask](War& its, Player& fighter, bool isWon) {
    End(wars, its, ask, fighter, isWon);
  });
}

// --- defenders and defeated heroes ---

/// Removes the defenders. Others cannot be set this way.
void SetDefense(Wars& wars, const QxGuildWar2_SetDefenseRequest& ask, Player& player) {
  War& war = wars.Of(player);
  QxGuildWar2_Node& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  if (node.controllingPlayerID != player.id || !ask.characterIDs.empty()) throw Refusal("label_error");
  node.controllingPlayerID = node.controllingAirshipID = {};
  node.controllingTeamIDs.clear();
  ++node.versionNumber;
  wars.Tell(war, war.Territory(node.territoryID));
}

void Revive(Wars& wars, const QxGuildWar2_ReviveCharacterRequest& ask, Player& player) {
  War& war = wars.Of(player);
  const auto wounds = WoundsOf(war, player.Hero(ask.characterID).uniqueID);
  if (HealthOf(wounds) > 0) throw Refusal("label_error");
  player.Pay("hard_currency", player.Data().gameDefs.Get<int>("guildwar2_revive_gem_cost"));
  Heal(war, player, ask.characterID);
  for (QxGuildWar2_Territory& territory : war.territories)
    for (const QxGuildWar2_Node& node : territory.nodes)
      if (std::ranges::count(node.controllingTeamIDs, ask.characterID) > 0) return wars.Tell(war, territory);
}

/// Registers a handler whose answer is an empty success.
template <class Request, class Do>
void On(GameServer& server, const std::shared_ptr<Wars>& wars, Do act) {
  server.On<Request>([wars, act](const Request& ask, Player& player) {
    act(*wars, ask, player);
    return typename Request::Response();
  });
}

}  // namespace

void AnswerGuildWar2(GameServer& server) {
  const auto wars = AnswerAnyGuildWar<SecondWar>(server);
  const Players& players = server.GetPlayers();
  for (War& war : wars->All()) {
    // The targets of rivals' flights are not saved, so these flights are removed.
    std::erase_if(war.deployingAirships, [&](const Flight& flight) {
      return std::ranges::count(players.Inhabitants(), flight.playerID, &Player::id) > 0;
    });
    for (const Flight& flight : war.deployingAirships)
      if (const auto player = players.Find(flight.playerID)) AwaitArrival(*wars, *player, flight);
  }
  server.On<QxGuildWar2_GetStateRequest>(
      [wars](const auto&, Player& player) { return wars->StateOf<QxGuildWar2_RefreshStateResponse>(player); });
  server.On<QxGuildWar2_BeginMissionRequest>(
      [wars](const auto& ask, Player& player) { return Begin(*wars, ask, player); });
  On<QxGuildWar2_DeployAirshipRequest>(server, wars, Deploy);
  On<QxGuildWar2_SpeedUpDeployingAirshipRequest>(server, wars, SpeedUp);
  On<QxGuildWar2_CancelDeployingAirshipRequest>(server, wars, Cancel);
  On<QxGuildWar2_ReturnDeployedAirshipRequest>(server, wars, Return);
  On<QxGuildWar2_SetDefenseRequest>(server, wars, SetDefense);
  On<QxGuildWar2_ReviveCharacterRequest>(server, wars, Revive);
}

}  // namespace corvane::realm

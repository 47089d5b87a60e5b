#pragma once

#include "realm/game/GameServer.h"
#include "realm/game/GuildWars.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {

/// Calls `end` with the war in which the player's battle began for `guild`. Tells the winner if the fight of that war
/// is over, if the player has left the guild, or if another player was faster.
template <class Kind, class End>
void EndWarBattle(GuildWars<Kind>& wars, const QxGukey& warID, const QxGukey& guild, const Player& player, bool isWon,
                  QxMission_MissionResultsResponse& answer, End end) {
  const auto refuse = [&](const char* reason) {
    if (!isWon) return;
    answer.failReasonCode = QxMission_FailReasonCode::MissionDefeatedByAnotherPlayer;
    answer.failReasonStr = reason;
  };
  const auto war = std::ranges::find(wars.All(), warID, &GuildWar<Kind>::activityID);
  if (war == wars.All().end() || !war->IsFoughtNow()) return refuse("guildwar_over_message");
  if (player.guild != guild) return refuse("guild_kicked_message");
  try {
    end(*war);
  } catch (const Refusal&) {
    refuse("guildwar_already_defeated_message");
  }
}

/// Starts a battle for a node and charges its energy. `end` is called after the battle with the war, unless its fight
/// is over.
template <class Kind, class Request>
typename Request::Response BeginWarBattle(
    GuildWars<Kind>& wars, GuildWar<Kind>& war, const Request& ask, Player& player,
    const std::function<void(GuildWar<Kind>& war, Player& fighter, bool isWon)>& end) {
  using Response = typename Request::Response;
  const auto& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  const std::string nodeKey = Kind::battles + war.activityID.ToString() + "_" + ask.nodeID;
  const std::int32_t energy = OpenTicket(player, nodeKey).empty() ? node.energyCost : 0;
  if (player.Balance("guild_war_energy") < energy)
    return Refuse<Response>(QxMission_FailReasonCode::NotEnoughEnergy, "store_insufficient_currency");
  Response answer;
  answer.fortPresent = war.Territory(node.territoryID).fortBuilt;
  answer.missionInfo = IssueTicket(
      player,
      {.nodeKey = nodeKey,
       .mission = node.controllingGuildID.IsEmpty() ? node.missionXML : "arena",
       .level = node.nodeLevel,
       .characterIDs = ask.characterIDs,
       .airshipID = ask.airshipID,
       .onEnd = [&wars, warID = war.activityID, guild = player.guild, end](Player& fighter, bool isWon, auto& result) {
         EndWarBattle(wars, warID, guild, fighter, isWon, result, [&](auto& its) { end(its, fighter, isWon); });
       }});
  wars.PayEnergy(war, player, energy);
  return answer;
}

/// Registers the handlers that both kinds of guild war share.
template <class Kind>
std::shared_ptr<GuildWars<Kind>> AnswerAnyGuildWar(GameServer& server) {
  const auto wars = std::make_shared<GuildWars<Kind>>(server.GetPlayers());
  std::get<std::shared_ptr<GuildWars<Kind>>>(server.GetPlayers().wars) = wars;
  server.On<typename Kind::GetTeamRequest>([wars](const auto& ask, Player&) {
    typename Kind::GetTeamRequest::Response answer;
    answer.team = wars->HeroesOf(ask.characterIDs);
    return answer;
  });
  server.On<typename Kind::ClaimFreeArtifactCoreRequest>([wars](const auto&, Player& player) {
    typename Kind::ClaimFreeArtifactCoreRequest::Response answer;
    answer.rewards = wars->ClaimArtifactCore(player);
    return answer;
  });
  server.On<typename Kind::BuildFortRequest>([wars](const auto& ask, Player& player) {
    wars->BuildFort(player, ask.territoryID);
    return typename Kind::BuildFortRequest::Response();
  });
  server.On<typename Kind::ClaimPointsRequest>([wars](const auto& ask, Player& player) {
    auto& war = wars->Of(player);
    wars->Claim(player, war, war.Territory(ask.territoryID));
    return typename Kind::ClaimPointsRequest::Response();
  });
  server.On<typename Kind::ClearDefenseMessageRequest>([](const auto& ask, Player& player) {
    std::erase_if(player.Of<WarNotices<Kind>>().events,
                  [&](const auto& event) { return event.messageID == ask.messageID; });
    return typename Kind::ClearDefenseMessageRequest::Response();
  });
  return wars;
}

}  // namespace corvane::realm

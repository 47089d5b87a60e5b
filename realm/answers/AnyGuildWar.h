#pragma once

#include "realm/game/GameServer.h"
#include "realm/game/GuildWars.h"

namespace corvane::realm {

/// Registers the handlers that both kinds of guild war share.
template <class Kind>
std::shared_ptr<GuildWars<Kind>> AnswerAnyGuildWar(GameServer& server) {
  const auto wars = std::make_shared<GuildWars<Kind>>(server.GetPlayers());
  std::get<std::shared_ptr<GuildWars<Kind>>>(server.GetPlayers().wars) = wars;
  server.On<typename Kind::GetStateRequest>([wars](const auto&, Player& player) {
    return wars->template StateOf<typename Kind::GetStateRequest::Response>(player);
  });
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

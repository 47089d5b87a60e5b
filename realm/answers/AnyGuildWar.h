#pragma once

#include "realm/game/GameServer.h"
#include "realm/game/GuildWars.h"

namespace corvane::realm {

/// Answers what both kinds of war are asked alike. `Asks` names the requests.
template <class Kind, class Asks>
std::shared_ptr<GuildWars<Kind>> AnswerAnyGuildWar(GameServer& server) {
  const auto wars = std::make_shared<GuildWars<Kind>>(server.GetPlayers());
  server.On<typename Asks::GetState>([wars](const auto&, Player& player) {
    return wars->template StateOf<typename Asks::GetState::Response>(player);
  });
  server.On<typename Asks::GetTeam>([wars](const auto& ask, Player&) {
    typename Asks::GetTeam::Response answer;
    answer.team = wars->HeroesOf(ask.characterIDs);
    return answer;
  });
  server.On<typename Asks::ClaimFreeArtifactCore>([wars](const auto&, Player& player) {
    typename Asks::ClaimFreeArtifactCore::Response answer;
    answer.rewards = wars->ClaimArtifactCore(player);
    return answer;
  });
  server.On<typename Asks::BuildFort>([wars](const auto& ask, Player& player) {
    wars->BuildFort(player, ask.territoryID);
    return typename Asks::BuildFort::Response();
  });
  server.On<typename Asks::ClaimPoints>([wars](const auto& ask, Player& player) {
    auto& war = wars->Of(player);
    wars->Claim(player, war, war.Territory(ask.territoryID));
    return typename Asks::ClaimPoints::Response();
  });
  server.On<typename Asks::ClearDefenseMessage>([](const auto& ask, Player& player) {
    std::erase_if(player.Of<WarNotices<Kind>>().events,
                  [&](const auto& event) { return event.messageID == ask.messageID; });
    return typename Asks::ClearDefenseMessage::Response();
  });
  return wars;
}

}  // namespace corvane::realm

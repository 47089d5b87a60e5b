/*
 * Stores a list of hero ids per team type for each player and builds the full team from it on
 * demand. ChooseTeam replaces a list and TeamOf reads it, so an answer shows the heroes as they
 * are at that moment. The handlers change the asking player's own team but can show those of
 * others.
 */
#include "realm/answers/PvpTeams.h"

#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// The player's teams by type.
struct ChosenTeams {
  std::map<QxPVP_TeamType, std::vector<QxGukey>> heroes;
};

}  // namespace

QxPVP_FullTeam TeamOf(Player& player, QxPVP_TeamType type) {
  QxPVP_FullTeam team;
  team.teamType = type;
  for (const QxItem_HeroItem* hero : player.TeamOf(player.Of<ChosenTeams>().heroes[type])) {
    team.heroes.push_back(player.Shown(*hero));
    team.heroRefs.push_back(hero->uniqueID);
  }
  return team;
}

void ChooseTeam(Player& player, QxPVP_TeamType type, std::vector<QxGukey> heroes) {
  // Looks up each hero before the list is stored, so an exception thrown here leaves the previous
  // team in place.
  for (const QxGukey& id : heroes) player.Hero(id);
  player.Of<ChosenTeams>().heroes[type] = std::move(heroes);
}

void AnswerPvpTeams(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxPVP_UpdateTeamRequest>([](const QxPVP_UpdateTeamRequest& ask, Player& player) {
    ChooseTeam(player, ask.teamType, ask.memberIDs);
    return QxPVP_UpdateTeamResponse();
  });
  server.On<QxPVP_GetPVPTeamRequest>([&players](const QxPVP_GetPVPTeamRequest& ask, Player&) {
    const auto player = players.Find(ask.playerID);
    if (!player) throw Refusal("label_error");
    QxPVP_GetPVPTeamResponse answer;
    answer.playerID = ask.playerID;
    answer.team = TeamOf(*player, ask.teamType);
    return answer;
  });
  server.On<QxPVP_GetPVPTeamsRequest>([&players](const QxPVP_GetPVPTeamsRequest& ask, Player&) {
    QxPVP_GetPVPTeamsResponse answer;
    for (const std::string& id : ask.playerIDs) {
      const auto player = players.Find(id);
      // Unknown players are left out instead of failing the whole request, so the answer can be
      // shorter than the list of ids.
      if (!player) continue;
      QxPVP_PlayerFullTeam& team = answer.playerTeams.emplace_back();
      team.playerID = id;
      team.team = TeamOf(*player, ask.teamType);
    }
    return answer;
  });
}

}  // namespace corvane::realm

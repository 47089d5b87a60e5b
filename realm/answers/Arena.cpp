#include "realm/answers/Arena.h"

#include <algorithm>
#include <cstdlib>

#include "gamedata/GameData.h"
#include "protocol/mission.h"
#include "protocol/pvp.h"
#include "realm/answers/Answers.h"
#include "realm/answers/PvpTeams.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

constexpr std::int32_t priceOfAnother = 1000;  // Marks for another opponent
constexpr std::int32_t mostOpponents = 10;

/// The current opponent. Empty if none is chosen yet.
struct Opponent {
  QxGukey id;
};

std::int32_t TrophiesOf(const Player& player) { return static_cast<std::int32_t>(player.Balance("trophy")); }

/// Returns inhabitants of similar strength, the closest first, without the last opponent.
std::vector<Player*> Rivals(const Players& players, const Player& player, const QxGukey& last) {
  std::vector<Player*> rivals = players.Inhabitants();
  std::erase_if(rivals, [&](const Player* rival) { return rival == &player || rival->id == last; });
  std::ranges::stable_sort(rivals, {},
                           [&](const Player* rival) { return std::abs(TrophiesOf(*rival) - TrophiesOf(player)); });
  return rivals;
}

void FindAnother(const Players& players, Player& player) {
  constexpr std::size_t nearest = 3;
  QxGukey& opponent = player.Of<Opponent>().id;
  const auto rivals = Rivals(players, player, opponent);
  opponent = rivals.at(player.Draw(std::min(nearest, rivals.size())))->id;
}

template <class Answer>
Answer Introduce(const Players& players, Player& player) {
  Player& opponent = *players.Find(player.Of<Opponent>().id);
  Answer answer;
  answer.opponent = opponent.Summary();
  answer.team = TeamOf(opponent, QxPVP_TeamType::LADDER_DEFENSE);
  answer.refreshCost = priceOfAnother;
  return answer;
}

QxPVP_GetArenaOpponentsResponse Opponents(const Players& players, const Player& player, std::int32_t count) {
  QxPVP_GetArenaOpponentsResponse answer;
  for (Player* rival : Rivals(players, player, {})) {
    if (static_cast<std::int32_t>(answer.opponents.size()) >= std::min(count, mostOpponents)) break;
    QxPVP_ArenaOpponent& opponent = answer.opponents.emplace_back();
    opponent.player = rival->Summary();
    opponent.team = TeamOf(*rival, QxPVP_TeamType::LADDER_DEFENSE);
  }
  return answer;
}

QxMission_BeginArenaBattleResponse Begin(const Players& players, const QxMission_BeginArenaBattleRequest& ask,
                                         Player& player) {
  using Response = QxMission_BeginArenaBattleResponse;
  const auto opponent = players.Find(player.Of<Opponent>().id);
  if (!opponent) throw Refusal("arena_failed_to_get_opponent");
  if (ask.characterIDs.empty()) return Refuse<Response>(QxMission_FailReasonCode::EmptyCharacterList);
  Battle battle{.regionID = player.map.arenaRegion.regionID,
                .nodeKey = std::string(arenaNode),
                .mission = "arena",
                .characterIDs = ask.characterIDs,
                .onEnd = [opponent](Player& fighter, bool isWon, QxMission_MissionResultsResponse& answer) {
                  fighter.Of<Opponent>() = {};  // whatever the result
                  // The reward after a defeat shows the client that the battle was lost.
                  answer.rewards = Grant(fighter, isWon ? ArenaSpoils(fighter, TrophiesOf(*opponent))
                                                        : std::vector<Reward>{{"pvpblades", 2}});
                }};
  ChooseTeam(player, QxPVP_TeamType::AREA_OFFENSE, ask.characterIDs);
  player.arenaTeam = ask.characterIDs;
  if (OpenTicket(player, arenaNode).empty()) player.Pay("arena_energy", 1);
  Response answer;
  answer.missionInfo = IssueTicket(player, std::move(battle));
  player.map.arenaRegion.lastUsedTeam = ask.characterIDs;
  return answer;
}

QxMission_MissionResultsResponse End(const QxMission_ArenaBattleResultsRequest& ask, Player& player) {
  auto& open = *player.Of<Tickets>().open;
  const auto ticket = open.find(ask.ticket.ToString());
  if (ticket == open.end() || ticket->second.nodeKey != arenaNode)
    return Refuse<QxMission_MissionResultsResponse>(QxMission_FailReasonCode::InvalidTicketNumber,
                                                    "missionend_unknown_battle");
  const Battle battle = std::move(open.extract(ticket).mapped());
  QxMission_MissionResultsResponse answer;
  answer.result = ask.result;
  const bool isWon = ask.result == QxMission_MissionResult::Victory;
  battle.onEnd(player, isWon, answer);
  if (isWon) Score(player, QxQuest_ObjectiveType::NodeDefeat, battle.nodeKey);
  return answer;
}

/// The player's rank decides the value of the blades.
QxPVP_BladeTurninResponse TradeBlades(Player& player) {
  std::string id;
  for (const Row tier : player.Data().arenaTierData)
    if (tier.GetOr("minTrophyCount", 0) <= TrophiesOf(player)) id = tier.GetOr("bountyOffer", "");
  const Offer offer = FindOffer(player.Data(), id);
  Redeem(player, offer);
  QxPVP_BladeTurninResponse answer;
  answer.rewards = Grant(player, ReadRewards(offer.brings));
  return answer;
}

}  // namespace

void OpenArena(Player& player) {
  QxWorldMap_BaseServerRegion& arena = player.map.arenaRegion;
  if (!arena.isNull) return;
  arena.isNull = false;
  arena.regionID = player.NewKey();
  arena.regionKey = "region_arena";
  arena.regionLevel = 1;
  arena.regionState = QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed;
}

std::vector<Reward> ArenaSpoils(const Player& player, std::int32_t opponentTrophies) {
  const std::int32_t trophies = 25 + std::clamp((opponentTrophies - TrophiesOf(player)) / 20, -15, 25);
  return {{"trophy", trophies}, {"pvpblades", 10}};
}

void AnswerArena(GameServer& server) {
  const Players& players = server.GetPlayers();
  server.On<QxPVP_GetArenaOpponentRequest>([&players](const auto&, Player& player) {
    if (player.Of<Opponent>().id.IsEmpty()) FindAnother(players, player);
    return Introduce<QxPVP_GetArenaOpponentResponse>(players, player);
  });
  server.On<QxPVP_RefreshArenaOpponentRequest>([&players](const auto&, Player& player) {
    player.Pay("soft_currency", priceOfAnother);
    FindAnother(players, player);
    return Introduce<QxPVP_RefreshArenaOpponentResponse>(players, player);
  });
  server.On<QxPVP_GetArenaOpponentsRequest>([&players](const QxPVP_GetArenaOpponentsRequest& ask, Player& player) {
    return Opponents(players, player, ask.count);
  });
  server.On<QxMission_BeginArenaBattleRequest>(
      [&players](const auto& ask, Player& player) { return Begin(players, ask, player); });
  server.OnClaim<QxMission_ArenaBattleResultsRequest>(&QxMission_MissionResultsRequest::ticket, End);
  server.On<QxPVP_BladeTurninRequest>([](const auto&, Player& player) { return TradeBlades(player); });
  server.On<QxPVP_CheatArenaTrophiesRequest>([](const QxPVP_CheatArenaTrophiesRequest& ask, Player& player) {
    player.Earn("trophy", ask.amount);
    return QxPVP_CheatArenaTrophiesResponse();
  });
}

}  // namespace corvane::realm

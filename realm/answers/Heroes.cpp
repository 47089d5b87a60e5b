#include "gamedata/GameData.h"
#include "protocol/hero.h"

#include "protocol/account.h"
#include "protocol/leaderboard.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Batches.h"
#include "realm/game/Collection.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// Joins names in the client's format: a comma before the first and after each.
std::string NameList(const std::set<std::string>& names) {
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "," : "") + name + ',';
  return list;
}

struct Ratings {
  std::map<std::string, std::string> byHero;
};

/// Returns an inhabitant's opinion of a hero, which never changes.
std::string_view OpinionOf(std::size_t inhabitant, const std::string& hero) {
  constexpr std::string_view opinions[] = {
      QxLeaderboard_Definitions::GLOBAL_HIGH_HERO_RATINGS, QxLeaderboard_Definitions::GLOBAL_HIGH_HERO_RATINGS,
      QxLeaderboard_Definitions::GLOBAL_MID_HERO_RATINGS, QxLeaderboard_Definitions::GLOBAL_LOW_HERO_RATINGS};
  std::size_t sum = inhabitant * inhabitant;
  for (const char c : hero) sum = sum * 31 + static_cast<unsigned char>(c);
  return opinions[sum / 7 % std::size(opinions)];
}

template <class Request, class Response>
void AnswerWithEquipment(GameServer& server) {
  server.On<Request>([](const Request& ask, Player& player) {
    std::set<std::string> pieces;
    PushInBatches(player, player.equipment, &QxEquipment_BatchUpdateMessage::updatedEquipmentBatch,
                  [&](const QxItem_EquipmentItem& piece) {
                    if (std::ranges::count(ask.heroIds, piece.equippedHeroID) == 0) return false;
                    return pieces.insert(piece.uniqueID.ToString()).second;
                  });
    PushInBatches(player, player.jewels, &QxEquipment_BatchJewelUpdateMessage::updatedJewelBatch,
                  [&](const QxItem_JewelItem& jewel) { return pieces.contains(jewel.equippedEquipmentID.ToString()); });
    return Response();
  });
}

}  // namespace

void AnswerHeroes(GameServer& server) {
  server.On<QxHero_HeroLoginDataRequest>([](const QxHero_HeroLoginDataRequest&, Player& player) {
    PushInBatches(player, player.heroes, &QxHero_BatchUpdateMessage::heros, std::mem_fn(&QxItem_HeroItem::isActive));
    QxHero_HeroLoginDataResponse answer;
    answer.teams = player.teams;
    return answer;
  });
  server.On<QxHero_LoadReserveBarracksRequest>([](const QxHero_LoadReserveBarracksRequest&, Player& player) {
    PushInBatches(player, player.heroes, &QxHero_BatchUpdateMessage::heros,
                  std::not_fn(std::mem_fn(&QxItem_HeroItem::isActive)));
    return QxHero_LoadReserveBarracksResponse();
  });
  AnswerWithEquipment<QxHero_LoadBarracksEquipmentRequest, QxHero_LoadBarracksEquipmentResponse>(server);
  AnswerWithEquipment<QxHero_LoadReserveBarracksEquipmentRequest, QxHero_LoadReserveBarracksEquipmentResponse>(server);

  server.On<QxHero_GetHeroCollectionRequest>([](const QxHero_GetHeroCollectionRequest&, Player& player) {
    const auto& all = player.Of<Collection>();
    QxHero_GetHeroCollectionResponse answer;
    answer.heroCollectionString = NameList(all.known);
    answer.unseenHeroCollectionString = NameList(all.unseen);
    return answer;
  });
  server.On<QxHero_SearchForNewHeroCollectionRequest>(
      [](const QxHero_SearchForNewHeroCollectionRequest&, Player& player) {
        QxHero_SearchForNewHeroCollectionResponse answer;
        answer.heroCollectionString = NameList(player.Of<Collection>().known);
        return answer;
      });
  server.On<QxHero_SetHeroSeenRequest>([](const QxHero_SetHeroSeenRequest& ask, Player& player) {
    auto& all = player.Of<Collection>();
    all.unseen.erase(ask.heroKey);
    QxHero_SetHeroSeenResponse answer;
    answer.unseenHeroCollectionString = NameList(all.unseen);
    return answer;
  });

  server.On<QxHero_GetPlayerHeroRatingsRequest>([](const QxHero_GetPlayerHeroRatingsRequest&, Player& player) {
    QxHero_GetPlayerHeroRatingsResponse answer;
    for (const auto& [hero, rating] : player.Of<Ratings>().byHero) {
      answer.ratedHeroes.push_back(hero);
      answer.heroRatings.push_back(rating);
    }
    return answer;
  });
  server.On<QxHero_ReportHeroRatingRequest>([](const QxHero_ReportHeroRatingRequest& ask, Player& player) {
    player.Of<Ratings>().byHero[ask.key] = ask.rating;
    return QxHero_ReportHeroRatingResponse();
  });
  server.On<QxHero_GetHeroRatingRequest>(
      [&players = server.GetPlayers()](const QxHero_GetHeroRatingRequest& ask, Player&) {
        QxHero_GetHeroRatingResponse answer;
        const auto count = [&rating = answer.rating](std::string_view opinion) {
          rating.highRatingCount += opinion == QxLeaderboard_Definitions::GLOBAL_HIGH_HERO_RATINGS;
          rating.midRatingCount += opinion == QxLeaderboard_Definitions::GLOBAL_MID_HERO_RATINGS;
          rating.lowRatingCount += opinion == QxLeaderboard_Definitions::GLOBAL_LOW_HERO_RATINGS;
        };
        for (std::size_t i = 0; i < players.Inhabitants().size(); ++i) count(OpinionOf(i, ask.key));
        for (const auto& [device, player] : players) {
          const auto& ratings = player->Of<Ratings>().byHero;
          if (const auto given = ratings.find(ask.key); given != ratings.end()) count(given->second);
        }
        return answer;
      });

  // --- heroes of other players ---
  const auto find = [&players = server.GetPlayers()](const auto& id) {
    const auto player = players.Find(id);
    return player ? player : throw Refusal("label_error");
  };
  server.On<QxHero_GetHeroListRequest>([find](const QxHero_GetHeroListRequest& ask, Player&) {
    const auto other = find(ask.playerGukey);
    QxHero_GetHeroListResponse answer;
    for (const QxItem_HeroItem& hero : other->heroes) answer.platformHeroes.push_back(other->Shown(hero));
    return answer;
  });
  server.On<QxHero_GetHeroForPlayerRequest>([find](const QxHero_GetHeroForPlayerRequest& ask, Player&) {
    const auto other = find(ask.playerGukey);
    QxHero_GetHeroForPlayerResponse answer;
    answer.platformHero = other->Shown(other->Hero(ask.heroGukey));
    return answer;
  });
  server.On<QxAccount_GetPlayerArenaTeamMemberRequest>(
      [find](const QxAccount_GetPlayerArenaTeamMemberRequest& ask, Player&) {
        const auto other = find(ask.playerID);
        const auto place = static_cast<std::size_t>(ask.teamMemberIndex);
        const auto team = other->ArenaTeam();
        if (place >= team.size()) throw Refusal("label_error");
        QxAccount_GetPlayerArenaTeamMemberResponse answer;
        answer.memberInfo = other->Shown(*team[place]);
        return answer;
      });
}

}  // namespace corvane::realm

#include "protocol/ignorelist.h"

#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

struct Ignored : std::vector<QxGukey> {};

}  // namespace

void AnswerIgnoreList(GameServer& server) {
  server.On<QxIgnoreList_GetIgnoreListRequest>([](const QxIgnoreList_GetIgnoreListRequest&, Player& player) {
    QxIgnoreList_GetIgnoreListResponse answer;
    answer.ignoreList = player.Of<Ignored>();
    return answer;
  });
  server.On<QxIgnoreList_AddIgnoreRequest>([](const QxIgnoreList_AddIgnoreRequest& ask, Player& player) {
    Ignored& all = player.Of<Ignored>();
    if (std::ranges::count(all, ask.targetGukey) == 0) all.push_back(ask.targetGukey);
    return QxIgnoreList_AddIgnoreResponse();
  });
  server.On<QxIgnoreList_RemoveIgnoreRequest>([](const QxIgnoreList_RemoveIgnoreRequest& ask, Player& player) {
    std::erase(player.Of<Ignored>(), ask.targetGukey);
    return QxIgnoreList_RemoveIgnoreResponse();
  });
}

}  // namespace corvane::realm

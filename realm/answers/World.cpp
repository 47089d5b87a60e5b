#include "protocol/copy.h"
#include "protocol/friends.h"
#include "protocol/quest.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {

void AnswerWorld(GameServer& server) {
  server.On<QxCopyCSVRequest>([](const QxCopyCSVRequest&, Player&) {
    QxCopyCSVResponse answer;
    for (const Timespan& span : timespans) {
      QxTimeSpanData& data = answer.timeSpan.emplace_back();
      data.key = span.key;
      data.startTime = span.start;
      data.endTime = span.end;
    }
    return answer;
  });
  server.On<QxWorldMap_LoginDataRequest>([](const QxWorldMap_LoginDataRequest&, Player& player) {
    QxWorldMap_LoginDataResponse answer;
    answer.loginData.map = player.map;
    return answer;
  });
  server.On<QxQuest_LoginDataRequest>([](const QxQuest_LoginDataRequest&, Player&) {
    QxQuest_LoginDataResponse answer;
    answer.status.introTutorialStatus.isStatusAtLogin = true;
    answer.status.introTutorialStatus.introTutorialCompleted = true;
    return answer;
  });
  server.On<QxFriends_ListFriendsRequest>([](const QxFriends_ListFriendsRequest&, Player&) {
    QxFriends_ListFriendsResponse answer;
    answer.maxNumFriends = 50;
    answer.maxHeroUsage = 5;
    answer.lastGiftRollover = answer.lastHeroUsedRollover = Clock::UtcNow().Date();
    return answer;
  });
}

}  // namespace corvane::realm

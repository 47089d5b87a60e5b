#include "protocol/store.h"

#include "protocol/voucher.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {

void AnswerStore(GameServer& server) {
  server.On<QxStore_AvailableOffersRequest>(
      [](const QxStore_AvailableOffersRequest&, Player&) { return QxStore_AvailableOffersResponse(); });
  server.On<QxStore_ContextualOffersScheduledRequest>(
      [](const QxStore_ContextualOffersScheduledRequest&, Player& player) {
        player.Push(QxStore_OnContextualOffersScheduledMessage());
        return QxStore_ContextualOffersScheduledResponse();
      });
}

}  // namespace corvane::realm

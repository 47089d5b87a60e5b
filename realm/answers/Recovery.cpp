#include "protocol/account.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// The realm sends no mails, so the code is always the same.
constexpr const char* mailedCode = "1234";

/// Throws Refusal if no account has this address.
Player& Registered(const Players& players, const std::string& email) {
  for (const auto& [device, player] : players)
    if (!email.empty() && player->email == email) return *player;
  throw Refusal("account_recover_account_error_kError");
}

}  // namespace

void AnswerRecovery(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxAccount_RegisterEmailRequest>([](const QxAccount_RegisterEmailRequest& ask, Player& player) {
    player.email = ask.email;
    QxAccount_RegisterEmailResponse answer;
    answer.email = ask.email;
    return answer;
  });
  server.On<QxAccount_RecoverAccountCodeRequest>([&players](const QxAccount_RecoverAccountCodeRequest& ask, Player&) {
    Registered(players, ask.email);
    return QxAccount_RecoverAccountCodeRequestResponse();
  });
  server.On<QxAccount_RecoverAccountRequest>([&players](const QxAccount_RecoverAccountRequest& ask, Player&) {
    const Player& found = Registered(players, ask.email);
    if (ask.code != mailedCode) throw Refusal("account_recover_account_error_kError");
    players.Move(ask.networkId, found);
    return QxAccount_RecoverAccountResponse();
  });
}

}  // namespace corvane::realm

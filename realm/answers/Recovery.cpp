#include "foundation/TextTools.h"
#include "protocol/account.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// The realm sends no mails, so the code is always the same.
constexpr const char* mailedCode = "1234";

bool HasEmail(const Player& player, const std::string& email) {
  return !email.empty() && EqualsIgnoringCase(player.email, email);
}

/// Returns an account with this address that is not the asking player's, or null.
const Player* FindOther(const Players& players, const std::string& email, const Player& asking) {
  for (const auto& [device, player] : players)
    if (player.get() != &asking && HasEmail(*player, email)) return player.get();
  return nullptr;
}

/// Throws Refusal if no account has this address. In worlds of earlier versions, two accounts can have the same one.
/// From one of them, players find the other.
const Player& Registered(const Players& players, const std::string& email, const Player& asking) {
  if (const Player* other = FindOther(players, email, asking)) return *other;
  return HasEmail(asking, email) ? asking : throw Refusal("account_recover_account_error_kError");
}

}  // namespace

void AnswerRecovery(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxAccount_RegisterEmailRequest>([&players](const QxAccount_RegisterEmailRequest& ask, Player& player) {
    QxAccount_RegisterEmailResponse answer;
    if (FindOther(players, ask.email, player))
      answer.failReasonStr = answer.errorCode = "taken";
    else
      answer.email = player.email = ask.email;
    return answer;
  });
  server.On<QxAccount_RecoverAccountCodeRequest>(
      [&players](const QxAccount_RecoverAccountCodeRequest& ask, Player& player) {
        Registered(players, ask.email, player);
        return QxAccount_RecoverAccountCodeRequestResponse();
      });
  server.On<QxAccount_RecoverAccountRequest>([&players](const QxAccount_RecoverAccountRequest& ask, Player& player) {
    const Player& found = Registered(players, ask.email, player);
    if (ask.code != mailedCode) throw Refusal("account_recover_account_error_kError");
    players.Move(ask.networkId, found);
    return QxAccount_RecoverAccountResponse();
  });
}

}  // namespace corvane::realm

#pragma once

namespace corvane::realm {

class GameServer;

// One file a domain. What none of them answers gets an empty success.
void AnswerLogin(GameServer& server);
void AnswerAccount(GameServer& server);
void AnswerCurrency(GameServer& server);
void AnswerItems(GameServer& server);
void AnswerWorld(GameServer& server);

constexpr void (*allAnswers[])(GameServer&) = {AnswerLogin, AnswerAccount, AnswerCurrency, AnswerItems, AnswerWorld};

}  // namespace corvane::realm

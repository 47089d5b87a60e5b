#pragma once

namespace corvane::realm {

class GameServer;

/// Lets every file here say what it answers.
void AnswerAll(GameServer& server);

}  // namespace corvane::realm

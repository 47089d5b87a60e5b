#pragma once

namespace corvane::realm {

class GameServer;

/// Registers the handlers of all files in this folder.
void AnswerAll(GameServer& server);

}  // namespace corvane::realm

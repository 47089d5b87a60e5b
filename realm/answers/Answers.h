#pragma once

namespace corvane::realm {

class GameServer;
class Players;

/// Registers the handlers of all files in this folder.
void AnswerAll(GameServer& server);

/// Sends the announcement to all players who are online. Others get it after their login.
void TellAnnouncement(const Players& players);

}  // namespace corvane::realm

#pragma once

#include <string>

namespace corvane {
class QxGuild;
}

namespace corvane::realm {

class Player;
class Players;

/// Makes all members except `but` reload their guild.
void TellMembers(const Players& players, const QxGuild& guild, const Player& but);
/// Adds a request to join, which the guild's officers can accept.
void AskToJoin(Players& players, const Player& player, const QxGuild& guild);
/// Makes another member the leader. Throws Refusal if `from` is not the leader.
void HandOver(Players& players, QxGuild& guild, const Player& from, const std::string& to);

}  // namespace corvane::realm

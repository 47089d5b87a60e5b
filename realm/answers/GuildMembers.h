#pragma once

#include <string>

namespace corvane {
class QxGuild;
}

namespace corvane::realm {

class Player;
class Players;

/// All members who are there look at their guild anew, but for the one who has changed it and knows.
void TellMembers(const Players& players, const QxGuild& guild, const Player& but);
/// The guild's officers find the request among those that wait.
void AskToJoin(Players& players, const Player& player, const QxGuild& guild);
/// Throws Refusal unless a leader gives way to another member.
void HandOver(Players& players, QxGuild& guild, const Player& from, const std::string& to);

}  // namespace corvane::realm

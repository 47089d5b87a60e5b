#pragma once

#include <string>

namespace corvane {
class QxGuild;
}

namespace corvane::realm {

class Player;
class Players;

/// The guild's officers find the request among those that wait.
void AskToJoin(Players& players, const Player& player, const QxGuild& guild);
/// Throws Refusal unless a leader gives way to another member.
void HandOver(Players& players, QxGuild& guild, const Player& from, const std::string& to);

}  // namespace corvane::realm

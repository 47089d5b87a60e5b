#pragma once

namespace corvane::realm {

class Player;
class Players;

/// Those who are there look at their friends anew: the player has changed.
void TellFriends(Players& players, Player& player);

}  // namespace corvane::realm

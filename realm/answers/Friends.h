#pragma once

namespace corvane::realm {

class Player;
class Players;

/// Makes the player's friends reload their lists, because the player has changed.
void TellFriends(Players& players, Player& player);

}  // namespace corvane::realm

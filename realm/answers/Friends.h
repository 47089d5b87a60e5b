#pragma once

#include "foundation/QxGukey.h"

namespace corvane::realm {

class Player;
class Players;

/// Makes the player's friends reload their lists, because the player has changed.
void TellFriends(Players& players, Player& player);

/// Returns true if the hero belongs to one of the player's friends.
bool IsHeroOfFriend(Players& players, Player& player, const QxGukey& hero);

}  // namespace corvane::realm

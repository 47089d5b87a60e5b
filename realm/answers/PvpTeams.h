#pragma once

#include <vector>

#include "protocol/pvp.h"

namespace corvane::realm {

class Player;

/// Returns the player's team of this type.
QxPVP_FullTeam TeamOf(Player& player, QxPVP_TeamType type);
void ChooseTeam(Player& player, QxPVP_TeamType type, std::vector<QxGukey> heroes);

}  // namespace corvane::realm

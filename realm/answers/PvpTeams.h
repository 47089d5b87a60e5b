#pragma once

#include <vector>

#include "protocol/pvp.h"

namespace corvane::realm {

class Player;

/// Whom the player has chosen for that. Who has chosen nobody, or sent them away since, is defended by the first five.
QxPVP_FullTeam TeamOf(Player& player, QxPVP_TeamType type);
void ChooseTeam(Player& player, QxPVP_TeamType type, std::vector<QxGukey> heroes);

}  // namespace corvane::realm

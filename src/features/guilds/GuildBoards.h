#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/TapShieldType.h"
#include "protocol/leaderboard.h"

namespace corvane {

/// Loads the ranks of the members on a leaderboard of the player's guild, best first. `suffix` is the end of the
/// leaderboard's ID. Calls back without ranks after a failure, which the player is told if there was a shield.
void LoadGuildBoard(const std::string& suffix, TapShieldType shield,
                    std::function<void(std::vector<QxLeaderboardRank> ranks)> callback);

}  // namespace corvane

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/TapShieldType.h"
#include "protocol/leaderboard.h"

namespace corvane {

/// Asks where the members stand on a board of the player's guild, by the ending of its id. Calls back only when the
/// server tells; the first are the best.
void LoadGuildBoard(const std::string& suffix, TapShieldType shield,
                    std::function<void(std::vector<QxLeaderboardRank> ranks)> callback);

}  // namespace corvane

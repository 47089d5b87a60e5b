#include "engine/Templates.h"
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"

namespace corvane {

void RegisterLeaderboards() { engine::Templates::Components<LeaderboardScrollViewDataSource>(); }

}  // namespace corvane

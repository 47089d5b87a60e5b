/*
 * Checks how FillLeagues spreads guilds, sorted by falling score, over leagues that are listed
 * from the lowest to the highest.
 */
#include <gtest/gtest.h>

#include "features/leaderboards/TorvelScreenController.h"

namespace corvane {
namespace {

TEST(GuildLeagues, AreFilledFromTheTopDown) {
  const auto sizes = [](std::vector<GuildLeague> leagues, std::initializer_list<std::int32_t> ratings) {
    std::vector<QxLeaderboardRank> ranks;
    for (const std::int32_t rating : ratings) ranks.emplace_back().score = rating;
    FillLeagues(leagues, ranks);
    std::vector<std::size_t> found;
    for (const GuildLeague& league : leagues) found.push_back(league.guilds.size());
    return found;
  };
  using Sizes = std::vector<std::size_t>;
  EXPECT_EQ(sizes({{"", 0, 999}, {"", 1000, 1999}, {"", 2000, 99999}}, {2500, 2000, 1999, 1000, 999}),
            (Sizes{1, 2, 2}));
  // 2000 goes to the upper league, but 1200 fits neither range. Filling stops there, so 900 is
  // left out as well, although it lies within 0 to 999.
  EXPECT_EQ(sizes({{"", 0, 999}, {"", 1500, 2500}}, {2000, 1200, 900}), (Sizes{0, 1}))
      << "guilds after a gap are left out";
}

}  // namespace
}  // namespace corvane

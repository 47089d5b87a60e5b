/*
 * Checks three lookups that turn a key or a number into something to show: the sprite of an
 * emblem, a duration and the name of an arena rank. All of them read the current GameData, which
 * each test replaces with its own tables. Unknown input leads to a fallback value, and for
 * durations also to a log line.
 */
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"

#include <gtest/gtest.h>

#include "foundation/LocalizationService.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(Lookups, FindsTheSpriteOfAnEmblem) {
  GameData::SetCurrent(SmallGameData({{"heroes",
                                       "heroKey,bundle,bundleAscended\npistoleer_fire,pistoleer,\n"
                                       "knight_light,knight,\nxpmat_dark,,\nmage,mage_1,mage_2"},
                                      {"emblems", "key,iconName\nguild_default,shield\nshield,shield_icon\nlion,"}}));
  // The prefix 'hero|' selects the hero table and the ending '_a' the ascended bundle. Other names
  // are guild emblems or, without the flag, sprites already. An unknown guild emblem takes two
  // steps: 'guild_default' names 'shield', whose row names 'shield_icon'. A known one with an
  // empty icon, such as 'lion', stays empty.
  for (const auto& [id, isGuild, sprite] : {std::tuple{"hero|mage", false, "mage_1"},
                                            {"hero|mage_a", false, "mage_2"},
                                            {"hero|knight_light_a", false, "knight_order_asc"},
                                            {"hero|xpmat_dark", false, "xpmat_chaos"},
                                            {"hero|xpmat_dark_a", false, "xpmat_chaos"},
                                            {"hero|nobody", false, ""},
                                            {"", false, "pistoleer"},
                                            {"lion", true, ""},
                                            {"tiger", false, "tiger"},
                                            {"tiger", true, "shield_icon"},
                                            {"", true, "shield_icon"}})
    EXPECT_EQ(emblemIDToPath(id, isGuild), sprite) << id << isGuild;
}

TEST(Lookups, ExploreTimesAreInSeconds) {
  const LogLines log;
  GameData::SetCurrent(SmallGameData({{"explore_times", "key,time\nshort,10"}}));
  // The table holds minutes: 10 * 60 = 600.
  EXPECT_EQ(GetExploreTimeForKey("short"), 600);
  EXPECT_EQ(GetExploreTimeForKey("long"), 0);
  EXPECT_TRUE(log.Contain("Unknown explore time key: long"));
}

TEST(Lookups, ArenaRanksFollowFromTrophies) {
  auto& texts = Services::Set(std::make_shared<LocalizationService>());
  // Each text equals its key, so the results can be compared with the tierNameID column.
  texts.SetLocalizationFallback([](std::string_view key) { return std::string(key); });
  GameData::SetCurrent(SmallGameData({{"arena_tier_data", "key,minTrophyCount,tierNameID\n1,0,low\n2,1000,high"}}));
  // A tier starts exactly at its minimum, so 999 is still 'low' and 1000 is 'high'. Counts below
  // the first minimum get the first tier.
  for (const auto& [trophies, tier] : {std::pair{-5, "low"}, {999, "low"}, {1000, "high"}, {5000, "high"}})
    EXPECT_EQ(ArenaRankForTrophyCount(trophies), tier) << trophies;
  // The service is global; deleting it keeps this fallback out of later tests.
  Services::Delete<LocalizationService>();
}

}  // namespace
}  // namespace corvane

#include "gamedata/GameData.h"

#include <gtest/gtest.h>

#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(GameData, DerivesWhatTheTablesMean) {
  const LogLines log;
  const GameData::Share data = SmallGameData({
      {"effects", "key,value\nrankDamageMod,12.5\nnothing,"},
      {"equipment_levels", "key\n1_1\n1_2\n1_3\n1_5\n3_2"},
      {"game_defs", R"({"max_equipment_levels": {"ring": [10, 20]}, "rankup_version": 3})"},
      {"hero_groups", "key,heroes\nknights,\"a,, b\"\nnobody,"},
      {"hero_levels", "level,xpRequired\n1,0\n2,12345678901"},
      {"dynamic_loottables", "id,original_loot_table,timespan\n1,chest,may\n2,box,june\n3,chest,july"},
  });
  EXPECT_EQ(data->effectsData["rankDamageMod"], 12.5f);
  EXPECT_EQ(data->effectsData["nothing"], 0);
  EXPECT_THROW(data->effectsData["unknown"], KeyError);
  EXPECT_EQ(data->equipmentMaxLevelForStarsData,
            (std::map<std::int32_t, std::int32_t>{
                {1, 3}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}, {9, 0}, {10, 0}}));
  EXPECT_EQ(data->equipmentMaxLevelOverride["ring"], (std::vector<std::int32_t>{10, 20}));
  EXPECT_EQ(data->RANK_VERSION, 3);
  EXPECT_EQ(data->heroGroups["knights"], (std::vector<std::string>{"a", " b"}));
  EXPECT_FALSE(data->heroGroups.Has("nobody"));
  EXPECT_EQ(data->heroLevelXPRequired["2"], 12345678901);
  EXPECT_EQ(data->dynamicLootTableData["chest"][1].Timespan, "july");
  EXPECT_EQ(data->SUPERCRIT_CHANCE, 0.1f);
  EXPECT_EQ(data->autoplaySettings.at(AutoplaySpeedSettings::Fastest).mult, 3);
}

}  // namespace
}  // namespace corvane

/*
 * Checks the values GameData derives from its tables and the messages it gives for faulty ones.
 * The first test builds the data from a few short tables and looks at the results. The second
 * constructs GameData from a source, a function that returns the content for a file name, and
 * compares the text of the error.
 */
#include "gamedata/GameData.h"

#include <gtest/gtest.h>

#include "gamedata/GameDatabase.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(GameData, DerivesValuesFromItsTables) {
  const LogLines log;
  const GameData::Share data = SmallGameData({
      {"effects", "key,value\nrankDamageMod,12.5\nnothing,"},
      {"equipment_levels", "key\n1_1\n1_2\n1_3\n1_5\n3_2"},
      {"game_defs", R"({"max_equipment_levels": {"ring": [10, 20]}, "rankup_version": 3})"},
      {"hero_groups", "key,heroes\nknights,\"a,, b\"\nnobody,"},
      {"hero_levels", "level,xpRequired\n1,0\n2,12345678901"},
      {"quests", "questKey,questQuantity\nwin,3"},
      {"dynamic_loottables", "id,original_loot_table,timespan\n1,chest,may\n2,box,june\n3,chest,july"},
  });
  EXPECT_EQ(data->effectsData["rankDamageMod"], 12.5f);
  EXPECT_EQ(data->effectsData["nothing"], 0);
  EXPECT_THROW(data->effectsData["unknown"], KeyError);
  // The keys are stars and level, and the levels count only while they follow each other from 1.
  // Stars 1 have 1, 2, 3 and 5, which gives 3; stars 3 have only level 2, which gives 0. Stars
  // without rows are present with 0.
  EXPECT_EQ(data->equipmentMaxLevelForStarsData,
            (std::map<std::int32_t, std::int32_t>{
                {1, 3}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}, {9, 0}, {10, 0}}));
  EXPECT_EQ(data->equipmentMaxLevelOverride["ring"], (std::vector<std::int32_t>{10, 20}));
  EXPECT_EQ(data->RANK_VERSION, 3);
  // Empty parts are dropped but spaces are kept. A group with no heroes left, such as nobody, is
  // not stored at all.
  EXPECT_EQ(data->heroGroups["knights"], (std::vector<std::string>{"a", " b"}));
  EXPECT_FALSE(data->heroGroups.Has("nobody"));
  // This number does not fit into 32 bits.
  EXPECT_EQ(data->heroLevelXPRequired["2"], 12345678901);
  // Rows with the same original table are gathered in file order, so chest has may at 0 and july
  // at 1.
  EXPECT_EQ(data->dynamicLootTableData["chest"][1].Timespan, "july");
  EXPECT_EQ(data->database->FindQuest("win")->questQuantity, 3);
  EXPECT_EQ(data->SUPERCRIT_CHANCE, 0.1f);
  EXPECT_EQ(data->autoplaySettings.at(AutoplaySpeedSettings::Fastest).mult, 3);
}

TEST(GameData, ErrorsNameTheFileAndTheFault) {
  // Returns "nothing" if the data can be built. Only FormatError is caught, so an error of another
  // type fails the test.
  const auto fault = [](const GameData::Source& source) -> std::string {
    try {
      GameData data(source);
      return "nothing";
    } catch (const FormatError& error) {
      return error.what();
    }
  };
  const std::string noHeal = "setKey,setBonusVar3\nsupercrit,200\ndodge,1\nancientblock,1";
  const std::pair<Texts, std::string> cases[] = {
      {{}, "nothing"},
      {{{"heroes", "heroKey,natStars\nsquire,1\n,2"}}, "heroes, line 3: the first cell is empty."},
      {{{"heroes", "heroKey,heroType\nsquire,cook"}},
       "heroes, row 'squire', column 'heroType': 'cook' is not a type of hero."},
      {{{"effects", "key,value\na,1\nb,1x"}}, "effects, row 'b', column 'value': '1x' is not a number."},
      {{{"hero_levels", "level,xpRequired\n1,1.5"}},
       "hero_levels, row '1', column 'xpRequired': '1.5' is not an integer in range."},
      {{{"zones", "zoneKey"}}, "zones: there must be at least one row."},
      {{{"equipment_sets", noHeal}}, "equipment_sets: there must be a row 'heal'."},
      {{{"game_defs", R"({"max_equipment_levels": {"ring": [1, "x"]}})"}},
       "game_defs: JSON property 'ring': the text 'x' cannot be read as an integer."},
  };
  const LogLines log;
  for (const auto& [files, expected] : cases) EXPECT_EQ(fault(SmallGameFiles(files)), expected);

  const GameData::Source good = SmallGameFiles();
  // Replaces the content of one file and takes the others from good, so the fault can only come
  // from that file.
  const auto with = [&](std::string_view changed, std::function<AssetData()> read) {
    return fault([=](std::string_view name) { return name == changed ? read() : good(name); });
  };
  EXPECT_EQ(with("mines", [] { return AssetData(); }), "The game data has no file 'mines'.");
  EXPECT_EQ(with("mines", []() -> AssetData { throw FormatError("'mines' is damaged"); }), "'mines' is damaged");
  // Only the prefix of 11 characters is compared, because the rest is the JSON parser's account of
  // a table that is not JSON.
  EXPECT_EQ(with("game_defs", [&] { return good("heroes"); }).substr(0, 11), "game_defs: ");
  EXPECT_TRUE(log.Contain("Failed to load csv file"));
}

}  // namespace
}  // namespace corvane

/*
 * Checks level limits, upgrade prices and unequip prices against one small price list that serves
 * as both the equipment and the jewel table. Rows are keyed by stars and level, with separate rows
 * for crowns, and the settings can lower the limit for a kind of item. The fixture installs this
 * data before each test, and the tests only read it.
 */
#include "gamedata/ItemLevels.h"

#include <gtest/gtest.h>

#include "support/SmallGameData.h"

namespace corvane {
namespace {

using Jewel = QxEquipment_JewelType;

class ItemLevelsTest : public testing::Test {
 protected:
  ItemLevelsTest() {
    const std::string levels =
        "key,soft_currencyRequired,artifact_xp_required,crown_currency_required,unequipPrice\n"
        "5_1,0,,,125\n5_2,125,7,2,200\n5_3,135,,3,300\n5_4,1000,,4,x\ncrown_5_1,,,,10\ncrown_5_2,,,40,20\n";
    GameData::SetCurrent(SmallGameData(
        {{"equipment_levels", levels},
         {"jewel_levels", levels},
         {"game_defs", R"({"max_equipment_levels": {"crown": [1, 1, 1, 1, 2], "Speed": [1, 1, 1, 1, 3]}})"}}));
  }
};

TEST_F(ItemLevelsTest, HighestLevelsDependOnStarsAndKind) {
  // Four rows start with '5_', so a ring reaches 4. The crown's limit is the fifth number of its
  // list, one for each count of stars; six stars have no entry and give 0.
  EXPECT_EQ(getMaxLevelForEquipmentOfStars(5, QxEquipment_SlotType::ring), 4);
  EXPECT_EQ(getMaxLevelForEquipmentOfStars(5, QxEquipment_SlotType::crown), 2);
  EXPECT_EQ(getMaxLevelForEquipmentOfStars(6, QxEquipment_SlotType::crown), 0);
  EXPECT_EQ(getMaxLevelForJewelOfStars(5, Jewel::Power), 4);
  EXPECT_EQ(getMaxLevelForJewelOfStars(5, Jewel::Speed), 3);
  EXPECT_THROW(getMaxLevelForJewelOfStars(0, Jewel::Power), KeyError);
}

TEST_F(ItemLevelsTest, UpgradesCostTheSumOfTheirLevels) {
  EXPECT_EQ(getUpgradeCostForEquipment(5, 1, 2, false, false, 0), 125);
  // The price of a step stands in the row of the level it reaches: 125 + 135 + 1000 = 1260. Levels
  // past the last row add nothing.
  EXPECT_EQ(getUpgradeCostForEquipment(5, 1, 100, false, false, 0), 1260);
  EXPECT_EQ(getUpgradeCostForEquipment(5, 3, 3, false, false, 0), 0);
  EXPECT_EQ(getUpgradeCostForEquipment(5, 4, 5, false, false, 0), 0);
  // The flags choose the column: artifact experience costs 7 + 0 here, and the crown rows cost 40.
  EXPECT_EQ(getUpgradeCostForEquipment(5, 1, 3, true, false, 0), 7);
  EXPECT_EQ(getUpgradeCostForEquipment(5, 1, 3, true, true, 0), 40);
  EXPECT_EQ(getUpgradeCostForJewel(5, 1, 3, Jewel::Ability, 0), 5);
  // Row '5_4' has a price of 4, but the limit for Speed is 3, so the step is not counted.
  EXPECT_EQ(getUpgradeCostForJewel(5, 3, 4, Jewel::Speed, 0), 0);
  // Halves are rounded to even at each level: 62.5 and 67.5.
  EXPECT_EQ(getUpgradeCostForEquipment(5, 1, 2, false, false, 0.5f), 62);
  EXPECT_EQ(getUpgradeCostForJewel(5, 1, 3, Jewel::Power, 0.5f), 62 + 68);
}

TEST_F(ItemLevelsTest, UnequippingCostsThePriceOfTheLevel) {
  EXPECT_EQ(getUnequipCostForEquipment(5, 1, false, 0.5f), 62);  // rounded down
  EXPECT_EQ(getUnequipCostForEquipment(5, 2, true, 0), 20);
  // A discount above 1 would make the price negative, 200 * (1 - 1.5) = -100; it stops at 0.
  EXPECT_EQ(getUnequipCostForJewel(5, 2, 1.5f), 0);
  // A price that is not a number and a level without a row fail with different exceptions.
  EXPECT_THROW(getUnequipCostForJewel(5, 4, 0), FormatError);
  EXPECT_THROW(getUnequipCostForJewel(5, 5, 0), KeyError);
}

}  // namespace
}  // namespace corvane

/*
 * Sorts four jewels with the comparison used for best-first lists and checks the resulting order.
 */
#include "features/inventory/BestFirst.h"

#include <gtest/gtest.h>

#include "gamedata/GameData.h"
#include "protocol/item.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

// Makes a jewel of level 1. The jewel_levels table in the test is keyed by stars and level, so it
// has a row such as 3_1 for each star count used here.
std::shared_ptr<Jewel> Of(QxEquipment_JewelType type, std::int32_t stars, QxEquipment_StatType stat) {
  QxItem_JewelItem record;
  record.jewelType = type;
  record.stars = stars;
  record.level = 1;
  record.primaryStat = stat;
  return std::make_shared<Jewel>(record);
}

TEST(BestFirst, JewelsAreSortedByTypeThenStarsThenFlatBeforePercent) {
  GameData::SetCurrent(SmallGameData({{"jewel_levels",
                                       "starsAndLevel,hpFlat,hpPercent,powerFlat,ampPercent\n"
                                       "1_1,1,1,1,1\n3_1,1,1,1,1\n6_1,1,1,1,1"}}));
  using Type = QxEquipment_JewelType;
  using Stat = QxEquipment_StatType;
  const auto amp = Of(Type::Amp, 1, Stat::ampPercent), part = Of(Type::HP, 3, Stat::hpPercent),
             flat = Of(Type::HP, 3, Stat::hpFlat), power = Of(Type::Power, 6, Stat::powerFlat);
  std::vector<std::shared_ptr<Jewel>> jewels{power, part, flat, amp};
  std::ranges::sort(jewels, JewelList_SortByBest());
  // Type outranks stars: amp leads with 1 star and power is last with 6. The two HP jewels tie on
  // stars, so flat precedes percent.
  EXPECT_EQ(jewels, (std::vector{amp, flat, part, power}));
  GameData::SetCurrent(nullptr);
}

}  // namespace
}  // namespace corvane

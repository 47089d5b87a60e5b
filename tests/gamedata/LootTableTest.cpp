#include "gamedata/LootTable.h"

#include <gtest/gtest.h>

#include "foundation/Random.h"

namespace corvane {
namespace {

const LootTable table(JsonObject::Parse(R"({"failureChance": "0.25", "rewards": [
    {"drop_chance": 0.25, "hero_key": "knight"},
    {"drop_chance": "0.5", "hero_key": "mage", "currency_amount": "3"},
    {"drop_chance": 0.25, "currency_key": "gold"}]})"));
const std::vector<std::string> mage = {"mage"};

/// Returns how many sixteenths of 16000 rolls give each reward. The last number is for no reward.
template <class Roll>
std::vector<int> Shares(Roll&& roll) {
  std::vector<int> counts(4);
  Random::Seed(7);
  for (int i = 0; i < 16000; ++i) {
    const LootTableItem* item = roll();
    ++counts[item ? static_cast<std::size_t>(item - table.rewards().data()) : 3];
  }
  for (int& count : counts) count = (count + 500) / 1000;
  return counts;
}

TEST(LootTable, RollsByWeight) {
  using Parts = std::vector<int>;
  // The chance of failure is taken from the first rewards.
  EXPECT_EQ(Shares([] { return table.rollLootTableOrNil(); }), (Parts{4, 8, 0, 4}));
  EXPECT_EQ(Shares([] { return table.rollLootTableOrNilWithOmissions(mage, "hero_key"); }), (Parts{8, 0, 0, 8}));
  EXPECT_EQ(Shares([] { return table.rollLootTableOrNilWithinKeySet(mage, "hero_key"); }), (Parts{0, 11, 0, 5}));
  EXPECT_EQ(Shares([] { return table.rollLootTableOrNilWithinKeySet({}, "hero_key"); }), (Parts{0, 0, 0, 16}));
  // The weights are 1, 10 and 1 of 12, and one of them goes to failure.
  EXPECT_EQ(Shares([] { return table.rollLootTableOrNilWithOmissions({}, mage, 1, "hero_key"); }),
            (Parts{1, 13, 0, 1}));
}

TEST(LootTable, ReadsItsRewards) {
  const LootTableItem& item = table.rewards()[1];
  EXPECT_EQ(item.itemDefinition.heroKey, "mage");
  EXPECT_EQ(item.itemDefinition.quantity, 3);
  EXPECT_EQ(item.ToString(), "LootTableItem  drop_chance(0.5) hero_key(mage) currency_amount(3)");
  EXPECT_EQ(table.rewards()[0].itemDefinition.quantity, 1);
  EXPECT_THROW(LootTable(JsonObject::Parse("{}")), KeyError);
  EXPECT_THROW(LootTable(JsonObject::Parse(R"({"rewards": [{}]})")), KeyError);
}

}  // namespace
}  // namespace corvane

/*
 * Tests equipment, jewels and buildings, mostly against small tables whose round numbers make the
 * expected values easy to derive. Items take their stats, scores and prices from the current
 * GameData by stars and level, so a test that checks numbers installs its tables first and builds
 * the items afterwards. Piece gives a server record that the tests alter before they make
 * Equipment from it.
 */
#include "Player.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/EquipmentSorter.h"
#include "account/items/Jewel.h"
#include "battle/units/StatSums.h"
#include "foundation/Json.h"
#include "protocol/MessageJson.h"

namespace corvane {
namespace {

using Slot = QxEquipment_SlotType;
using Stat = QxEquipment_StatType;

class ItemsTest : public PlayerTest {
 protected:
  /// Tables with round numbers.
  static void UseSmallTables(const std::string& defs = "{}") {
    // Both level tables share these columns. Their keys are stars_level, as in 6_10, and a crown
    // has rows of its own.
    const std::string columns =
        "starsAndLevel,hpFlat,powerPercent,critPercent,powerScore,sellPrice,crown_currency_sellPrice";
    GameData::SetCurrent(SmallGameData({
        {"game_defs", defs},
        {"equipment_levels",
         columns + "\n6_10,300,15,15,7,100,1\ncrown_6_10,600,30,30,9,200,3\n6_25,500,20,20,8,100,1"},
        {"equipment_rarity", "rarityKey,sellPriceMod\nNormal,1\nRare,1.25"},
        {"equipment_artifact_stats",
         "statKey,statIncreaseAtMaxLevel,levelsPerStep,statIncreasePerStep6\nhpFlat,40,10,1.5"},
        {"jewel_levels", columns + "\n4_1,20,2,3,2,10,5\n4_2,24,3,4,3,12,6"},
        {"jewels", "jewelKey,title\ndiamond,jewel_diamond"},
    }));
  }
  static QxItem_EquipmentItem Piece(Stat stat, Slot slot = Slot::helm) {
    QxItem_EquipmentItem piece;
    piece.type = QxItem_InventoryType::Equipment;
    piece.uniqueID = Key(7);
    piece.quantity = 1;
    piece.stars = 6;
    piece.level = 10;
    piece.slotType = slot;
    piece.statType = stat;
    piece.setType = QxEquipment_SetType::power;
    return piece;
  }
  static std::string PriceOf(const InventoryItem& item) {
    std::string price;
    for (const auto& [key, amount] : item.getSellPrice()) price += std::to_string(amount) + ' ' + key + ' ';
    return price;
  }
};

// The helm's row 6_10 gives 300 HP, and its jewel's row 4_1 gives 3 percent, which becomes 0.03.
// The crown reads crown_6_10, so its power share is 0.3 and not 0.15. The empty jewel slot and the
// ability stat have to pass without changing these sums. The score is 7 for the helm and 2 for its
// jewel.
TEST_F(ItemsTest, EquipmentAddsItsStatAndThoseOfItsJewels) {
  UseSmallTables();
  StatSums sums;
  Equipment helm(Piece(Stat::hpFlat));
  helm.jewelSlots.push_back({QxEquipment_JewelType::Crit, Jewel::FromJewelKey("diamond", 4)});
  helm.jewelSlots.push_back({QxEquipment_JewelType::Crit, nullptr});
  helm.AddStats(sums);
  Equipment(Piece(Stat::powerPercent, Slot::crown)).AddStats(sums);
  Equipment(Piece(Stat::ability, Slot::crown)).AddStats(sums);
  EXPECT_EQ(sums[StatType::HP].add, 300);
  EXPECT_FLOAT_EQ(sums[StatType::Crit].add, 0.03f);
  EXPECT_FLOAT_EQ(sums[StatType::Power].share, 0.3f);
  EXPECT_EQ(helm.getPowerScore(), 9);
}

TEST_F(ItemsTest, ArtifactsGainStatsAtTheirHighestLevelOrInSteps) {
  QxItem_EquipmentItem artifact = Piece(Stat::hpFlat);
  artifact.artifactKey = "artifact";
  artifact.level = 25;
  UseSmallTables(R"({"use_artifact_max_bonus": false})");
  // Row 6_25 gives 500, and 25 levels hold two full steps of 10, each worth 1.5, so 3 are added.
  EXPECT_EQ(Equipment(artifact).primaryStat.data, 503);
  UseSmallTables(R"({"max_equipment_levels": {"helm": [1, 1, 1, 1, 1, 25]}})");
  // The sixth entry of the list is for 6 stars. Level 25 reaches it, so the whole 40 is added
  // instead of the steps.
  EXPECT_EQ(Equipment(artifact).primaryStat.data, 540);
  artifact.level = 10;
  // Below the highest level this mode adds nothing, not even the 1.5 of the first full step.
  EXPECT_EQ(Equipment(artifact).primaryStat.data, 300);
}

TEST_F(ItemsTest, EquipmentIsSortedByTheChosenProperty) {
  UseSmallTables();
  const auto piece = [this](std::int32_t stars, std::int32_t level, QxEquipment_SetType set, Stat stat) {
    QxItem_EquipmentItem record = Piece(stat);
    record.stars = stars;
    record.level = level;
    record.setType = set;
    return std::make_shared<Equipment>(record);
  };
  using Set = QxEquipment_SetType;
  // The map is ordered by pointer, so the pieces start in no fixed order. The sort is not stable
  // either, so the sorter itself must settle ties to give a repeatable text.
  const std::map<std::shared_ptr<Equipment>, char> names = {{piece(5, 12, Set::power, Stat::hpFlat), 'a'},
                                                            {piece(6, 1, Set::armor, Stat::powerFlat), 'b'},
                                                            {piece(6, 1, Set::power, Stat::critPercent), 'c'},
                                                            {piece(6, 9, Set::hp, Stat::hpFlat), 'd'}};
  const auto order = [&](EquipmentSorter sorter) {
    std::vector<std::shared_ptr<Equipment>> pieces;
    for (const auto& [its, name] : names) pieces.push_back(its);
    std::ranges::sort(pieces, sorter);
    std::string text;
    for (const auto& its : pieces) text += names.at(its);
    return text;
  };
  // Pieces b and c tie on stars and level, and the set decides: power comes before armor. The
  // factor -1 below reverses such ties as well.
  EXPECT_EQ(order({EquipmentSorter::SortByStars}), "dcba");
  EXPECT_EQ(order({EquipmentSorter::SortByStars, -1}), "abcd");
  EXPECT_EQ(order({EquipmentSorter::SortByLevel}), "adcb");
  EXPECT_EQ(order({EquipmentSorter::SortBySet}), "cabd");
  EXPECT_EQ(order({EquipmentSorter::SortByStat}), "bdac");
}

TEST_F(ItemsTest, SellPricesIncludeRarityAndJewels) {
  UseSmallTables();
  QxItem_EquipmentItem record = Piece(Stat::hpFlat);
  record.rarity = QxEquipment_Rarity::Rare;
  Equipment helm(record);
  for (const char* shape : {"diamond", "diamond", "crown"})
    helm.jewelSlots.push_back({QxEquipment_JewelType::Crit, Jewel::FromJewelKey(shape, 4)});
  // The rarity factor applies to the piece alone: 100 * 1.25 + 2 * 10 is 145. The crown jewel is
  // paid in the other currency with 5.
  EXPECT_EQ(PriceOf(helm), "145 soft_currency 5 crown_currency ");
  EXPECT_EQ(PriceOf(Equipment(Piece(Stat::hpFlat, Slot::crown))), "3 crown_currency ");
}

TEST_F(ItemsTest, UpdatesFromTheServerKeepTheKindOfStat) {
  UseSmallTables();
  const auto jewel = Jewel::FromJewelKey("diamond", 4);
  QxItem_JewelItem news;
  news.stars = 4;
  news.level = 2;
  news.equippedEquipmentID = Key(7);
  jewel->update(news);
  // The news sets no stat, so the jewel keeps critPercent and only takes the new value, the 4
  // percent of row 4_2.
  EXPECT_EQ(jewel->primaryStat.equipmentStatType, Stat::critPercent);
  EXPECT_FLOAT_EQ(jewel->primaryStat.data, 0.04f);
  EXPECT_TRUE(jewel->IsEquipped());

  Equipment helm(Piece(Stat::hpFlat));
  // The record claims another stat, but the helm keeps hpFlat and takes 500 from that column of
  // row 6_25.
  QxItem_EquipmentItem grown = Piece(Stat::powerPercent, Slot::boots);
  grown.level = 25;
  grown.jewelSlots.resize(2);
  grown.jewelSlots[1].jewelID = Key(8);
  // The record holds jewel IDs only, so this function turns them into jewels. A slot whose ID it
  // does not know stays empty.
  helm.update(grown, [&](const QxGukey& id) { return id == Key(8) ? jewel : nullptr; });
  EXPECT_EQ(helm.primaryStat.data, 500);
  ASSERT_EQ(helm.jewelSlots.size(), 2u);
  EXPECT_EQ(helm.jewelSlots[0].jewel, nullptr);
  EXPECT_EQ(helm.jewelSlots[1].jewel, jewel);
}

TEST_F(ItemsTest, EquipmentSurvivesItsStoredForm) {
  UseSmallTables();
  QxItem_EquipmentItem record = Piece(Stat::hpFlat);
  record.equippedHeroID = Key(3);
  Equipment helm(record);
  helm.jewelSlots.push_back({QxEquipment_JewelType::Crit, Jewel::FromJewelKey("diamond", 4)});
  helm.jewelSlots.push_back({QxEquipment_JewelType::HP, nullptr});
  const std::string text = helm.ToJson().ToJson();
  // Comparing the two texts covers the whole stored form, here with a wearer, a filled slot and an
  // empty one.
  EXPECT_EQ(Equipment::FactoryFromJson(JsonObject::Parse(text))->ToJson().ToJson(), text);
}

TEST_F(ItemsTest, NamesIncludeRaritySetAndSlot) {
  QxItem_EquipmentItem record = Piece(Stat::hpFlat);
  EXPECT_EQ(Equipment(record).name(), "equipment_displayname_power_helm");
  record.rarity = QxEquipment_Rarity::Rare;
  EXPECT_EQ(Equipment(record).name(), "equipment_rarity_displayname_rare equipment_displayname_power_helm");
  record.artifactKey = "artifact_inkwitch";
  // An artifact has its own name, with the set in brackets and no rarity before it, and its
  // picture drops the prefix artifact_.
  EXPECT_EQ(Equipment(record).name(), "equipment_displayname_artifact_inkwitch (equipment_set_displayname_power)");
  EXPECT_EQ(Equipment(record).GetImageName(), "inkwitch_power");
}

TEST_F(ItemsTest, AreCreatedFromJson) {
  QxItem_JewelItem record;
  record.type = QxItem_InventoryType::Jewel;
  record.jewelType = QxEquipment_JewelType::Crit;
  record.primaryStat = Stat::critPercent;
  record.stars = 4;
  record.level = 2;
  record.uniqueID = Key(5);
  const auto jewel = std::dynamic_pointer_cast<Jewel>(InventoryItem::factory(WriteRecord(record)));
  ASSERT_TRUE(jewel);
  EXPECT_EQ(jewel->uniqueID, Key(5));
  EXPECT_EQ(jewel->stars, 4);
  EXPECT_EQ(InventoryItem::factory(JsonObject{{"type", "HeroInactive"}}), nullptr);
  EXPECT_THROW(InventoryItem::factory(JsonObject{{"type", "Boat"}}), ArgumentError);
}

TEST_F(ItemsTest, ABuildingOpensWhenAllConditionsAreMet) {
  const struct {
    const char* conditions;
    bool isLocked;
    const char* fault;
  } cases[] = {
      {"", false, ""},
      {"MinAccountLevel 2", false, ""},
      {"MinAccountLevel 3", true, ""},
      {"MinAccountLevel 2,MinAccountLevel 3", true, ""},
      {"MinAccountLevel x", true, "invalid number format for MinAccountLevel condition"},
      {"MinAccountLevel", true, "invalid format for MinAccountLevel condition, must have 2 elements"},
      {"MinAccountLevel 1, MinAccountLevel 1", true, "invalid building condition"},
  };
  for (const auto& its : cases) {
    // Level 2 needs 0 experience, so the new account already has level 2. The conditions are
    // quoted because they may contain commas.
    GameData::SetCurrent(SmallGameData(
        {{"player_account", "level,xpRequired\n1,0\n2,0\n3,50"},
         {"building_levels", "levelKey,conditions\nforge_0,\nforge_1,\"" + std::string(its.conditions) + '"'}}));
    session->account = std::make_unique<ClientAccountData>(Key(1));
    QxItem_BuildingItem forge;
    forge.buildingKey = "forge";
    const LogLines faults;
    // The forge has level 0, and the conditions of forge_1, the level it would reach next, decide.
    // At level 1 there is no further row, so nothing can lock it.
    EXPECT_EQ(Building(forge).IsLocked(), its.isLocked) << its.conditions;
    EXPECT_TRUE(faults.Contain(its.fault)) << its.conditions;
    forge.level = 1;
    EXPECT_FALSE(Building(forge).IsLocked());
    EXPECT_TRUE(Building(forge).IsMaxLevel());
  }
}

}  // namespace
}  // namespace corvane

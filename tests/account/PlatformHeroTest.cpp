/*
 * Builds heroes from another player's record, in which the worn equipment and its jewels travel
 * beside the hero. Armed makes such a record, and characterFromPlatformItem has to join the parts
 * by their IDs: slot to helm, helm to jewel. One record is then altered step by step, so the
 * checks depend on their order.
 */
#include "Player.h"
#include "account/GlobalDataCache.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

using PlatformHeroTest = PlayerTest;

/// A hero of another player that wears a helm with a jewel.
QxItem_PlatformHeroItem Armed(const QxItem_HeroItem& hero) {
  QxItem_PlatformHeroItem item;
  item.type = QxItem_InventoryType::Hero;
  item.hero = hero;
  QxEquipment_EquipmentSlot& slot = item.hero.equippedSlots.emplace_back();
  slot.itemID = Key(20);
  slot.slotType = QxEquipment_SlotType::helm;
  QxItem_PlatformEquipmentItem& helm = item.equippedEquipment.emplace_back();
  helm.equipment.uniqueID = Key(20);
  helm.equipment.slotType = QxEquipment_SlotType::helm;
  helm.equipment.stars = helm.equipment.level = 1;
  helm.equipment.statType = QxEquipment_StatType::hpFlat;
  helm.equipment.jewelSlots.emplace_back().jewelID = Key(30);
  QxItem_JewelItem& jewel = helm.equippedJewels.emplace_back();
  jewel.uniqueID = Key(30);
  jewel.stars = jewel.level = 1;
  jewel.primaryStat = QxEquipment_StatType::hpFlat;
  return item;
}

TEST_F(PlatformHeroTest, ComesWithItsEquipment) {
  QxItem_PlatformHeroItem item = Armed(Hero(10));
  const auto hero = GlobalDataCache::characterFromPlatformItem(item, false);
  ASSERT_TRUE(hero && hero->HasLoadedEquipment());
  const auto helm = hero->getEquipmentInSlot(QxEquipment_SlotType::helm);
  ASSERT_TRUE(helm && helm->jewelSlots[0].jewel);
  EXPECT_GT(hero->getStatValue(StatType::HP), Character::fromInventoryItem(Hero(10))->getStatValue(StatType::HP));
  // Health starts full, with the bonus of the equipment included.
  EXPECT_EQ(hero->HP(), hero->getStatValue(StatType::HP));
  EXPECT_EQ(hero->uniqueID, Key(10));
  // Another player's equipment must not enter the local account.
  EXPECT_FALSE(account().getEquipmentByID(Key(20)));

  item.equippedEquipment.push_back(item.equippedEquipment[0]);
  // With true the hero gets another ID. The helm that is listed twice is worn once, and the repeat
  // is logged.
  const auto copy = GlobalDataCache::characterFromPlatformItem(item, true);
  EXPECT_NE(copy->uniqueID, Key(10));
  EXPECT_EQ(copy->GetEquipment().size(), 1u);
  EXPECT_TRUE(log.Contain("duplicate equipment ID in platform character"));

  // The hero still names Key(20) in its slot, but the helm is no longer supplied, so its equipment
  // counts as not loaded.
  item.equippedEquipment.clear();
  EXPECT_FALSE(GlobalDataCache::characterFromPlatformItem(item, false)->HasLoadedEquipment());
  item.type = QxItem_InventoryType::Unknown;
  EXPECT_FALSE(GlobalDataCache::characterFromPlatformItem(item, false));
}

}  // namespace
}  // namespace corvane

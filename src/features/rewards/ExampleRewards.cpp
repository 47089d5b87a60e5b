#include "features/rewards/ExampleRewards.h"

#include "protocol/currency.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/item.h"

namespace corvane {

QxReward_RewardDefinition ExampleRewards() {
  QxReward_RewardDefinition rewards;
  const auto pair = [&](const char* key, std::int64_t amount) {
    QxCurrency_Pair& added = rewards.currencyAwarded.emplace_back();
    added.currencyKey = key;
    added.currencyAmount = amount;
  };
  pair("soft_currency", 2500);
  pair("hard_currency", 20);
  QxItem_HeroItem& hero = rewards.heroRewards.emplace_back();
  hero.type = QxItem_InventoryType::Hero;
  hero.heroKey = "knight_fire";
  hero.stars = 4;
  QxItem_EquipmentItem& piece = rewards.equipmentRewards.emplace_back();
  piece.type = QxItem_InventoryType::Equipment;
  piece.equipmentKey = "power_weapon";
  piece.slotType = QxEquipment_SlotType::weapon;
  piece.setType = QxEquipment_SetType::power;
  piece.stars = 6;  // has a long price
  piece.level = 1;
  return rewards;
}

}  // namespace corvane

#include "realm/game/Storage.h"

#include <algorithm>

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

constexpr std::pair<const char*, Table GameData::*> storages[] = {
    {"HeroRegular", &GameData::heroRegularInventoryData},
    {"HeroShadowEthereal", &GameData::heroShadowEtherealInventoryData},
    {"HeroRegularInactive", &GameData::heroRegularInactiveInventoryData},
    {"HeroShadowEtherealInactive", &GameData::heroShadowEtherealInactiveInventoryData},
    {"Equipment", &GameData::equipmentInventoryData},
    {"Jewel", &GameData::jewelInventoryData}};

}  // namespace

QxInventory_InventoryDataMessage Capacities(const Player& player) {
  QxInventory_InventoryDataMessage message;
  for (const auto& [type, table] : storages) {
    auto& level = message.inventoryData.levels.emplace_back();
    level.itemType = type;
    const auto bought = player.storageLevels.find(type);
    level.inventoryLevel = player.capacity + (bought == player.storageLevels.end() ? 0 : bought->second);
    level.inventoryHardLimit = -1;
  }
  return message;
}

bool HasRoomForEquipment(const Player& player, std::size_t added) {
  const auto bought = player.storageLevels.find("Equipment");
  const std::int32_t reached = player.capacity + (bought == player.storageLevels.end() ? 0 : bought->second);
  std::int64_t room = 0;
  for (const Row level : player.Data().equipmentInventoryData)
    if (level.GetOr("inventoryLevel", 0) <= reached) room += level.GetOr("addedCapacity", 0);
  const auto lying =
      std::ranges::count_if(player.equipment, [](const auto& piece) { return piece.equippedHeroID.IsEmpty(); });
  return lying + static_cast<std::int64_t>(added) <= room;
}

std::int32_t* StorageSoldBy(Player& player, std::string_view offer) {
  for (const auto& [type, table] : storages) {
    std::int32_t& bought = player.storageLevels[type];
    for (const Row level : player.Data().*table) {
      const std::string offers = level.GetOr("upgradeCostOffers", "");
      if (std::ranges::count(Split(offers, ','), offer) == 0) continue;
      if (level.GetOr("inventoryLevel", 0) != player.capacity + bought) throw Refusal("label_error");
      return &bought;
    }
  }
  return nullptr;
}

}  // namespace corvane::realm

#include "realm/game/Storage.h"

#include <algorithm>

#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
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

std::int64_t RoomIn(const Player& player, const char* type, Table GameData::*steps, QxAccount_PerkType perk) {
  const auto bought = player.storageLevels.find(type);
  const std::int32_t reached = player.capacity + (bought == player.storageLevels.end() ? 0 : bought->second);
  auto room = static_cast<std::int64_t>(player.Perk(perk));
  for (const Row level : player.Data().*steps)
    if (level.GetOr("inventoryLevel", 0) <= reached) room += level.GetOr("addedCapacity", 0);
  return room;
}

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

bool HasRoomForHeroes(const Player& player, const std::vector<QxGukey>& coming, bool active) {
  using enum QxAccount_PerkType;
  const struct {
    bool isActive, ofSpirits;
    const char* type;
    Table GameData::*steps;
    QxAccount_PerkType perk;
  } places[] = {
      {true, false, "HeroRegular", &GameData::heroRegularInventoryData, MaxHerosIncrease},
      {true, true, "HeroShadowEthereal", &GameData::heroShadowEtherealInventoryData, MaxShadowEtherealHerosIncrease},
      {false, false, "HeroRegularInactive", &GameData::heroRegularInactiveInventoryData, MaxHeroReservesIncrease},
      {false, true, "HeroShadowEtherealInactive", &GameData::heroShadowEtherealInactiveInventoryData,
       MaxShadowEtherealHeroReservesIncrease}};
  return std::ranges::all_of(places, [&](const auto& place) {
    if (place.isActive != active) return true;
    std::int64_t count = 0;
    bool grows = false;
    for (const QxItem_HeroItem& hero : player.heroes) {
      const HeroData* kind = player.Data().heroData.Find(hero.heroKey);
      const ElementType element = kind ? kind->element : ElementType::None;
      if ((element == ElementType::Shadow || element == ElementType::Ethereal) != place.ofSpirits) continue;
      const bool comes = hero.isActive != active && std::ranges::count(coming, hero.uniqueID) > 0;
      count += comes || hero.isActive == active;
      grows = grows || comes;
    }
    return !grows || count <= RoomIn(player, place.type, place.steps, place.perk);
  });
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

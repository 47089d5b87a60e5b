/*
 * Works out how many items of each kind the player can store and whether more storage can be
 * bought. Set takes over the purchased level and hard limit of each type from the server's record.
 * The other methods combine these with a static table that links a type to its game data steps,
 * its perk, its item counter and its texts. RoomFor brings everything together into one answer.
 * Types without a row in the static table count as unlimited.
 */
#include "account/InventoryData.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/account.h"
#include "protocol/inventory.h"

namespace corvane {
namespace {

using Type = QxItem_InventoryType;
using Perk = QxAccount_PerkType;

/// A kind of item with limited storage.
struct Storage {
  Type type;
  // Pointers to members, so the rows can be constants while the table and count are read from the
  // current game data and account at each call.
  Table GameData::*steps;  // one row per purchasable step; the first one is the initial storage
  Perk perk;               // adds storage
  std::int32_t (ClientAccountData::*count)() const;
  std::string_view fullTitle, fullMessage;
};

constexpr Storage storages[] = {
    {Type::HeroRegular, &GameData::heroRegularInventoryData, Perk::MaxHerosIncrease,
     &ClientAccountData::getRegularHeroesCount, "hero_inventory_full_title", "hero_inventory_full_message"},
    {Type::HeroShadowEthereal, &GameData::heroShadowEtherealInventoryData, Perk::MaxShadowEtherealHerosIncrease,
     &ClientAccountData::getEtherealShadowHeroesCount, "hero_inventory_full_title",
     "hero_shadow_inventory_full_message"},
    {Type::HeroRegularInactive, &GameData::heroRegularInactiveInventoryData, Perk::MaxHeroReservesIncrease,
     &ClientAccountData::getRegularInactiveHeroesCount, "inactive_hero_inventory_full_title",
     "inactive_hero_inventory_full_message"},
    {Type::HeroShadowEtherealInactive, &GameData::heroShadowEtherealInactiveInventoryData,
     Perk::MaxShadowEtherealHeroReservesIncrease, &ClientAccountData::getEtherealShadowInactiveHeroesCount,
     "inactive_hero_inventory_full_title", "inactive_hero_shadow_inventory_full_message"},
    {Type::Equipment, &GameData::equipmentInventoryData, Perk::Unknown, &ClientAccountData::getUnequippedEquipmentCount,
     "equipment_inventory_full_title", "equipment_inventory_full_message"},
    {Type::Jewel, &GameData::jewelInventoryData, Perk::Unknown, &ClientAccountData::getUnequippedJewelCount,
     "jewel_inventory_full_title", "jewel_inventory_full_message"},
};

/// Returns null for items with unlimited storage.
const Storage* FindStorage(Type type) {
  // These two types do not say whether regular or shadow and ethereal storage is meant, so there
  // is no single row for them.
  if (type == Type::Hero || type == Type::HeroInactive)
    throw ArgumentError("using invalid item type hero, use the new meta types!");
  const auto* found = std::ranges::find(storages, type, &Storage::type);
  return found == std::end(storages) ? nullptr : found;
}

}  // namespace

void InventoryData::Set(const QxInventory_InventoryData& record) {
  std::map<Type, Limits> limits;
  for (const QxInventory_InventoryLevelRecord& its : record.levels)
    limits[convertToEnum<Type>(its.itemType)] = {its.inventoryLevel, its.inventoryHardLimit};
  // Replaces all earlier limits at once. A type that is not in the new record becomes unlimited
  // again.
  limits_ = std::move(limits);
}

const InventoryData::Limits& InventoryData::LimitsOf(Type type) const {
  static constexpr Limits none;
  FindStorage(type);  // throws an error for plain heroes
  const auto found = limits_.find(type);
  // The reference can point into `limits_`, so it must not be kept across a call of Set.
  return found == limits_.end() ? none : found->second;
}

std::int32_t InventoryData::GetInventoryLevel(Type type) const { return LimitsOf(type).level; }
std::int32_t InventoryData::GetInventoryHardLimit(Type type) const { return LimitsOf(type).hardLimit; }

std::int32_t InventoryData::GetCurrentNumItems(Type type) const {
  const Storage* storage = FindStorage(type);
  return storage ? (account_.*storage->count)() : -1;
}

std::int32_t InventoryData::GetInventoryLimit(Type type) const {
  const Storage* storage = FindStorage(type);
  const std::int32_t level = GetInventoryLevel(type);
  if (!storage || level == UNLIMITED) return UNLIMITED;
  std::int32_t limit = TruncateToInt32(account_.perkManager.getPerkData(storage->perk));
  // Adds up all steps up to the purchased level, on top of the perk's bonus. With a bonus of 5 and
  // steps of 50, 10 and 10 for levels 0 to 2, level 1 gives 65. The rows must be in ascending
  // order of level, because the loop stops at the first higher one.
  for (const Row step : GameData::Current().*storage->steps) {
    if (step.GetOr("inventoryLevel", 0) > level) break;
    limit = SaturatingAdd(limit, step.GetOr("addedCapacity", 0));
  }
  return limit;
}

std::int32_t InventoryData::GetInventoryAddedCapacity(Type type) const {
  const Storage* storage = FindStorage(type);
  const std::int32_t level = GetInventoryLevel(type);
  // Also covers UNLIMITED, which is negative and would be a wrong index after the cast below.
  if (!storage || level < 0) return 0;
  const Table& steps = GameData::Current().*storage->steps;
  // Uses the level as a row index, so row n must describe level n. With three rows, level 1 reads
  // row 2, and level 2 has no next step.
  const auto next = static_cast<std::size_t>(level) + 1;
  return next < steps.Size() ? steps[next].GetOr("addedCapacity", 0) : 0;
}

std::vector<std::string> InventoryData::GetInventoryUpgradeOffers(Type type) const {
  const Storage* storage = FindStorage(type);
  const std::int32_t level = GetInventoryLevel(type);
  if (!storage || level < 0) return {};
  const Table& steps = GameData::Current().*storage->steps;
  if (static_cast<std::size_t>(level) >= steps.Size()) return {};
  // The offers for leaving a level are in the row of that level, whereas GetInventoryAddedCapacity
  // reads the row after it.
  const std::string offers = steps[static_cast<std::size_t>(level)].GetOr("upgradeCostOffers", "");
  const auto ids = Split(offers, ',');
  return {ids.begin(), ids.end()};
}

InventoryData::Room InventoryData::RoomFor(Type type, std::int32_t numNewItems) const {
  // The sum is made in 64 bits so that a large number of new items cannot overflow.
  const std::int64_t needed = std::int64_t{GetCurrentNumItems(type)} + numNewItems;
  const auto fits = [needed](std::int32_t limit) { return limit == UNLIMITED || needed <= limit; };
  // The hard limit comes first because no purchase can raise it. With 48 items and 5 new ones, 53
  // are needed: a hard limit of 52 means Full, even if a step is on sale.
  if (!fits(GetInventoryHardLimit(type))) return Room::Full;
  if (fits(GetInventoryLimit(type))) return Room::Enough;
  // Says only that another step exists, not that this one step is large enough for all the new
  // items.
  return CanAddInventoryCapacity(type) ? Room::CanBeBought : Room::Full;
}

std::string_view InventoryData::GetInventoryFullTitleStringID(Type type) {
  const Storage* storage = FindStorage(type);
  return storage ? storage->fullTitle : "";
}
std::string_view InventoryData::GetInventoryFullMessageStringID(Type type) {
  const Storage* storage = FindStorage(type);
  return storage ? storage->fullMessage : "";
}

}  // namespace corvane

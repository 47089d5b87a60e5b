#include <algorithm>
#include <unordered_map>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"

namespace corvane {
namespace {

template <class T>
using ByID = std::unordered_map<QxGukey, std::shared_ptr<T>>;

template <class T>
void AddOnce(ByID<T>& items, std::shared_ptr<T> item, const char* faultWhenTwice) {
  const QxGukey id = item->uniqueID;
  if (!items.try_emplace(id, std::move(item)).second)
    Logger::Error(faultWhenTwice, Logger::LocalAndRemote, {{"itemID", id.ToString()}});
}

template <class T>
std::shared_ptr<T> Find(const ByID<T>& items, const QxGukey& id) {
  const auto found = items.find(id);
  return found == items.end() ? nullptr : found->second;
}

}  // namespace

std::shared_ptr<Character> GlobalDataCache::characterFromPlatformItem(const QxItem_PlatformHeroItem& item,
                                                                      bool changeGukey) {
  if (item.type == QxItem_InventoryType::Unknown || item.hero.heroKey.empty()) return nullptr;
  ByID<Jewel> jewels;
  ByID<Equipment> equipment;
  for (const QxItem_PlatformEquipmentItem& piece : item.equippedEquipment) {
    for (const QxItem_JewelItem& jewel : piece.equippedJewels)
      AddOnce(jewels, std::make_shared<Jewel>(jewel), "duplicate jewels in platform character");
    const auto find = [&](const QxGukey& id) { return Find(jewels, id); };
    AddOnce(equipment, std::make_shared<Equipment>(piece.equipment, find),
            "duplicate equipment ID in platform character");
  }

  QxItem_HeroItem record = item.hero;
  const bool isComplete = std::ranges::all_of(record.equippedSlots, [&](const QxEquipment_EquipmentSlot& slot) {
    return slot.itemID.IsEmpty() || equipment.contains(slot.itemID);
  });
  // Otherwise the hero would load its equipment by key, although it is part of this record.
  if (isComplete) record.equippedSlots.clear();
  auto hero = Character::fromInventoryItem(record);
  if (!hero) return nullptr;
  for (const QxEquipment_EquipmentSlot& slot : item.hero.equippedSlots)
    if (auto piece = Find(equipment, slot.itemID)) hero->equipEquipment(std::move(piece), slot.slotType, false);
  if (!isComplete && !hero->NotOwnedByLocalPlayer())
    Logger::Warning("An QxItem_PlatformHeroItem is missing equipment in the equippedEquipment blob",
                    Logger::LocalAndRemote, {{"hero_gukey", hero->uniqueID.ToString()}});

  hero->InitializeStats();
  hero->ReloadAbilities();
  hero->SetCurrentHP(hero->getStatValue(StatType::HP));
  if (changeGukey) hero->uniqueID = QxGukey::NewRandom();
  return hero;
}

void GlobalDataCache::requestCharacter(const QxGukey& owner, const QxGukey& heroID, TapShieldType shield,
                                       std::function<void(std::shared_ptr<Character> hero)> callback) {
  QxHero_GetHeroForPlayerRequest request;
  request.playerGukey = owner;
  request.heroGukey = heroID;
  const auto take = [owner, heroID, callback = std::move(callback)](ResponseResult,
                                                                    const QxHero_GetHeroForPlayerResponse* response) {
    if (!response || !response->success) return callback(nullptr);
    const auto hero = characterFromPlatformItem(response->platformHero, false);
    if (hero) hero->SetOwnerGukey(owner), hero->uniqueID = heroID;
    callback(hero);
  };
  AskAcrossReconnects(LocalPlayer(), std::move(request), {.shield = shield}, take);
}

}  // namespace corvane

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/inventory.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

constexpr RequestOptions Quietly{.shield = TapShieldType::None};
constexpr RequestOptions Patiently{.shield = TapShieldType::Show, .timeout = 60};

/// The lists hold names between commas.
bool Holds(const std::string& list, std::string_view xmlName) {
  return list.find(',' + std::string(xmlName) + ',') != std::string::npos;
}
void Append(std::string& list, std::string_view xmlName) {
  if (list.empty()) list = ',';
  list.append(xmlName) += ',';
}

RequestOptions ShieldedWhen(bool somebodyWaits) {
  return {.shield = somebodyWaits ? TapShieldType::Show : TapShieldType::None};
}

}  // namespace

bool ClientAccountData::isHeroInCollection(std::string_view xmlName) const { return Holds(heroCollection_, xmlName); }
bool ClientAccountData::isHeroUnseen(std::string_view xmlName) const { return Holds(unseenHeroes_, xmlName); }

void ClientAccountData::addHeroToCollection(std::string_view xmlName, bool addToUnseenCollectionToo) {
  const std::string_view baseName = xmlName.ends_with("_a") ? xmlName.substr(0, xmlName.size() - 2) : xmlName;
  const HeroData* hero = GameData::Current().heroData.Find(baseName);
  if (!hero || !hero->isCollectible) return;
  Append(heroCollection_, xmlName);
  if (addToUnseenCollectionToo) Append(unseenHeroes_, xmlName);
}

void ClientAccountData::addPossibleHeroToCollection(std::string_view xmlName) {
  if (!isHeroInCollection(xmlName)) addHeroToCollection(xmlName, true);
}

void ClientAccountData::SetHeroSeen(const std::string& xmlName) {
  if (!isHeroUnseen(xmlName)) return;
  QxHero_SetHeroSeenRequest request;
  request.heroKey = xmlName;
  CommsManager::Instance().Request(std::move(request), Quietly,
                                   Bound(this, [this](ResponseResult, QxHero_SetHeroSeenResponse* response) {
                                     if (response && response->success)
                                       unseenHeroes_ = std::move(response->unseenHeroCollectionString);
                                   }));
}

void ClientAccountData::SyncHeroCollectionInfo(std::function<void(bool success)> callback) {
  const RequestOptions options = ShieldedWhen(callback != nullptr);
  CommsManager::Instance().Request(
      QxHero_GetHeroCollectionRequest(), options,
      Bound(this, [this, callback = std::move(callback)](ResponseResult, QxHero_GetHeroCollectionResponse* response) {
        const bool success = response && response->success;
        if (success) {
          heroCollection_ = std::move(response->heroCollectionString);
          unseenHeroes_ = std::move(response->unseenHeroCollectionString);
        }
        if (callback) callback(success);
      }));
}

void ClientAccountData::SearchForNewHeroCollectionHeroes(
    std::function<void(bool success, std::int32_t newHeroes)> callback) {
  const RequestOptions options = ShieldedWhen(callback != nullptr);
  CommsManager::Instance().Request(
      QxHero_SearchForNewHeroCollectionRequest(), options,
      Bound(this, [this, callback = std::move(callback)](ResponseResult,
                                                         QxHero_SearchForNewHeroCollectionResponse* response) {
        const bool success = response && response->success;
        if (success) heroCollection_ = std::move(response->heroCollectionString);
        if (callback) callback(success, success ? response->newHeroesFoundCount : 0);
      }));
}

engine::Routine ClientAccountData::LoadEquipmentOf(std::vector<QxGukey> heroIDs, std::function<void()> callback) {
  QxHero_LoadBarracksEquipmentRequest active;
  QxHero_LoadReserveBarracksEquipmentRequest inReserve;
  for (const QxGukey& id : heroIDs) {
    if (checkHeroIDExists(id)) active.heroIds.push_back(id);
    if (checkInactiveHeroIDExists(id)) inReserve.heroIds.push_back(id);
  }

  // They come in batches before the answers, in any order: pieces are made when all jewels are there for their sockets.
  // What is known already stays as it is.
  CommsManager& comms = CommsManager::Instance();
  const auto keep = [this](const auto& records, auto make) {
    for (const auto& record : records)
      if (!Owns(record.uniqueID)) Logger::Guard([&] { AddItem(make(record)); });
  };
  std::vector<QxItem_EquipmentItem> pieces;
  const Subscription jewelBatches = comms.AddServerMessageListener<QxEquipment_BatchJewelUpdateMessage>(
      [&](const auto& batch) { keep(batch.updatedJewelBatch, Jewel::fromInventoryItem); });
  const Subscription pieceBatches =
      comms.AddServerMessageListener<QxEquipment_BatchUpdateMessage>([&](const auto& batch) {
        pieces.insert(pieces.end(), batch.updatedEquipmentBatch.begin(), batch.updatedEquipmentBatch.end());
      });
  if (!active.heroIds.empty()) co_await comms.Request(std::move(active), Patiently);
  if (!inReserve.heroIds.empty()) co_await comms.Request(std::move(inReserve), Patiently);
  keep(pieces, Equipment::fromInventoryItem);
  if (callback) callback();
}

void ClientAccountData::LoadCharacterEquipment(const std::vector<QxGukey>& heroIDs, std::function<void()> callback) {
  engine::Run(LoadEquipmentOf(heroIDs, std::move(callback)), this);
}

engine::Routine ClientAccountData::LoadReserve(std::function<void()> callback) {
  CommsManager& comms = CommsManager::Instance();
  const Subscription heroes = comms.AddServerMessageListener<QxHero_BatchUpdateMessage>([this](const auto& batch) {
    for (const QxItem_HeroItem& record : batch.heros)
      if (!record.isActive && !FindAnyHero(record.uniqueID)) AddHero(record);
  });
  const auto reply = co_await comms.Request(QxHero_LoadReserveBarracksRequest(), Patiently);
  if (reply && reply->success) reserveBarracksLoaded_ = true;
  callback();
}

void ClientAccountData::forceReserveBarracksLoaded(std::function<void()> callback) {
  if (reserveBarracksLoaded_) return callback();
  engine::Run(LoadReserve(std::move(callback)), this);
}

void ClientAccountData::LoadInventoryInformation() {
  // What it asks for comes as a message of its own.
  CommsManager::Instance().Request(QxInventory_InventoryDataRequest(), Quietly,
                                   [](ResponseResult, QxInventory_InventoryDataResponse*) {});
}

}  // namespace corvane

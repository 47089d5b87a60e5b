#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "session/Dialogs.h"

namespace corvane {

static constexpr RequestOptions Patiently{.shield = TapShieldType::Show, .timeout = 60};

engine::Routine ClientAccountData::LoadEquipmentOf(std::vector<QxGukey> heroIDs, std::function<void()> callback) {
  QxHero_LoadBarracksEquipmentRequest active;
  QxHero_LoadReserveBarracksEquipmentRequest inReserve;
  for (const QxGukey& id : heroIDs) {
    if (checkHeroIDExists(id)) active.heroIds.push_back(id);
    if (checkInactiveHeroIDExists(id)) inReserve.heroIds.push_back(id);
  }

  // The items arrive in batches before the responses, in any order. Equipment is created after all jewels, because its
  // sockets refer to them. Known items are not changed.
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
  const auto reply = co_await AskAcrossReconnects(QxHero_LoadReserveBarracksRequest(), Patiently);
  if (reply && reply->success)
    reserveBarracksLoaded_ = true;
  else
    Dialogs::Current().PresentMessage("label_error", reply ? reply->failReasonStr : "errormessage_serverfailedrespond");
  callback();
}

void ClientAccountData::forceReserveBarracksLoaded(std::function<void()> callback) {
  if (reserveBarracksLoaded_) return callback();
  engine::Run(LoadReserve(std::move(callback)), this);
}

void ClientAccountData::LoadInventoryInformation() {
  // The server sends the data in a separate message.
  CommsManager::Instance().Request(QxInventory_InventoryDataRequest(), {.shield = TapShieldType::None},
                                   [](ResponseResult, QxInventory_InventoryDataResponse*) {});
}

}  // namespace corvane

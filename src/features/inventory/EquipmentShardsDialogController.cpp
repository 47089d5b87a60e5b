#include "features/inventory/EquipmentShardsDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "features/store/StoreManager.h"
#include "gamedata/GameData.h"

namespace corvane {

void EquipmentShardsDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("scrollViewContentController", scrollView_).Cells<EquipmentShardsContentCell>(this);
}

void EquipmentShardsDialogController::OnCreated() {
  Listen<StoreManager::Updated>([this](const auto&) { ShowShards(); });
}

void EquipmentShardsDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  auto& store = LocalPlayer().Get<StoreManager>();
  store.HasAvailableOffers() ? ShowShards() : store.RequestOffers();
}

void EquipmentShardsDialogController::ShowShards() {
  auto all = HeldShards("equipment_shard_", true);
  const auto others = std::ranges::stable_partition(all, &Shards::Suffice);
  std::ranges::stable_sort(others, std::greater(),
                           [](const Shards& shards) { return GameData::Current().currencyData[shards.currency].Sort; });
  ShowItems(*scrollView_, std::move(all));
}

void EquipmentShardsDialogController::Show(EquipmentShardsContentCell& cell, const Shards& shards) {
  // Who opened the dialog says so after it has begun.
  cell.SetData(shards, QxItem_InventoryType::Equipment,
               Bound(this, [this](const std::string& offerID, QxItem_InventoryType type) {
                 if (onSelected_) onSelected_(offerID, type);
               }));
}

}  // namespace corvane

#include "features/inventory/EquipmentShardsDialogController.h"

#include <algorithm>

#include "gamedata/GameData.h"

namespace corvane {

void EquipmentShardsDialogController::Bind(engine::Binding& bind) {
  ShardsDialogController::Bind(bind);
  bind.List("scrollViewContentController", scrollView_).Cells<EquipmentShardsContentCell>(this);
}

void EquipmentShardsDialogController::ShowShards() {
  auto all = HeldShards("equipment_shard_", true);
  const auto others = std::ranges::stable_partition(all, &Shards::Suffice);
  std::ranges::stable_sort(others, std::greater(),
                           [](const Shards& shards) { return GameData::Current().currencyData[shards.currency].Sort; });
  ShowItems(*scrollView_, std::move(all));
}

void EquipmentShardsDialogController::Show(EquipmentShardsContentCell& cell, const Shards& shards) {
  cell.SetData(shards, QxItem_InventoryType::Equipment, TellSelected());
}

}  // namespace corvane

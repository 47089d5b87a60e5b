#pragma once

#include "features/summon/Shards.h"

namespace corvane {

struct EquipmentShardsContentCell : ShardsContentCell {
  EquipmentShardsContentCell() : ShardsContentCell("equipmentImage") {}
};

/// "EquipmentShardsDialog": the player's equipment shards. Shards that suffice for a summon come first.
class EquipmentShardsDialogController : public ShardsDialogController,
                                        public ItemsOf<EquipmentShardsContentCell, Shards> {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  void ShowShards() override;
  void Show(EquipmentShardsContentCell& cell, const Shards& shards) override;
  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane

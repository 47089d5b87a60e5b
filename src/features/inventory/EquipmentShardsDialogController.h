#pragma once

#include "features/summon/Shards.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

struct EquipmentShardsContentCell : ShardsContentCell {
  EquipmentShardsContentCell() : ShardsContentCell("equipmentImage") {}
};

/// "EquipmentShardsDialog": the shards of equipment that the player has, those first that suffice for a summon.
class EquipmentShardsDialogController : public ScreenDialogController,
                                        public IShardsDialog,
                                        public ItemsOf<EquipmentShardsContentCell, Shards> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetSelectedCallback(OnSelected callback) override { onSelected_ = std::move(callback); }

 private:
  void ShowShards();
  void Show(EquipmentShardsContentCell& cell, const Shards& shards) override;
  engine::Ref<ScrollViewContentController> scrollView_;
  OnSelected onSelected_;
};

}  // namespace corvane

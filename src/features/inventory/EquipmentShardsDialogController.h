#pragma once

#include "features/summon/SummonOffers.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// Shards of one kind: how many there are, and how many bring something.
class EquipmentShardsContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const std::string& shardTypeID, IShardsDialog::OnSelected callback);

 private:
  engine::Ref<engine::Text> titleText_, quantityText_, shardHintText_;
  engine::Ref<engine::Image> equipmentImage_;
  engine::Ref<engine::Slider> slider_;
  engine::Ref<engine::Button> selectButton_;
  IShardsDialog::OnSelected onSelected_;
  std::string summonOfferID_;
  QxItem_InventoryType inventoryType_{};
};

/// "EquipmentShardsDialog": the shards of equipment that the player has, those first that suffice for a summon.
class EquipmentShardsDialogController : public ScreenDialogController,
                                        public IShardsDialog,
                                        public ItemsOf<EquipmentShardsContentCell, std::string> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetSelectedCallback(OnSelected callback) override { onSelected_ = std::move(callback); }

 private:
  void ShowShards();
  void Show(EquipmentShardsContentCell& cell, const std::string& shardTypeID) override;
  engine::Ref<ScrollViewContentController> scrollView_;
  OnSelected onSelected_;
};

}  // namespace corvane

#pragma once

#include <memory>
#include <vector>

#include "features/summon/SummonScreenBase.h"

namespace corvane {

class ArtifactVis;
class EquipmentVis;
class InventoryItem;
class JewelVis;

/// "ArtifactSummon": opens cores that contain equipment, artifacts or jewels. The player can convert the result to dust
/// immediately.
class ArtifactSummonScreenController : public SummonScreenBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  using Items = std::vector<std::shared_ptr<InventoryItem>>;

  void WithRoom(std::function<void()> summon) override;
  void ShowCounts() override;
  void HideResults() override;
  void Reveal(const QxStore_PurchaseOfferResponse& response, std::function<void()> onDone) override;
  const char* WhereToLook() const override { return "summon_look_for_artifacts"; }

  engine::Routine ShowItems(Items items, std::function<void()> onDone);
  void ShowItem(const std::shared_ptr<InventoryItem>& item);
  void OnConvertToDust();
  void Sell(const QxGukey& itemID);

  engine::Ref<engine::SceneObject> resultsPanel_, waiting_;
  engine::Ref<ArtifactVis> artifactVis_;
  engine::Ref<EquipmentVis> equipmentVis_;
  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<engine::Text> equipmentCountText_, jewelCountText_;
  engine::Ref<engine::Button> convertToDustButton_;
  std::shared_ptr<InventoryItem> currentItem_;
  engine::RoutineHandle reveal_;
};

}  // namespace corvane

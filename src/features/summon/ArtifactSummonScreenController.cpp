#include "features/summon/ArtifactSummonScreenController.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/equipment/events.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/store.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ArtifactSummonScreenController::Bind(engine::Binding& bind) {
  SummonScreenBase::Bind(bind);
  using enum engine::Need;
  bind("resultsPanel", resultsPanel_, Optional);
  bind("waiting", waiting_, Optional);
  bind("artifactVis", artifactVis_, Optional);
  bind("equipmentVis", equipmentVis_, Optional);
  bind("jewelVis", jewelVis_, Optional);
  bind("equipmentCountText", equipmentCountText_, Optional);
  bind("jewelCountText", jewelCountText_, Optional);
  bind("convertToDustButton", convertToDustButton_, Optional);
}

void ArtifactSummonScreenController::OnCreated() {
  SummonScreenBase::OnCreated();
  if (convertToDustButton_) convertToDustButton_->onClick.Add([this] { OnConvertToDust(); });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) { ShowCounts(); });
}

void ArtifactSummonScreenController::WithRoom(std::function<void()> summon) {
  BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(itemsPanel->GetSummonOfferInventoryType(), 1,
                                                                         summon, nullptr);
}

void ArtifactSummonScreenController::ShowCounts() {
  const InventoryData& room = LocalPlayer().GetInventoryData();
  const auto show = [&](const auto& text, const char* key, QxItem_InventoryType type) {
    const std::int32_t limit = room.GetInventoryLimit(type);
    if (limit == InventoryData::UNLIMITED)
      NullSafeSetTextFromLoc(text, "label_number", {room.GetCurrentNumItems(type)});
    else
      NullSafeSetTextFromLoc(text, key, {room.GetCurrentNumItems(type), limit});
  };
  show(equipmentCountText_, "equipment_max", QxItem_InventoryType::Equipment);
  show(jewelCountText_, "jewel_max", QxItem_InventoryType::Jewel);
}

void ArtifactSummonScreenController::HideResults() {
  reveal_.Stop();
  currentItem_ = nullptr;
  SafeSetActive(resultsPanel_, false);
  SafeSetActive(waiting_, true);
  SafeSetActive(convertToDustButton_, false);
}

void ArtifactSummonScreenController::Reveal(const QxStore_PurchaseOfferResponse& response,
                                            std::function<void()> onDone) {
  Items items;
  for (const auto& record : response.rewards.equipmentRewards) items.push_back(Equipment::fromInventoryItem(record));
  for (const auto& record : response.rewards.jewelRewards) items.push_back(Jewel::fromInventoryItem(record));
  std::erase(items, nullptr);
  reveal_ = Run(ShowItems(std::move(items), std::move(onDone)));
}

engine::Routine ArtifactSummonScreenController::ShowItems(Items items, std::function<void()> onDone) {
  SafeSetActive(waiting_, false);
  for (const auto& item : items) {
    PlayEffect("summon_burst");
    ShowItem(item);
    co_await engine::Seconds(1);
  }
  SafeSetActive(convertToDustButton_, currentItem_ != nullptr);
  onDone();
}

void ArtifactSummonScreenController::ShowItem(const std::shared_ptr<InventoryItem>& item) {
  currentItem_ = item;
  SafeSetActive(resultsPanel_, true);
  const auto piece = std::dynamic_pointer_cast<Equipment>(item);
  const auto jewel = std::dynamic_pointer_cast<Jewel>(item);
  const bool isArtifact = piece && !piece->artifactKey.empty();
  SafeSetActive(artifactVis_, isArtifact);
  SafeSetActive(equipmentVis_, piece && !isArtifact);
  SafeSetActive(jewelVis_, jewel != nullptr);
  if (isArtifact && artifactVis_) artifactVis_->setEquipment(piece);
  if (piece && !isArtifact && equipmentVis_) equipmentVis_->setEquipment(piece);
  if (jewel && jewelVis_) jewelVis_->setJewel(jewel, jewel->jewelType);
}

void ArtifactSummonScreenController::OnConvertToDust() {
  if (!currentItem_) return;
  const std::string price = currentItem_->GetSellPriceString();
  const auto* piece = dynamic_cast<const Equipment*>(currentItem_.get());
  const char* question = !piece                        ? "dust_crown_jewel_for"
                         : !piece->artifactKey.empty() ? "dust_artifact_for"
                         : piece->IsCrown()            ? "dust_crown_for"
                                                       : "dust_artifact_for";
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "convert_to_dust",
       .message = Localized(question, {price}),
       .onConfirmed = Bound(this, [this, id = currentItem_->uniqueID] { Sell(id); }),
       .showsCancelButton = true,
       .confirmButtonTitle = Localized("dust_crown_confirm", {price})});
}

void ArtifactSummonScreenController::Sell(const QxGukey& itemID) {
  QxItem_SellItemsRequest request;
  request.itemIDs = {itemID};
  CommsManager::Instance().Request(std::move(request), {.timeout = 30},
                                   Bound(this, [this](ResponseResult result, QxItem_SellItemsResponse* response) {
                                     if (result == ResponseResult::FAILURE) {
                                       Logger::Error("** sell equipment error");
                                       return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(
                                           "errormessage_failedsellingitem", true);
                                     }
                                     if (!response || !response->success) return TellFailure(result, response);
                                     BackToOffer();
                                   }));
}

}  // namespace corvane

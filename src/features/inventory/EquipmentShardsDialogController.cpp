#include "features/inventory/EquipmentShardsDialogController.h"

#include <algorithm>
#include <limits>

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/store/StoreManager.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::string_view shards = "equipment_shard_";

const QxStore_OfferItem* OfferFor(const std::string& shardTypeID) {
  return LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID("summon_" + std::string(shards) + shardTypeID);
}

/// More than anybody has when the offer doesn't take these shards.
std::int64_t CostOf(const std::string& shardTypeID) {
  constexpr std::int64_t never = std::numeric_limits<std::int32_t>::max();
  const QxStore_OfferItem* offer = OfferFor(shardTypeID);
  if (!offer) return never;
  const auto& pairs = offer->price.currencyPairs;
  const auto price = std::ranges::find(pairs, std::string(shards) + shardTypeID, &QxCurrency_Pair::currencyKey);
  return price == pairs.end() ? never : price->currencyAmount;
}

std::int64_t Held(const std::string& shardTypeID) {
  return LocalPlayer().currency.getCurrency(std::string(shards) + shardTypeID);
}

}  // namespace

void EquipmentShardsContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("titleText", titleText_, Optional);
  bind("quantityText", quantityText_, Optional);
  bind("shardHintText", shardHintText_, Optional);
  bind("equipmentImage", equipmentImage_, Optional);
  bind("slider", slider_, Optional);
  bind("selectButton", selectButton_);
}

void EquipmentShardsContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  selectButton_->onClick.Add([this] {
    if (onSelected_) onSelected_(summonOfferID_, inventoryType_);
  });
}

void EquipmentShardsContentCell::SetData(const std::string& shardTypeID, IShardsDialog::OnSelected callback) {
  onSelected_ = std::move(callback);
  summonOfferID_ = "summon_" + std::string(shards) + shardTypeID;
  const CurrencyData* currency = GameData::Current().currencyData.Find(std::string(shards) + shardTypeID);
  if (!currency) return;
  inventoryType_ = currency->InventoryType == QxItem_InventoryType::Unknown ? QxItem_InventoryType::Equipment
                                                                            : currency->InventoryType;
  const std::int64_t held = Held(shardTypeID), cost = CostOf(shardTypeID);
  NullSafeSetTextFromLoc(titleText_, currency->TitleSingularKey);
  NullSafeSetTextFromLoc(quantityText_, "summon_shard_quantity", {held, cost});
  SafeSetActive(shardHintText_, !currency->Hint.empty());
  if (!currency->Hint.empty()) NullSafeSetTextFromLoc(shardHintText_, currency->Hint);
  SafeSetSpriteAsync(equipmentImage_, currency->AvatarBundle, currency->AvatarIcon);
  selectButton_->SetInteractable(held >= cost);
  if (slider_) slider_->SetValue(cost > 0 ? static_cast<float>(held) / static_cast<float>(cost) : 1);
}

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
  std::vector<std::string> enough, others;
  std::vector<std::pair<std::int32_t, std::string>> sorted;
  for (const auto& [key, currency] : GameData::Current().currencyData) {
    if (!std::string_view(key).starts_with(shards)) continue;
    const std::string id(std::string_view(key).substr(shards.size()));
    if (Held(id) < 1) continue;
    if (!OfferFor(id)) {
      Logger::Error("can not find offer for shard summon", Logger::LocalAndRemote, {{"currencyID", std::string(key)}});
      continue;
    }
    if (Held(id) >= CostOf(id))
      enough.push_back(id);
    else
      sorted.emplace_back(-currency.Sort, id);
  }
  std::ranges::stable_sort(sorted, {}, &std::pair<std::int32_t, std::string>::first);
  for (auto& [sort, id] : sorted) enough.push_back(std::move(id));
  ShowItems(*scrollView_, std::move(enough));
}

void EquipmentShardsDialogController::Show(EquipmentShardsContentCell& cell, const std::string& shardTypeID) {
  // Who opened the dialog says so after it has begun.
  cell.SetData(shardTypeID, Bound(this, [this](const std::string& offerID, QxItem_InventoryType type) {
                 if (onSelected_) onSelected_(offerID, type);
               }));
}

}  // namespace corvane

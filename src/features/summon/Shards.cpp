#include "features/summon/Shards.h"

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

std::vector<Shards> HeldShards(std::string_view prefix, bool reportsMissingOffers) {
  const GameData& data = GameData::Current();
  const auto& store = LocalPlayer().Get<StoreManager>();
  const std::string noShards = data.gameDefs.GetOr("offer_whitelist_for_store_lookup_error_reporting", "");
  std::vector<Shards> all;
  for (const auto& [key, currency] : data.currencyData) {
    if (!std::string_view(key).starts_with(prefix)) continue;
    Shards shards{.currency = key,
                  .held = LocalPlayer().currency.getCurrency(key),
                  .cost = std::numeric_limits<std::int32_t>::max()};
    const std::string offerID = shards.OfferID();
    if (shards.held < 1 || noShards.find(offerID) != noShards.npos) continue;
    const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID, true);
    if (!offer) {
      if (reportsMissingOffers)
        Logger::Error("can not find offer for shard summon", Logger::LocalAndRemote,
                      {{"currencyID", shards.currency}, {"summonOfferID", offerID}});
      continue;
    }
    const auto& pairs = offer->price.currencyPairs;
    const auto price = std::ranges::find(pairs, shards.currency, &QxCurrency_Pair::currencyKey);
    if (price != pairs.end()) shards.cost = price->currencyAmount;
    all.push_back(std::move(shards));
  }
  return all;
}

void ShardsContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("titleText", titleText_, Optional);
  bind("quantityText", quantityText_, Optional);
  bind("shardHintText", shardHintText_, Optional);
  bind(imagePart_, image_, Optional);
  bind("slider", slider_, Optional);
  bind("selectButton", selectButton_);
}

void ShardsContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  selectButton_->onClick.Add([this] {
    if (onSelected_) onSelected_(summonOfferID_, inventoryType_);
  });
}

void ShardsContentCell::SetData(const Shards& shards, QxItem_InventoryType type, IShardsDialog::OnSelected callback) {
  onSelected_ = std::move(callback);
  summonOfferID_ = shards.OfferID();
  const CurrencyData* currency = GameData::Current().currencyData.Find(shards.currency);
  if (!currency) return;
  inventoryType_ = currency->InventoryType == QxItem_InventoryType::Unknown ? type : currency->InventoryType;
  NullSafeSetTextFromLoc(titleText_, currency->TitleSingularKey);
  NullSafeSetTextFromLoc(quantityText_, "summon_shard_quantity", {shards.held, shards.cost});
  SafeSetActive(shardHintText_, !currency->Hint.empty());
  if (!currency->Hint.empty()) NullSafeSetTextFromLoc(shardHintText_, currency->Hint);
  SafeSetSpriteAsync(image_, currency->AvatarBundle, currency->AvatarIcon);
  selectButton_->SetInteractable(shards.Suffice());
  if (slider_)
    slider_->SetValue(shards.cost > 0 ? static_cast<float>(shards.held) / static_cast<float>(shards.cost) : 1);
}

void ShardsDialogController::OnCreated() {
  Listen<StoreManager::Updated>([this](const auto&) { ShowShards(); });
}

void ShardsDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  auto& store = LocalPlayer().Get<StoreManager>();
  store.HasAvailableOffers() ? ShowShards() : store.RequestOffers();
}

IShardsDialog::OnSelected ShardsDialogController::TellSelected() {
  return Bound(this, [this](const std::string& offerID, QxItem_InventoryType type) {
    if (onSelected_) onSelected_(offerID, type);
  });
}

}  // namespace corvane

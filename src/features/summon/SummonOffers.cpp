#include "features/summon/SummonOffers.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/store/StoreManager.h"
#include "features/summon/Shards.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void SummonButtonOffer::Bind(engine::Binding& bind) {
  std::string type;
  bind.Value("offerID", offerID_, "");
  bind.Value("allowsMultiSummon", allowsMultiSummon, false);
  bind.Value("inventoryType", type, "Hero");
  bind("selectedMark", selectedMark_, engine::Need::Optional);
  bind("summonPriceText", summonPriceText_, engine::Need::Optional);
  if (!type.empty()) inventoryType = FindEnum(type, QxItem_InventoryType_Names).value_or(QxItem_InventoryType::Hero);
}

engine::Button& SummonButtonOffer::Button() const { return Object().GetOrAdd<engine::Button>(); }
void SummonButtonOffer::SetSelected(bool selected) { SafeSetActive(selectedMark_, selected); }

std::string SummonButtonOffer::StoreOfferID() const { return GameData::Current().gameDefs.GetOr(offerID_, ""); }

void SummonButtonOffer::ShowPrice() {
  if (!summonPriceText_) return;
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(StoreOfferID());
  const bool isSold = offer && !offer->price.currencyPairs.empty();
  Button().SetInteractable(offer != nullptr);
  if (!offer) return NullSafeSetText(summonPriceText_, "...");
  if (!isSold) return;
  const QxCurrency_Pair& price = offer->price.currencyPairs.front();
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  if (currency && !currency->IconString.empty())
    NullSafeSetTextFromLoc(summonPriceText_, "store_purchases_price",
                           {Localized(currency->IconString), price.currencyAmount});
}

void SummonScreen_ItemsPanel::Bind(engine::Binding& bind) {
  bind("offers", offers_, engine::Need::Optional);
  bind("shardButton", shardButton_, engine::Need::Optional);
  bind.Value("shardPrefix", shardPrefix_, "shard_");
  bind.Value("shardDialog", shardDialog_, "HeroShardsDialog");
}

void SummonScreen_ItemsPanel::OnCreated() {
  for (const auto& offer : offers_) offer->Button().onClick.Add([this, offer] { Select(*offer); });
  if (shardButton_) shardButton_->onClick.Add([this] { OpenShards(); });
  Listen<StoreManager::Updated>([this](const auto&) {
    if (isSelectionEnabled_) ConfigureCurrencyOffers();
  });
  auto& store = LocalPlayer().Get<StoreManager>();
  store.HasAvailableOffers() ? ConfigureCurrencyOffers() : store.RequestOffers();
}

void SummonScreen_ItemsPanel::ConfigureCurrencyOffers() {
  for (const auto& offer : offers_) offer->ShowPrice();
  ShowShardButton();
}

/// Hidden if the list would be empty.
void SummonScreen_ItemsPanel::ShowShardButton() {
  SafeSetActive(shardButton_, engine::Templates::Has(shardDialog_) && !HeldShards(shardPrefix_).empty());
}

void SummonScreen_ItemsPanel::SetSummonOfferId(const std::string& storeOfferID, QxItem_InventoryType type,
                                               bool allowMulti, bool summon) {
  storeOfferID_ = storeOfferID;
  inventoryType_ = type;
  for (const auto& offer : offers_) offer->SetSelected(!storeOfferID.empty() && offer->StoreOfferID() == storeOfferID);
  if (onSelect_) onSelect_(allowMulti, summon);
}

void SummonScreen_ItemsPanel::Select(const SummonButtonOffer& offer) {
  SetSummonOfferId(offer.StoreOfferID(), offer.inventoryType, offer.allowsMultiSummon, false);
}

void SummonScreen_ItemsPanel::SelectDefault() {
  if (!offers_.empty()) Select(*offers_.front());
}

void SummonScreen_ItemsPanel::SetEnableSelection(bool enable) {
  isSelectionEnabled_ = enable;
  for (const auto& offer : offers_) offer->Button().SetInteractable(enable);
  if (shardButton_) shardButton_->SetInteractable(enable);
  if (enable) ConfigureCurrencyOffers();  // keeps buttons of missing offers disabled
}

void SummonScreen_ItemsPanel::OpenShards() {
  const auto chosen =
      std::ranges::find(offers_, storeOfferID_, [](const auto& offer) { return offer->StoreOfferID(); });
  const auto backTo = chosen == offers_.end() ? engine::Ref<SummonButtonOffer>() : *chosen;
  SetSummonOfferId({}, inventoryType_, false, false);
  ScreenDirector::Director().PushDialogWithKey(
      shardDialog_, Bound(this, [this, backTo](ScreenDialogController& dialog) {
        dialog.onCancelled = Bound(this, [this, backTo] { backTo ? Select(*backTo) : SelectDefault(); });
        auto* shards = dynamic_cast<IShardsDialog*>(&dialog);
        if (!shards) return;
        const engine::Ref shown(&dialog);
        shards->SetSelectedCallback(Bound(this, [this, shown](const std::string& offerID, QxItem_InventoryType type) {
          Logger::Log("selected " + offerID);
          if (shown) ScreenDirector::Director().Close(*shown);
          SetSummonOfferId(offerID, type, false, true);
        }));
      }));
}

}  // namespace corvane

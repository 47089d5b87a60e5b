#include "features/ascension/AscensionMaterialControl.h"

#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "gamedata/events.h"
#include "protocol/currency.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AscensionMaterialControl::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("image", image_);
  bind("title", title_, Optional);
  bind("costHint", costHint_, Optional);
  bind("cost", cost_);
}

void AscensionMaterialControl::OnCreated() {
  Listen<AccountCurrencyData::Updated>([this](const auto&) { Refresh(); });
  Listen<LocaleChanged>([this](const auto&) { Refresh(); });
}

void AscensionMaterialControl::InjectTTX(ToolTipXController& controller) {
  toolTipXController_ = &controller;
  Refresh();
}

void AscensionMaterialControl::SetAscensionMaterialCurrencyKeyAndCost(std::string currencyKey, std::int64_t amount) {
  ascensionMaterialCurrencyKey_ = std::move(currencyKey);
  currencyCostAmount_ = amount;
  Refresh();
}

void AscensionMaterialControl::Refresh() {
  const std::string& key = ascensionMaterialCurrencyKey_;
  if (key.empty()) return;
  const std::string hint = Localized(AccountCurrencyData::GetCurrencyHintForKey(key));
  SafeRequest(toolTipXController_, ItemManager::GetItemLocalizedName(key), hint);
  SafeSetSpriteAsync(image_, "atlas-items", AccountCurrencyData::GetIconSpritePathForCurrencyKey(key));
  NullSafeSetTextFromLoc(title_, AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(key, 1));
  NullSafeSetText(costHint_, hint);
  const std::int64_t held = LocalPlayer().currency.getCurrency(key);
  NullSafeSetTextFromLoc(
      cost_, held < currencyCostAmount_ ? "ascension_material_amount_invalid" : "ascension_material_amount_valid",
      {CurrencyTextControl::GetPrettyStringForNumber(held, false), currencyCostAmount_});
}

void ShowMaterials(const AscensionMaterialSlots& slots, std::span<const QxCurrency_Pair> price) {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    slots[i]->Object().SetActive(i < price.size());
    if (i < price.size())
      slots[i]->SetAscensionMaterialCurrencyKeyAndCost(price[i].currencyKey, price[i].currencyAmount);
  }
}

}  // namespace corvane

/*
 * Presents a currency amount or a number of hero copies as an inventory item, and looks up its
 * display name among the currencies first and then among the heroes.
 */
#include "ui/currency/CurrencyItem.h"

#include "account/items/ItemTexts.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"
#include "protocol/item.h"

namespace corvane {

CurrencyItem::CurrencyItem(std::string key, std::int32_t quantity, std::int32_t bonusQuantity)
    : InventoryItem(QxItem_InventoryType::FAKEITEM_CURRENCY_ITEM),
      scrollCurrencyKey(std::move(key)),
      bonusQuantity(bonusQuantity) {
  // The field is inherited, so the initializer list can't set it.
  this->quantity = quantity;
}

CurrencyItem::CurrencyItem(const QxCurrency_Pair& pair, std::int64_t bonus)
    : CurrencyItem(pair.currencyKey, TruncateToInt32(static_cast<double>(pair.currencyAmount)),
                   TruncateToInt32(static_cast<double>(bonus))) {}

std::string CurrencyItem::localizedName() const {
  const GameData& data = GameData::Current();
  // A key found in both tables is named as a currency. The amount is passed along because the
  // title can depend on it.
  if (data.currencyData.Has(scrollCurrencyKey))
    return Localized(AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(scrollCurrencyKey, quantity));
  const HeroData* hero = data.heroData.Find(scrollCurrencyKey);
  return hero ? Localized(hero->heroNameKey) : std::string();
}

}  // namespace corvane

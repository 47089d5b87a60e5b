#include "ui/CurrencyItem.h"

#include "account/items/ItemTexts.h"
#include "gamedata/GameData.h"
#include "protocol/item.h"

namespace corvane {

CurrencyItem::CurrencyItem(std::string key, std::int32_t quantity, std::int32_t bonusQuantity)
    : InventoryItem(QxItem_InventoryType::FAKEITEM_CURRENCY_ITEM),
      scrollCurrencyKey(std::move(key)),
      bonusQuantity(bonusQuantity) {
  this->quantity = quantity;
}

std::string CurrencyItem::localizedName() const {
  const GameData& data = GameData::Current();
  if (data.currencyData.Has(scrollCurrencyKey))
    return Localized(AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(scrollCurrencyKey, quantity));
  const HeroData* hero = data.heroData.Find(scrollCurrencyKey);
  return hero ? Localized(hero->heroNameKey) : std::string();
}

}  // namespace corvane

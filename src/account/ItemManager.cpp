/*
 * Looks up an item key in the game data tables to find its kind, picture, stars and display name.
 * All methods are static and keep no state, so each answer reflects the current game data. Keys
 * carry no type, so the methods try one table after another, and the order of these checks decides
 * the result for a key that several tables share. GetKeyForItemDefinition supplies such a key from
 * a protocol message.
 */
#include "account/ItemManager.h"

#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/account.h"

namespace corvane {
namespace {

const GameData& Data() { return GameData::Current(); }

/// A name such as "MaxEnergy_60" contains the effect and its minutes.
std::string ConsumableName(std::string_view itemKey) {
  // The key must exist in the consumables table; callers check IsConsumableItem first. An
  // unreadable perk becomes Unknown and a missing duration becomes 0, so there is always a name of
  // this form.
  const Row row = Data().consumablesData.At(itemKey);
  const auto perk = FindEnumIgnoringCase(row.GetOr("perk_type", ""), NamesOf(QxAccount_PerkType{}));
  return std::string(convertToString(perk.value_or(QxAccount_PerkType::Unknown))) + '_' +
         std::to_string(row.GetOr("duration_in_minutes", 0));
}

}  // namespace

bool ItemManager::IsCurrencyItem(std::string_view itemKey) { return Data().currencyData.Has(itemKey); }
bool ItemManager::IsCurrencyFragmentItem(std::string_view itemKey) {
  const CurrencyData* currency = Data().currencyData.Find(itemKey);
  // Having an avatar bundle is what marks a currency as fragments, so every fragment item is also
  // a currency item.
  return currency && !currency->AvatarBundle.empty();
}
bool ItemManager::IsHeroItem(std::string_view itemKey) { return Data().heroData.Has(itemKey); }
bool ItemManager::IsEquipmentItem(std::string_view itemKey) { return Data().equipmentData.Has(itemKey); }
bool ItemManager::IsJewelItem(std::string_view itemKey) { return Data().jewelData.Has(itemKey); }
bool ItemManager::IsConsumableItem(std::string_view itemKey) { return Data().consumablesData.Has(itemKey); }
bool ItemManager::IsStoreEquipmentItem(std::string_view itemKey) { return Data().storeEquipmentData.Has(itemKey); }
bool ItemManager::IsStoreJewelItem(std::string_view itemKey) { return Data().storeJewelData.Has(itemKey); }

// A key can occur in several tables. The first match in this order is used.

std::string ItemManager::GetItemAssetBundleName(std::string_view itemKey) {
  if (IsCurrencyFragmentItem(itemKey)) return Data().currencyData[itemKey].AvatarBundle;
  if (IsHeroItem(itemKey)) return "atlas-avatars";
  if (IsEquipmentItem(itemKey) || IsStoreEquipmentItem(itemKey)) return "atlas-equipment";
  if (IsJewelItem(itemKey) || IsStoreJewelItem(itemKey)) return "jewels";
  // Ordinary currencies and consumables end up here, but so do unknown keys. Only the empty result
  // of GetItemAssetName shows that there is no picture.
  return "atlas-items";
}

std::string ItemManager::GetItemAssetName(std::string_view itemKey) {
  if (const CurrencyData* currency = Data().currencyData.Find(itemKey))
    return IsCurrencyFragmentItem(itemKey) ? currency->AvatarIcon : currency->Icon;
  if (IsConsumableItem(itemKey)) return ConsumableName(itemKey);
  if (const HeroData* hero = Data().heroData.Find(itemKey)) return LowerCase(hero->bundle);
  // The store tables are checked before the plain ones, so a key in both gets the picture from its
  // store row. GetItemLocalizedName keeps the same order.
  if (const Row row = Data().storeEquipmentData.Find(itemKey)) return row.GetOr("iconFallback", "");
  if (IsEquipmentItem(itemKey)) return std::string(itemKey);
  if (const Row row = Data().storeJewelData.Find(itemKey)) return row.GetOr("iconFallback", "");
  // The jewel is created only to read its type, which names the picture.
  if (IsJewelItem(itemKey)) return std::string(convertToString(Jewel::FromJewelKey(itemKey, 1)->jewelType));
  return {};
}

std::int32_t ItemManager::GetItemStarLevel(std::string_view itemKey) {
  // Comes before the hero lookup, so a key that is also in the hero table still gives 0.
  if (IsEquipmentItem(itemKey) || IsJewelItem(itemKey)) return 0;
  const HeroData* hero = Data().heroData.Find(itemKey);
  return hero ? hero->natStars : 0;
}

std::string ItemManager::GetItemLocalizedName(std::string_view itemKey, std::int32_t starLevel, std::int32_t quantity) {
  // Replaces the default before any table is checked. Equipment and jewels get 0 this way, and so
  // does a currency, unless its key is also a hero's.
  if (starLevel == -1) starLevel = GetItemStarLevel(itemKey);
  if (const Row row = Data().storeEquipmentData.Find(itemKey)) return Localized(row.GetOr("nameFallback", ""));
  if (IsEquipmentItem(itemKey))
    return Equipment::FromEquipmentKey(std::string(itemKey), starLevel)->GetNameWithoutLevel();
  if (const Row row = Data().storeJewelData.Find(itemKey)) return Localized(row.GetOr("nameFallback", ""));
  if (IsJewelItem(itemKey)) return Jewel::FromJewelKey(itemKey, starLevel)->name();
  if (const HeroData* hero = Data().heroData.Find(itemKey)) return Localized(hero->heroNameKey);
  // Either number can call for the plural: a quantity of 50 does, and so does a quantity of 1 with
  // 3 stars. With both defaults, a plain currency gets the singular.
  if (const CurrencyData* currency = Data().currencyData.Find(itemKey))
    return Localized(quantity > 1 || starLevel > 0 ? currency->TitlePluralKey : currency->TitleSingularKey);
  // The text key contains the effect and duration, such as "item_name_MaxEnergy_60", so each
  // combination needs its own text.
  if (IsConsumableItem(itemKey)) return Localized("item_name_" + ConsumableName(itemKey));
  return {};
}

std::string ItemManager::GetSetBonus(std::string_view itemKey) {
  // The description is read from a temporary piece of equipment that is created just for this.
  return IsEquipmentItem(itemKey) ? Equipment::FromEquipmentKey(std::string(itemKey), 1)->setBonusDesc() : "";
}

std::string ItemManager::GetKeyForItemDefinition(const QxItem_ItemDefinition& item) {
  // If several keys are set, the first in this order wins, so a currency comes before a hero. A
  // new kind of key must be added to this list, or its items will give an empty text.
  for (const std::string* key :
       {&item.currencyKey, &item.heroKey, &item.equipmentKey, &item.jewelKey, &item.storeOfferItemKey,
        &item.lootTableKey, &item.counterKey, &item.consumableKey, &item.storeEquipmentKey, &item.storeJewelKey,
        &item.artifactKey, &item.emblemKey, &item.shipKey})
    if (!key->empty()) return *key;
  return {};
}

}  // namespace corvane

#include "features/vouchers/VoucherContent.h"

#include "account/AccountCurrencyData.h"
#include "account/ItemManager.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "protocol/MessageJson.h"
#include "protocol/hero.h"

namespace corvane {

VoucherContent::VoucherContent(const QxItem_VoucherItem& voucher) {
  using Type = QxVoucher_VoucherType;
  const Type type = voucher.voucherType;
  const bool isCounted = type == Type::Item || type == Type::Currency || type == Type::SpecialPerk;
  if (isCounted) quantity = voucher.itemQuantity;
  if (!isCounted && voucher.serializedItemJSON.empty()) return;  // no content is shown
  // Vouchers with unreadable content can still be claimed, because the server knows it.
  Logger::Guard(
      [&] {
        const JsonObject json = JsonObject::Parse(voucher.serializedItemJSON);
        type == Type::Item          ? ReadItem(json)
        : type == Type::Currency    ? ReadCurrency(json)
        : type == Type::SpecialPerk ? ReadPerk(json)
                                    : AddCurrency(json);
      },
      Logger::LocalAndRemote);
}

void VoucherContent::ReadItem(const JsonObject& json) {
  const auto item = InventoryItem::factory(json);
  if (const auto* hero = dynamic_cast<const Character*>(item.get())) {
    ReadRecord(reward.heroRewards.emplace_back(), json);
    const std::string& key = reward.heroRewards.back().heroKey;
    bundle = ItemManager::GetItemAssetBundleName(key);
    image = ItemManager::GetItemAssetName(key);
    name = ItemManager::GetItemLocalizedName(key);
    stars = ItemManager::GetItemStarLevel(key);
    inventory = hero->ActiveInventoryType();
  } else if (const auto* piece = dynamic_cast<const Equipment*>(item.get())) {
    ReadRecord(reward.equipmentRewards.emplace_back(), json);
    bundle = "atlas-equipment";
    image = reward.equipmentRewards.back().equipmentKey;
    name = piece->name();
    inventory = QxItem_InventoryType::Equipment;
  } else if (const auto* jewel = dynamic_cast<const Jewel*>(item.get())) {
    ReadRecord(reward.jewelRewards.emplace_back(), json);
    bundle = "jewels";
    image = "jewel" + std::string(convertToString(jewel->jewelType));
    name = jewel->name();
    inventory = QxItem_InventoryType::Jewel;
  }
}

void VoucherContent::AddCurrency(const JsonObject& json) {
  QxCurrency_Pair pair;
  pair.currencyKey = json.GetOr("currencyKey", "");
  pair.currencyAmount = json.GetOr("quantity", 1);
  if (!pair.currencyKey.empty()) reward.currencyAwarded.push_back(pair);
}

void VoucherContent::ReadCurrency(const JsonObject& json) {
  AddCurrency(json);
  quantity = json.GetOr("quantity", 1);
  if (reward.currencyAwarded.empty()) return;
  const QxCurrency_Pair& pair = reward.currencyAwarded.front();
  name = ItemManager::GetItemLocalizedName(pair.currencyKey, -1, quantity);
  bundle = ItemManager::GetItemAssetBundleName(pair.currencyKey);
  image = ItemManager::GetItemAssetName(pair.currencyKey);
  isFragment = ItemManager::IsCurrencyFragmentItem(pair.currencyKey);
}

void VoucherContent::ReadPerk(const JsonObject& json) {
  const std::string perk = json.GetOr("perkType", "");
  const auto type = FindEnumIgnoringCase(perk, NamesOf(QxAccount_PerkType()));
  image =
      (type ? std::string(convertToString(*type)) : perk) + '_' + std::to_string(json.GetOr("durationInMinutes", 0));
  bundle = "atlas-items";
  name = Localized("item_name_" + image);
}

}  // namespace corvane

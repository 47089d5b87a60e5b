/*
 * Builds jewels from records, reward keys and recorded battles, and works out their stat, prices
 * and texts. Each way of creating one ends in the constructor that takes a record, which keeps the
 * stat type and lets Grow look up the amount for the stars and level. An update copies new values
 * and calls Grow again. Scores and prices are not stored but looked up when asked for.
 */
#include "account/items/Jewel.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "battle/abilities/AbilityXML.h"
#include "foundation/Culture.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "gamedata/ItemLevels.h"
#include "protocol/MessageJson.h"
#include "protocol/account.h"

namespace corvane {
namespace {

using JewelType = QxEquipment_JewelType;
using Type = QxEquipment_StatType;

struct JewelKind {
  JewelType type;
  Type primaryStat;  // for new jewels
  StatType stat;
};
// FromJewelKey uses the number of a shape as an index into this table, so the rows must stay in
// the order of that enum. The search by type or stat does not depend on the order. AimDodge is
// listed under Dodge although its new jewels start with aimPercent, which is why
// jewelTypeFromPrimaryStat treats Aim separately.
constexpr JewelKind kinds[] = {
    {JewelType::Power, Type::powerFlat, StatType::Power},     {JewelType::HP, Type::hpFlat, StatType::HP},
    {JewelType::Armor, Type::armorFlat, StatType::Armor},     {JewelType::Crit, Type::critPercent, StatType::Crit},
    {JewelType::Amp, Type::ampPercent, StatType::Amp},        {JewelType::Speed, Type::speedFlat, StatType::Speed},
    {JewelType::AimDodge, Type::aimPercent, StatType::Dodge}, {JewelType::Ability, Type::ability, StatType::None},
};

}  // namespace

Jewel::Jewel(const QxItem_JewelItem& record)
    : InventoryItem(record),
      equippedEquipmentID(record.equippedEquipmentID),
      jewelType(record.jewelType),
      stars(record.stars),
      level(record.level),
      abilityKey(record.abilityKey) {
  // Only the type is set here. Grow reads it together with stars and level, so it must run after
  // all three are in place.
  primaryStat.equipmentStatType = record.primaryStat;
  Grow();
}

std::shared_ptr<Jewel> Jewel::fromInventoryItem(const QxItem_JewelItem& record) {
  return std::make_shared<Jewel>(record);
}

std::shared_ptr<Jewel> Jewel::FromJewelKey(std::string_view jewelKey, std::int32_t stars) {
  // A text that names no shape counts as a triangle, so a jewel is created in any case.
  const auto shape = FindEnum<QxEquipment_JewelShape>(jewelKey).value_or(QxEquipment_JewelShape::triangle);
  const JewelKind& kind = kinds[static_cast<std::size_t>(shape)];
  QxItem_JewelItem record;
  record.type = QxItem_InventoryType::Jewel;
  record.uniqueID = QxGukey::NewRandom();
  record.quantity = 1;
  record.jewelType = kind.type;
  record.primaryStat = kind.primaryStat;
  record.stars = stars;
  record.level = 1;
  return std::make_shared<Jewel>(record);
}

// Leaves the jewel type, the stat type and the quantity as they are. Grow comes last because it
// reads the new stars and level; without it the amount would still be that of the old level.
void Jewel::update(const QxItem_JewelItem& record) {
  stars = record.stars;
  level = record.level;
  equippedEquipmentID = record.equippedEquipmentID;
  abilityKey = record.abilityKey;
  Grow();
}

void Jewel::Grow() {
  const Type type = primaryStat.equipmentStatType;
  // Ability jewels have no amount to look up, so they get an empty row and an amount of 0. A
  // missing row for the stars and level also gives 0.
  const Row row = type == Type::ability ? Row() : FindJewelLevel(stars, level);
  // The column has the name of the stat type. Assigning a whole new EquipmentStat also sets the
  // target stat and the percentage flag again: a critPercent of 12 is stored as 0.12 of Crit.
  primaryStat = {type, row ? row.Get<std::int32_t>(convertToString(type)) : 0};
}

std::shared_ptr<Jewel> Jewel::FactoryFromJson(const JsonObject& json) {
  QxItem_JewelItem record;
  ReadRecord(record, json);
  return std::make_shared<Jewel>(record);
}

// Writes enums by name and leaves out the amount of the stat, because FactoryFromJson gets it back
// through Grow from the stars and level.
JsonObject Jewel::ToJson() const {
  JsonObject json;
  json.Put("uniqueID", uniqueID.ToString());
  json.Put("equippedEquipmentID", equippedEquipmentID.ToString());
  json.Put("quantity", quantity);
  json.Put("stars", stars);
  json.Put("level", level);
  json.Put("type", convertToString(type));
  json.Put("jewelType", convertToString(jewelType));
  json.Put("primaryStat", convertToString(primaryStat.equipmentStatType));
  json.Put("abilityKey", abilityKey);
  return json;
}

bool Jewel::IsMaxLevel() const { return level >= getMaxLevelForJewelOfStars(stars, jewelType); }

std::int32_t Jewel::getPowerScore() const {
  const Row row = FindJewelLevel(stars, level);
  return row ? row.GetOr("powerScore", 0) : 0;
}

AccountCurrencyData Jewel::getSellPrice() const {
  const bool isAbility = primaryStat.equipmentStatType == Type::ability;
  const Row row = FindJewelLevel(stars, level);
  AccountCurrencyData price;
  // The currency and the column are chosen together, so they must be changed together. Unlike in
  // Grow, ability jewels use the level row here too. A missing row or column gives a price of 0.
  price.alterCurrency(isAbility ? "crown_currency" : "soft_currency",
                      row ? row.GetOr(isAbility ? "crown_currency_sellPrice" : "sellPrice", 0) : 0);
  return price;
}

std::string_view Jewel::GetUpgradeCurrency() const {
  return jewelType == JewelType::Ability ? "crown_currency" : "soft_currency";
}

std::int32_t Jewel::UpgradePriceTo(std::int32_t targetLevel) const {
  // The cost runs from the current level to the target, so GetUpgradePrice asks for a single step
  // by passing level + 1.
  return getUpgradeCostForJewel(stars, level, targetLevel, jewelType,
                                LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::JewelUpgradeCostDecrease));
}

std::int32_t Jewel::UnequipPrice() const {
  return getUnequipCostForJewel(stars, level,
                                LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::UnequipCostReduce));
}

std::string Jewel::GetUpgradeCostString() const {
  return CurrencySprite(GetUpgradeCurrency()) + Culture::Current().Format(" {0:N0}", {GetUpgradePrice()});
}

std::string Jewel::name() const {
  const std::string shape(convertToString(GetShape()));
  const Row row = GameData::Current().jewelData.Find(shape);
  if (!row) Logger::Log("Unknown jewel shape " + shape);
  return row ? Localized(row.GetOr("title", "")) : "";
}

std::string Jewel::GetLocalizedStatAndAmountText() const {
  if (jewelType != JewelType::Ability)
    return Localized("statname_" + std::string(convertToString(primaryStat.targetStat, statTypeMembers))) + ' ' +
           primaryStat.getStatText();
  // An ability jewel without a key, or with one that cannot be loaded, gives an empty text.
  // Otherwise the short description is preferred and the name is used if there is none.
  const auto ability = abilityKey.empty() ? nullptr : Definitions::Load<AbilityXML>(abilityKey);
  if (!ability) return {};
  return Localized(ability->ShortDescription.empty() ? ability->Name : ability->ShortDescription);
}

StatType Jewel::statTypeFromJewelType(JewelType type) {
  for (const JewelKind& kind : kinds)
    if (kind.type == type) return kind.stat;
  throw ArgumentError("statTypeFromJewelType found invalid QxEquipment_JewelType.  QxEquipment_JewelType was " +
                      std::to_string(static_cast<int>(type)));
}

JewelType Jewel::jewelTypeFromPrimaryStat(Type type) {
  // Must come before the lookup: ability has no row in the table of EquipmentStat and would come
  // out as its default, Power.
  if (type == Type::ability) return JewelType::Ability;
  // The value 0 does not matter, as only the target stat is used. Flat and percentage types lead
  // to the same jewel: hpFlat and hpPercent both give HP.
  const StatType stat = EquipmentStat(type, 0).targetStat;
  if (type == Type::Unknown || convertToString(type).empty())
    throw ArgumentError(
        "jewelTypeFromPrimaryStat found invalid QxEquipment_StatType in jewel.  QxEquipment_StatType was " +
        std::string(convertToString(type)));
  // No row of kinds has the stat Aim, so the search below would find nothing to dereference. The
  // other stats that EquipmentStat can give each have a row.
  if (stat == StatType::Aim) return JewelType::AimDodge;
  return std::ranges::find(kinds, stat, &JewelKind::stat)->type;
}

}  // namespace corvane

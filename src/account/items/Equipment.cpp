#include "account/items/Equipment.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "foundation/Culture.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/ItemLevels.h"
#include "protocol/MessageJson.h"
#include "protocol/account.h"

namespace corvane {
namespace {

using Type = QxEquipment_StatType;

/// Returns the jewel in a socket, or null.
std::shared_ptr<Jewel> Socketed(const QxEquipment_JewelSlot& record, const Equipment::FindJewel& findJewel) {
  return findJewel && !record.jewelID.IsEmpty() ? findJewel(record.jewelID) : nullptr;
}

}  // namespace

Equipment::Equipment(const QxItem_EquipmentItem& record, const FindJewel& findJewel)
    : InventoryItem(record),
      equippedHeroID(record.equippedHeroID),
      equipmentKey(record.equipmentKey),
      artifactKey(record.artifactKey),
      abilityKey(record.abilityKey),
      setType(record.setType),
      slot(record.slotType),
      rarity(record.rarity),
      stars(record.stars),
      level(record.level) {
  for (const QxEquipment_JewelSlot& socket : record.jewelSlots)
    jewelSlots.push_back({socket.jewelType, Socketed(socket, findJewel)});
  primaryStat.equipmentStatType = record.statType;
  Grow();
}

std::shared_ptr<Equipment> Equipment::fromInventoryItem(const QxItem_EquipmentItem& record) {
  return std::make_shared<Equipment>(record, [](const QxGukey& id) { return LocalPlayer().getJewelByID(id); });
}

std::shared_ptr<Equipment> Equipment::FromEquipmentKey(const std::string& equipmentKey, std::int32_t stars) {
  const Row row = GameData::Current().equipmentData[equipmentKey];
  QxItem_EquipmentItem record;
  record.type = QxItem_InventoryType::Equipment;
  record.uniqueID = QxGukey::NewRandom();
  record.quantity = 1;
  record.equipmentKey = equipmentKey;
  record.stars = stars;
  record.level = 1;
  record.slotType =
      row ? convertToEnum<QxEquipment_SlotType>(row.GetOr("slotKey", "none")) : QxEquipment_SlotType::none;
  record.setType =
      row ? convertToEnum<QxEquipment_SetType>(row.GetOr("setKey", "Unknown")) : QxEquipment_SetType::Unknown;
  record.statType = Type::hpPercent;
  return std::make_shared<Equipment>(record);
}

void Equipment::update(const QxItem_EquipmentItem& record, const FindJewel& findJewel) {
  equippedHeroID = record.equippedHeroID;
  stars = record.stars;
  level = record.level;
  for (std::size_t i = 0; i < record.jewelSlots.size(); ++i) {
    const QxEquipment_JewelSlot& socket = record.jewelSlots[i];
    if (i == jewelSlots.size()) jewelSlots.push_back({socket.jewelType, nullptr});
    jewelSlots[i].jewel = Socketed(socket, findJewel);
  }
  Grow();
}

void Equipment::Grow() { primaryStat = {primaryStat.equipmentStatType, StatValue()}; }

std::int32_t Equipment::StatValue() const {
  const Type type = primaryStat.equipmentStatType;
  const std::string column(convertToString(type));
  const Row row = type == Type::ability ? Row() : FindEquipmentLevel(stars, level, IsCrown());
  if (!row) return 0;
  const std::int32_t value = row.Has(column) ? row.GetOr(column, 0) : 0;  // "Unknown" has no column
  if (!IsArtifact()) return value;

  const GameData& data = GameData::Current();
  const Row growth = data.equipmentArtifactStatData.Find(column);
  if (!growth) {
    Logger::Log("Error parsing artifact with stat key: " + column);
    return value;
  }
  if (data.gameDefs.GetOr("use_artifact_max_bonus", true))
    return IsMaxLevel() ? SaturatingAdd(value, growth.GetOr("statIncreaseAtMaxLevel", 0)) : value;
  const std::int32_t levelsPerStep = growth.GetOr("levelsPerStep", 1);
  const std::int32_t steps = levelsPerStep == 0 ? 0 : level / levelsPerStep;
  const float perStep = growth.GetOr("statIncreasePerStep" + std::to_string(stars), 0.0f);
  return SaturatingAdd(value, TruncateToInt32(perStep * static_cast<float>(steps)));
}

std::shared_ptr<Equipment> Equipment::FactoryFromJson(const JsonObject& json) {
  QxItem_EquipmentItem record;
  ReadRecord(record, json);
  const auto piece = std::make_shared<Equipment>(record);
  for (const JsonValue& socket : json.GetArray("jewelSlotArray")) {
    const JsonObject* its = socket.AsObject();
    if (!its) throw FormatError("A socket in \"jewelSlotArray\" is not an object");
    const JsonObject* jewel = its->FindObject("jewel");
    piece->jewelSlots.push_back({convertToEnum<QxEquipment_JewelType>(its->Get<std::string>("jewelType")),
                                 jewel ? Jewel::FactoryFromJson(*jewel) : nullptr});
  }
  return piece;
}

JsonObject Equipment::ToJson() const {
  JsonArray sockets;
  for (const JewelSlot& socket : jewelSlots)
    sockets.Add(JsonObject{{"jewelType", convertToString(socket.slotType)},
                           {"jewel", socket.jewel ? JsonValue(socket.jewel->ToJson()) : JsonValue()}});
  JsonObject json;
  json.Put("uniqueID", uniqueID.ToString());
  json.Put("type", convertToString(type));
  json.Put("quantity", quantity);
  json.Put("equippedHeroID", equippedHeroID.ToString());
  json.Put("stars", stars);
  json.Put("level", level);
  json.Put("setType", convertToString(setType));
  json.Put("statType", convertToString(primaryStat.equipmentStatType));
  json.Put("slotType", convertToString(slot));
  json.Put("rarity", convertToString(rarity));
  json.Put("equipmentKey", equipmentKey);
  json.Put("artifactKey", artifactKey);
  json.Put("abilityKey", abilityKey);
  json.Put("jewelSlotArray", std::move(sockets));
  return json;
}

bool Equipment::IsMaxLevel() const { return level >= getMaxLevelForEquipmentOfStars(stars, slot); }

bool Equipment::GivesAbility() const {
  return !abilityKey.empty() || std::ranges::any_of(jewelSlots, [](const JewelSlot& socket) {
    return socket.jewel && !socket.jewel->abilityKey.empty();
  });
}

void Equipment::AddStats(StatSums& sums) const {
  primaryStat.AddStats(sums);
  for (const JewelSlot& socket : jewelSlots)
    if (socket.jewel) socket.jewel->AddStats(sums);
}

std::int32_t Equipment::getPowerScore() const {
  const Row row = FindEquipmentLevel(stars, level, IsCrown());
  std::int32_t score = row ? row.GetOr("powerScore", 0) : 0;
  for (const JewelSlot& socket : jewelSlots)
    if (socket.jewel) score = SaturatingAdd(score, socket.jewel->getPowerScore());
  return score;
}

std::string_view Equipment::GetUpgradeCurrency() const {
  return IsCrown() ? "crown_currency" : IsArtifact() ? "artifact_xp" : "soft_currency";
}

AccountCurrencyData Equipment::getSellPrice() const {
  const std::string_view currency = GetUpgradeCurrency();
  const Row row = FindEquipmentLevel(stars, level, IsCrown());
  const Row ofRarity = GameData::Current().equipmentRarityData.Find(convertToString(rarity));
  const float price =
      row ? row.GetOr(currency == "soft_currency" ? "sellPrice" : std::string(currency) + "_sellPrice", 0.0f) : 0;
  AccountCurrencyData sum;
  sum.alterCurrency(currency, TruncateToInt32(price * (ofRarity ? ofRarity.GetOr("sellPriceMod", 1.0f) : 1)));
  for (const JewelSlot& socket : jewelSlots)
    if (socket.jewel) sum += socket.jewel->getSellPrice();
  return sum;
}

std::int32_t Equipment::UpgradePriceTo(std::int32_t targetLevel) const {
  return getUpgradeCostForEquipment(
      stars, level, targetLevel, IsArtifact(), IsCrown(),
      LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::EquipmentUpgradeCostDecrease));
}

std::int32_t Equipment::UnequipPrice() const {
  return getUnequipCostForEquipment(stars, level, IsCrown(),
                                    LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::UnequipCostReduce));
}

std::string Equipment::GetUpgradeCostString() const {
  return CurrencySprite(GetUpgradeCurrency()) + Culture::Current().Format(" {0:N0}", {GetUpgradePrice()});
}

}  // namespace corvane

/*
 * Creates the right class of item for a record or a JSON object. Both factories look up the item
 * type in one shared map, whose entries can make an empty record of the matching class and turn a
 * filled one into an item. Features extend the map through AddKind, so a type is unknown here
 * until its feature has registered it.
 */
#include "account/items/InventoryItem.h"

#include "account/items/Airship.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"
#include "protocol/MessageJson.h"
#include "protocol/building.h"
#include "protocol/hero.h"

namespace corvane {

InventoryItem::InventoryItem(const QxItem_InventoryItem& record)
    : uniqueID(record.uniqueID), quantity(record.quantity), type(record.type) {}

std::map<QxItem_InventoryType, InventoryItem::Kind>& InventoryItem::Kinds() {
  using Type = QxItem_InventoryType;
  // Built on the first call and shared afterwards, so AddKind finds these entries in place and can
  // add to them or replace one.
  static std::map<Type, Kind> kinds = {{Type::Hero, KindOf(&Character::fromInventoryItem)},
                                       {Type::Equipment, KindOf(&Equipment::fromInventoryItem)},
                                       {Type::Jewel, KindOf(&Jewel::fromInventoryItem)},
                                       {Type::Airship, KindOf(&Airship::fromInventoryItem)},
                                       {Type::Building, KindOf(&Building::fromInventoryItem)}};
  return kinds;
}

std::shared_ptr<InventoryItem> InventoryItem::factory(const QxItem_InventoryItem& record) {
  const auto kind = Kinds().find(record.type);
  return kind == Kinds().end() ? nullptr : kind->second.make(record);
}

std::shared_ptr<InventoryItem> InventoryItem::factory(const JsonObject& json) {
  const auto kind = Kinds().find(convertToEnum<QxItem_InventoryType>(json.Get<std::string>("type")));
  if (kind == Kinds().end()) return nullptr;
  // The record must have the class that belongs to the type, because make casts it by reference
  // and a wrong class would throw std::bad_cast.
  const auto record = kind->second.newRecord();
  ReadRecord(*record, json);
  return kind->second.make(*record);
}

std::string InventoryItem::starsFromInt(std::int32_t stars) {
  std::string text;
  for (std::int32_t i = 0; i < stars; ++i) text += "<sprite name=star>";
  return text;
}

}  // namespace corvane

#include "account/items/Airship.h"

#include "protocol/item.h"

namespace corvane {

Airship::Airship(const QxItem_AirshipItem& record) : InventoryItem(record) {}
std::shared_ptr<Airship> Airship::fromInventoryItem(const QxItem_AirshipItem& record) {
  return std::make_shared<Airship>(record);
}

}  // namespace corvane

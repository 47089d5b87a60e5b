#pragma once

#include "account/items/InventoryItem.h"

namespace corvane {

class QxItem_AirshipItem;

/// An airship that carries heroes to raids and wars.
class Airship final : public InventoryItem {
 public:
  explicit Airship(const QxItem_AirshipItem& record);
  static std::shared_ptr<Airship> fromInventoryItem(const QxItem_AirshipItem& record);
};

}  // namespace corvane

#pragma once

#include "account/items/InventoryItem.h"
#include "protocol/voucher.h"

namespace corvane {

/// A gift or purchase that the server keeps until the player claims it.
class Voucher final : public InventoryItem {
 public:
  explicit Voucher(const QxItem_VoucherItem& record)
      : InventoryItem(record), record(std::make_shared<QxItem_VoucherItem>(record)) {}
  static std::shared_ptr<Voucher> fromInventoryItem(const QxItem_VoucherItem& record) {
    return std::make_shared<Voucher>(record);
  }

  const std::shared_ptr<const QxItem_VoucherItem> record;
};

}  // namespace corvane

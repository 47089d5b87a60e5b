#pragma once

#include <string>

#include "protocol/reward.h"
#include "protocol/voucher.h"

namespace corvane {

class JsonObject;

/// What is in a voucher, as far as it can be read.
struct VoucherContent {
  explicit VoucherContent(const QxItem_VoucherItem& voucher);

  std::string bundle, image, name;
  std::int32_t stars = 0;
  bool isFragment = false;     ///< a part of something, as a mark on the picture tells
  std::int32_t quantity = -1;  ///< of what cannot be counted
  QxItem_InventoryType inventory = QxItem_InventoryType::Unknown;  ///< that it fills
  QxReward_RewardDefinition reward;                                ///< for the dialog that shows it

 private:
  void ReadItem(const JsonObject& json);
  void ReadCurrency(const JsonObject& json);
  void AddCurrency(const JsonObject& json);
  void ReadPerk(const JsonObject& json);
};

}  // namespace corvane

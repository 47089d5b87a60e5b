#pragma once

#include <string>

#include "protocol/reward.h"
#include "protocol/voucher.h"

namespace corvane {

class JsonObject;

/// The known content of a voucher.
struct VoucherContent {
  explicit VoucherContent(const QxItem_VoucherItem& voucher);

  std::string bundle, image, name;
  std::int32_t stars = 0;
  bool isFragment = false;                                         ///< part of an item, marked on its picture
  std::int32_t quantity = -1;                                      ///< -1 if it cannot be counted
  QxItem_InventoryType inventory = QxItem_InventoryType::Unknown;  ///< storage that it needs
  QxReward_RewardDefinition reward;                                ///< for the dialog with rewards

 private:
  void ReadItem(const JsonObject& json);
  void ReadCurrency(const JsonObject& json);
  void AddCurrency(const JsonObject& json);
  void ReadPerk(const JsonObject& json);
};

}  // namespace corvane

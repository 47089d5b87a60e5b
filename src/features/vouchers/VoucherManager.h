#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "account/FeatureManager.h"

namespace corvane {

class QxItem_VoucherItem;

/// The player's unclaimed vouchers. Fires `VoucherDataChangeMessage` after changes.
class VoucherManager final : public FeatureManager {
 public:
  using Record = std::shared_ptr<const QxItem_VoucherItem>;
  /// Sort order by expiry date. Stored with these values.
  enum VouchersSortDirection : std::int32_t { Ascending = 1, Descending = -1 };

  explicit VoucherManager(ClientAccountData&);
  void LocalPlayerDidLogin() override;
  bool TakeItem(const std::shared_ptr<InventoryItem>& item) override;

  /// Requests all vouchers again.
  void LoadVoucherInformation(std::function<void(bool success)> callback = nullptr);
  /// False before the server has sent all of them.
  bool IsComplete() const { return isComplete_; }
  /// Ignores expired vouchers and replaces existing ones.
  void AddVoucher(Record voucher);
  void RemoveVoucherByID(const QxGukey& id);
  /// Does not fire an event.
  void ClearVouchers();

  /// Valid until the vouchers change.
  const std::vector<Record>& GetOrderedVouchers() const;
  std::int32_t GetNumVouchers() const { return static_cast<std::int32_t>(vouchers_.size()); }

  /// The player's choice, stored on this device.
  VouchersSortDirection SortDirection() const { return direction_; }
  void ReverseSortDirection();

  /// True for gifts from friends.
  static bool IsSocialVoucher(const QxItem_VoucherItem& voucher);
  /// Writes to the local log.
  void DEBUG_Print() const;

 private:
  std::unordered_map<QxGukey, Record> vouchers_;
  mutable std::vector<Record> ordered_;  // created on first use
  VouchersSortDirection direction_;
  bool isComplete_ = false;
};

}  // namespace corvane

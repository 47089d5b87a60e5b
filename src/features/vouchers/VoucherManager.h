#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "account/FeatureManager.h"

namespace corvane {

class QxItem_VoucherItem;

/// The vouchers that wait for the player. `VoucherDataChangeMessage` tells of every change.
class VoucherManager final : public FeatureManager {
 public:
  using Record = std::shared_ptr<const QxItem_VoucherItem>;
  /// Which comes first, by the time at which they end. Stored like this.
  enum VouchersSortDirection : std::int32_t { Ascending = 1, Descending = -1 };

  explicit VoucherManager(ClientAccountData&);
  void LocalPlayerDidLogin() override;
  bool TakeItem(const std::shared_ptr<InventoryItem>& item) override;

  /// Asks the server for all of them once more.
  void LoadVoucherInformation(std::function<void(bool success)> callback = nullptr);
  /// False while the server has not told of all of them.
  bool IsComplete() const { return isComplete_; }
  /// One that has ended already is not taken. One that is held already is replaced.
  void AddVoucher(Record voucher);
  void RemoveVoucherByID(const QxGukey& id);
  /// Without an event.
  void ClearVouchers();

  /// Valid until they change.
  const std::vector<Record>& GetOrderedVouchers() const;
  std::int32_t GetNumVouchers() const { return static_cast<std::int32_t>(vouchers_.size()); }

  /// The player's choice, which the device remembers.
  VouchersSortDirection SortDirection() const { return direction_; }
  void ReverseSortDirection();

  /// From a friend.
  static bool IsSocialVoucher(const QxItem_VoucherItem& voucher);
  /// Into the local log.
  void DEBUG_Print() const;

 private:
  std::unordered_map<QxGukey, Record> vouchers_;
  mutable std::vector<Record> ordered_;  // empty until it is asked for
  VouchersSortDirection direction_;
  bool isComplete_ = false;
};

}  // namespace corvane

#pragma once

#include <vector>

#include "features/vouchers/VoucherManager.h"

namespace corvane {

/// Opens a voucher once there is room for what is in it, and shows that.
void ClaimVoucher(const VoucherManager::Record& voucher);
/// All at once. What was in them is seen where it went.
void ClaimVouchers(const std::vector<VoucherManager::Record>& vouchers);

}  // namespace corvane

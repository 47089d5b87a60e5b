#pragma once

#include <vector>

#include "features/vouchers/VoucherManager.h"

namespace corvane {

/// Claims a voucher if there is enough storage and shows its content.
void ClaimVoucher(const VoucherManager::Record& voucher);
/// Claims all of them without showing each content.
void ClaimVouchers(const std::vector<VoucherManager::Record>& vouchers);

}  // namespace corvane

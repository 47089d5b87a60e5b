#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// The vouchers that the player holds have changed.
struct VoucherDataChangeMessage : EventManagerEvent {};

/// The server refused a claim.
struct VoucherRedeemFailureMessage : EventManagerEvent {};

}  // namespace corvane

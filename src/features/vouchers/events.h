#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the player's vouchers have changed.
struct VoucherDataChangeMessage : EventManagerEvent {};

/// Fired when the server has refused a claim.
struct VoucherRedeemFailureMessage : EventManagerEvent {};

}  // namespace corvane

#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the received invitations have changed. Changes to friends fire `FriendsUpdated` in account/events.h.
struct InvitationsUpdated : EventManagerEvent {};

/// Fired when referrals or their rewards have changed.
struct ReferralsUpdated : EventManagerEvent {};

}  // namespace corvane

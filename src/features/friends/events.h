#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Somebody would like to be a friend, or no longer. Changes of the friends themselves are `FriendsUpdated` in
/// account/events.h.
struct InvitationsUpdated : EventManagerEvent {};

/// Who brought whom into the game, or what that has earned.
struct ReferralsUpdated : EventManagerEvent {};

}  // namespace corvane

#pragma once

namespace corvane {

/// After a lost connection was made anew: asks for what the player owns, as the login does, and tells the account what
/// differs as if the server had said it now. Nothing waits for it.
void TellMissedChanges();

}  // namespace corvane

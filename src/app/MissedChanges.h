#pragma once

namespace corvane {

/// After a reconnect, loads the player's data again and reports all differences to the account as if the server had
/// just sent them. Runs in the background.
void TellMissedChanges();

}  // namespace corvane

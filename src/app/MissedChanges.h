#pragma once

namespace corvane {

/// After a reconnect, loads the player's data again and reports all differences to the account as if the server had
/// just sent them. Then ends the shields of lost requests, and tells the player to check whether they have happened.
void TellMissedChanges();

}  // namespace corvane

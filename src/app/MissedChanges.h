#pragma once

#include <memory>
#include <vector>

namespace corvane {

/// After a reconnect, loads the player's data again and reports all differences to the account as if the server had
/// just sent them. Runs in the background, but keeps the shields until then.
void TellMissedChanges(std::vector<std::shared_ptr<void>> shields = {});

}  // namespace corvane

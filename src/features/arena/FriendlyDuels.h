#pragma once

#include <string>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

/// Battles for fun against the teams that friends and guild mates have left behind. Both need no screen to live on.
struct FriendlyDuels {
  /// Lets the player choose a team against somebody's, or says that there is none.
  static void BeginDuel(const std::string& playerID);
  /// Lets the player choose who defends; those in the first places are offered.
  static void ChooseDefenders(std::vector<QxGukey> initialIDs = {});
};

}  // namespace corvane

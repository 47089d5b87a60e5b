#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Json.h"
#include "protocol/coop.h"

namespace corvane {

/// The result of a lobby, or of the launch screen for raids with an ally.
struct CoopLaunchScreenResult {
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;
  QxGukey selectedAirshipID;
  std::vector<QxMultiplayer_Team> allyTeams;  ///< teams of the other players

  // --- only from the lobby ---
  QxGukey leaderKey;
  JsonObject metaData;  ///< contains the floor

  // --- only for raids ---
  std::int32_t raidCount = 0;
  std::vector<std::vector<std::int32_t>> attackOrders;  ///< as in `MissionLaunchScreenResult`
  QxCoop_Ally ally;
};

using CoopLaunchScreenResultDelegate = std::function<void(bool success, const CoopLaunchScreenResult& result)>;

}  // namespace corvane

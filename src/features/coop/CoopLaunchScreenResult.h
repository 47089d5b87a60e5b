#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Json.h"
#include "protocol/coop.h"

namespace corvane {

/// What a launch screen for two hands back when it closes: the lobby, or the one where an ally's team comes along.
struct CoopLaunchScreenResult {
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;
  QxGukey selectedAirshipID;
  std::vector<QxMultiplayer_Team> allyTeams;  ///< of the other players

  // --- from the lobby ---
  QxGukey leaderKey;
  JsonObject metaData;  ///< which floor the room is for

  // --- with an ally ---
  std::int32_t raidCount = 0;
  std::vector<std::vector<std::int32_t>> attackOrders;  ///< as in MissionLaunchScreenResult
  QxCoop_Ally ally;
};

using CoopLaunchScreenResultDelegate = std::function<void(bool success, const CoopLaunchScreenResult& result)>;

}  // namespace corvane

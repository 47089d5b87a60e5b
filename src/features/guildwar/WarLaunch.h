#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Routine.h"
#include "features/guildwar/Wars.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class MissionInfo;

/// Settings for a war's launch screen, and the function that receives the chosen team.
struct WarLaunch {
  MissionType againstGuards, againstPlayer;
  std::int32_t cost = 0;
  /// `MissionInfo` is the battle that the launch screen has made, or null against guards.
  std::function<void(std::vector<QxGukey> heroes, QxGukey airship, std::shared_ptr<MissionInfo>, AttackOrders)> then;
  bool isFromAirship = false;  ///< the team's airship is already there; second war only
};

/// Opens the launch screen with the node's defenders, which are guards or a player's team.
template <class War>
engine::Routine ChooseWarTeam(typename War::Node node, WarLaunch launch);

}  // namespace corvane

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Routine.h"
#include "features/guildwar/Wars.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class MissionInfo;

/// What the player chooses a team for, and what then happens with it.
struct WarLaunch {
  MissionType againstGuards, againstPlayer;
  std::int32_t cost = 0;
  /// Against who holds the node comes the battle, too, as the launch screen has made it.
  std::function<void(std::vector<QxGukey> heroes, QxGukey airship, std::shared_ptr<MissionInfo>, AttackOrders)> then;
  bool isFromAirship = false;  ///< the team has flown there, which only the second war knows
};

/// Opens the launch screen with the node's defenders: the guards of its mission, or its holder's team.
template <class War>
engine::Routine ChooseWarTeam(typename War::Node node, WarLaunch launch);

}  // namespace corvane

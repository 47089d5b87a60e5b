#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Routine.h"
#include "features/guildwar/Wars.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class MissionInfo;
struct MissionXML;

/// What the player chooses a team for, and what then happens with it.
struct WarLaunch {
  MissionType againstGuards, againstPlayer;
  std::int32_t cost = 0;
  /// Against who holds the node comes the battle, too, as the launch screen has made it.
  std::function<void(std::vector<QxGukey> heroes, QxGukey airship, std::shared_ptr<MissionInfo>, AttackOrders)> then;
  bool isFromAirship = false;  ///< the team has flown there, which only the second war knows
};

/// Opens the launch screen with those who defend the node: its guards, whose mission that is, or the holder's team,
/// which the server has to tell first.
template <class War>
engine::Routine ChooseWarTeam(typename War::Node node, std::shared_ptr<const MissionXML> mission, WarLaunch launch);

}  // namespace corvane

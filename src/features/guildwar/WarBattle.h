#pragma once

#include <memory>

#include "engine/Routine.h"
#include "features/guildwar/Wars.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class MissionInfo;

/// Asks the server for a battle for that node, and shows it once it is granted: the launch screen in front stays until
/// then, so that a refusal leaves the team as chosen. The request names the team. Against who holds the node the launch
/// screen has made the battle; against its guards there is none yet.
template <class War>
engine::Routine BeginWarBattle(typename War::Node node, typename War::BeginMissionRequest request,
                               std::shared_ptr<MissionInfo> info, AttackOrders orders);

}  // namespace corvane

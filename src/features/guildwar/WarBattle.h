#pragma once

#include <memory>

#include "engine/Routine.h"
#include "features/guildwar/Wars.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class MissionInfo;

/// Asks the server for a battle at this node and shows it. The launch screen stays open until the server agrees, so
/// that a refusal keeps the chosen team. `info` is the battle from the launch screen, or null against guards.
template <class War>
engine::Routine BeginWarBattle(typename War::Node node, typename War::BeginMissionRequest request,
                               std::shared_ptr<MissionInfo> info, AttackOrders orders);

}  // namespace corvane

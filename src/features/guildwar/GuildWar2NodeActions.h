#pragma once

#include <string>

namespace corvane {

/// What the player's tap on a node of the second war leads to: a battle, with a new team where the guild can attack,
/// else with one that has flown there.
void ActOnWar2Node(const std::string& nodeID);

/// Sends an airship to the territory of that node, whose defenders the player sees meanwhile.
void DeployAirship(const std::string& nodeID);

}  // namespace corvane

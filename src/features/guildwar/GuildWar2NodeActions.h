#pragma once

#include <memory>
#include <string>

namespace corvane {

struct MissionXML;

/// What the player's tap on a node of the second war leads to: a battle, with a new team where the guild can attack,
/// else with one that has flown there. The mission is that of a node which nobody holds.
void ActOnWar2Node(const std::string& nodeID, std::shared_ptr<const MissionXML> mission);

/// Sends an airship to the territory of that node, whose defenders the player sees meanwhile.
void DeployAirship(const std::string& nodeID);

}  // namespace corvane

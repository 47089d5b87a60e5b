#pragma once

#include <string>

namespace corvane {

/// Handles a tap on a node of the second war. The player attacks it with a new team if the guild can attack there, or
/// with a team whose airship has arrived.
void ActOnWar2Node(const std::string& nodeID);

/// Sends an airship to the territory of this node. The launch screen shows the node's defenders.
void DeployAirship(const std::string& nodeID);

}  // namespace corvane

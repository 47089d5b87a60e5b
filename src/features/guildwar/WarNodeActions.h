#pragma once

#include <memory>
#include <string>

namespace corvane {

struct MissionXML;

/// What the player's tap on a node of the first war leads to: a battle against who holds it, or the choice of who
/// defends it. The mission is that of a node which nobody holds.
void ActOnWarNode(const std::string& nodeID, std::shared_ptr<const MissionXML> mission);

}  // namespace corvane

#pragma once

#include <string>

namespace corvane {

/// What the player's tap on a node of the first war leads to: a battle against who holds it, or the choice of who
/// defends it.
void ActOnWarNode(const std::string& nodeID);

}  // namespace corvane

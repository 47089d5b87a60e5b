#pragma once

#include <string>

namespace corvane {

/// Handles a tap on a node of the first war: the player attacks it, or chooses its defenders if the guild holds it.
void ActOnWarNode(const std::string& nodeID);

}  // namespace corvane

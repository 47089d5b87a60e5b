#pragma once

#include <functional>

#include "gamedata/PathNode.h"

namespace corvane {

/// What the player does on the path. Each leads through dialogs or screens and needs none of them to live on; the state
/// follows from the server.
struct PathActions {
  /// Chooses a team and fights for the node.
  static void Fight(const PathNode& node);
  /// To the last camp. Asks the player first.
  static void FallBack();
  /// Begins the path again at the next rank.
  static void BeginNextRank(std::function<void()> onBegun);
};

}  // namespace corvane

#pragma once

#include "gamedata/PathNode.h"

namespace corvane {

/// The player's actions on the path. They open dialogs and screens themselves. `PathOfTheAncientsData` is updated
/// afterwards.
struct PathActions {
  /// Chooses a team and fights for the node.
  static void Fight(const PathNode& node);
  /// Returns to the last camp after the player has confirmed.
  static void FallBack();
  /// Starts the path again with the next rank after the player has confirmed.
  static void BeginNextRank();
};

}  // namespace corvane

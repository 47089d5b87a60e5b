#pragma once

#include <vector>

#include "protocol/pvp.h"

namespace corvane {

/// Leads from the arena into battles and raids. Works without the screen that called it.
struct ArenaFights {
  /// Opens the launch screen against the player's current opponent.
  static void ShowMissionLaunch(bool isRaid);
  /// Gets another opponent for gold. The chosen heroes stay selected.
  static void AskForAnother(bool isRaid);

  /// Returns the opponents of a raid with the chosen one first. The previous first one moves to the end.
  static std::vector<QxPVP_ArenaOpponent> BeginningWith(const QxPVP_ArenaOpponent& chosen,
                                                        std::vector<QxPVP_ArenaOpponent> opponents);
};

}  // namespace corvane

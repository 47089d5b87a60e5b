#pragma once

#include <vector>

#include "protocol/pvp.h"

namespace corvane {

/// From the arena into a battle or a raid. The ways lead through several screens and need none of them to live on.
struct ArenaFights {
  /// Against the opponent who waits for the player.
  static void ShowMissionLaunch(bool isRaid);
  /// For gold; the heroes who were chosen stay.
  static void AskForAnother(bool isRaid);

  /// Whom a raid is fought against: the one chosen comes first, and whoever stood there goes to the end.
  static std::vector<QxPVP_ArenaOpponent> BeginningWith(const QxPVP_ArenaOpponent& chosen,
                                                        std::vector<QxPVP_ArenaOpponent> opponents);
};

}  // namespace corvane

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

class MissionInstanceVisualizer;

/// Returns the current battle screen, or null.
MissionInstanceVisualizer* BattleOnScreen();
/// Ignores taps on units of the current battle, if any.
void IgnoreCharacterTaps(bool ignore);

/// Returns the player's first hero of each kind.
std::vector<QxGukey> HeroesNamed(const std::vector<std::string>& names);
/// Starts the battle of a map node with the given heroes of the player. `leaveScreens` closes the present screens once
/// the loading screen covers them. By default, the current battle is closed, if any.
void LaunchTutorialBattle(const std::string& regionKey, const std::string& nodeKey, std::vector<QxGukey> heroes,
                          std::function<void()> leaveScreens = {});

}  // namespace corvane

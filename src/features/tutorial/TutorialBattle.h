#pragma once

#include <functional>
#include <string>
#include <vector>

namespace corvane {

class MissionInstanceVisualizer;

/// The battle that is fought on the screen; null when there is none.
MissionInstanceVisualizer* BattleOnScreen();
/// Of its units, if there is a battle.
void IgnoreCharacterTaps(bool ignore);

/// Begins the battle of a node with those of the player's heroes. It takes the place of the battle on the screen, if
/// there is one; or else `leaveScreens` makes room for it, as soon as a loading screen hides that.
void LaunchTutorialBattle(const std::string& regionKey, const std::string& nodeKey,
                          const std::vector<std::string>& requiredHeroes, std::function<void()> leaveScreens = {});

}  // namespace corvane

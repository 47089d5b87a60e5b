#pragma once

namespace corvane {

class MissionInstanceVisualizer;

/// The battle that is fought on the screen; null when there is none.
MissionInstanceVisualizer* BattleOnScreen();
/// Of its units, if there is a battle.
void IgnoreCharacterTaps(bool ignore);

}  // namespace corvane

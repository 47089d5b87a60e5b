#include "features/tutorial/TutorialBattle.h"

#include "battleview/stage/MissionInstanceVisualizer.h"

namespace corvane {

MissionInstanceVisualizer* BattleOnScreen() {
  return dynamic_cast<MissionInstanceVisualizer*>(BaseMissionVisualizer::GetCurrentVisualizer());
}

void IgnoreCharacterTaps(bool ignore) {
  if (auto* battle = BattleOnScreen()) battle->ignoreCharacterInput = ignore;
}

}  // namespace corvane

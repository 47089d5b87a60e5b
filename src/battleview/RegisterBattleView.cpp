#include "battleview/RegisterBattleView.h"

#include "battleview/hud/CombatEffectDialog.h"
#include "battleview/stage/CombatTestScene.h"
#include "battleview/steps/ActionCameraManager.h"
#include "engine/Templates.h"

namespace corvane {

void RegisterBattleView() {
  using engine::Templates;
  Templates::Register<MissionInstanceVisualizer>("Combat");
  Templates::Register<CombatTestScene>("CombatTest");
  Templates::Component<CharacterSpawnController>("CharacterSpawnController");
  Templates::Component<WorldPointSpawnController>("WorldPointSpawnController");
  Templates::Component<CombatEffectsButton>("CombatEffectsButton");
  Templates::Component<ActionCameraManager>("ActionCameraManager");
  Templates::Component<ActionCameraAdapter>("ActionCameraAdapter");
}

}  // namespace corvane

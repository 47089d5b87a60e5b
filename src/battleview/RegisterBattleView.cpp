#include "battleview/RegisterBattleView.h"

#include "battleview/hud/AdvancedStatsController.h"
#include "battleview/hud/CombatEffectDialog.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "battleview/results/CombatItemRewardDialog.h"
#include "battleview/results/GameOverWindow.h"
#include "battleview/results/NoEquipmentDialog.h"
#include "battleview/results/RewardDialogController.h"
#include "battleview/results/TreasureDialogController.h"
#include "battleview/stage/CombatTestScene.h"
#include "battleview/stage/FXAdapter.h"
#include "battleview/stage/SceneEffects.h"
#include "battleview/steps/ActionCameraManager.h"
#include "engine/Templates.h"

namespace corvane {

void RegisterBattleView() {
  using engine::Templates;
  Templates::Register<MissionInstanceVisualizer>("Combat");
  Templates::Register<CombatTestScene>("CombatTest");
  Templates::Register<CombatEffectDialog>("CombatEffects");
  Templates::Register<CombatEffectDetailedInfo>("CombatEffectInfoDialog");
  for (const char* key : {"CombatStats", "CombatStats_mini"}) Templates::Register<CombatStatsController>(key);
  Templates::Register<AdvancedStatsController>(AdvancedStatsController::SCREEN_KEY);
  Templates::Register<GameOverWindow>("Defeat");
  for (const char* key : {"RewardDialog", "RewardDialogNoXP", "TournamentRewardDialog"})
    Templates::Register<RewardDialogController>(key);
  Templates::Register<CombatItemRewardDialog>("CombatItemRewardDialog");
  Templates::Register<TreasureDialogController>("TreasureDialog");
  Templates::Register<NoEquipmentDialog>("NoEquipmentDialog");
  Templates::Register<ReplayVisualizer>("Replay");
  Templates::Register<ReplayListDialogController>("ReplayList");
  Templates::Register<ReplayViewShareDialog>("ReplayViewShareDialog");
  Templates::Register<ReplayCompleteDialogController>("ReplayComplete");
  Templates::Component<CharacterSpawnController>("CharacterSpawnController");
  Templates::Component<WorldPointSpawnController>("WorldPointSpawnController");
  Templates::Component<CombatEffectsButton>("CombatEffectsButton");
  Templates::Component<CombatEnvironment>("CombatEnvironment");
  Templates::Component<FXAdapter>("FXAdapter");
  Templates::Component<FXAdapter_XWeaponTrails>("FXAdapter_XWeaponTrails");
  Templates::Component<HeroesInfoButton>("HeroesInfoButton");
  Templates::Component<AnimTestButton>("AnimTestButton");
  Templates::Component<LightDimmerAdapter>("LightDimmerAdapter");
  Templates::Component<StageCamInputHandler>("StageCamInputHandler");
  Templates::Component<ActionCameraManager>("ActionCameraManager");
  Templates::Component<ActionCameraAdapter>("ActionCameraAdapter");
}

}  // namespace corvane

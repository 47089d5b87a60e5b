#include "features/launch/LaunchScreens.h"

#include "engine/Templates.h"
#include "features/launch/ItemDropsDialogController.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/PickAttackOrderDialogController.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "features/raids/RaidAmountDialogController.h"
#include "features/teams/CreateTeamDialogController.h"
#include "features/teams/TeamEditDialog.h"
#include "features/teams/TeamSaveConfirmDialogController.h"

namespace corvane {

void RegisterLaunch() {
  using engine::Templates;
  Templates::Register<TipsAndSplashLoadScreenController>("LoadScreen");
  Templates::Register<MissionLaunchScreenController>("MissionLaunch");
  Templates::Register<PickAttackOrderDialogController>("PickAttackOrderDialog");
  Templates::Register<ItemDropsDialogController>("ItemDrops");
  Templates::Register<MissionHelpDialogController>("MissionHelp");
  Templates::Register<RaidAmountDialogController>("RaidAmount");
  Templates::Register<CreateTeamDialogController>("CreateTeam");
  Templates::Register<TeamSaveConfirmDialogController>("TeamSaveConfirm");
  Templates::Register<TeamEditDialog>("TeamEditDialog");
}

}  // namespace corvane

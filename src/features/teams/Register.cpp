#include "engine/Templates.h"
#include "features/teams/CreateTeamDialogController.h"
#include "features/teams/TeamEditDialog.h"
#include "features/teams/TeamSaveConfirmDialogController.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterTeams() {
  using engine::Templates;
  Templates::Register<CreateTeamDialogController>("CreateTeam");
  Templates::Register<TeamSaveConfirmDialogController>("TeamSaveConfirm");
  Templates::Register<TeamEditDialog>("TeamEditDialog");
  Examples::Add([](TeamSaveConfirmDialogController& dialog) { dialog.Init("Dawn", nullptr); });
}

}  // namespace corvane

#include "features/worldmap/nodes/NodeBattle.h"

#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "foundation/Logger.h"
#include "ui/CorvaneDialogPresenter.h"
#include "ui/ScreenDirector.h"

namespace corvane {

void NodeBattle::Play(std::function<void(std::function<void(Permission)> then)> ask) && {
  if (!leaveScreens)
    leaveScreens = [launch = engine::Ref(ScreenDirector::Director().CurrentScreen())] {
      if (launch) ScreenDirector::Director().Close(*launch);
    };
  MissionLoadingScreen::Show(destination, [battle = *this, ask = std::move(ask)] {
    battle.leaveScreens();
    ask([battle](Permission permission) { engine::Run(Go(battle, std::move(permission))); });
  });
}

engine::Routine NodeBattle::Go(NodeBattle battle, Permission permission) {
  if (!permission.answered) {
    MissionLoadingScreen::Cancel();
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
  } else if (!permission.granted) {
    MissionLoadingScreen::Cancel();
    Logger::Error("The server refuses the battle of a node", Logger::LocalAndRemote,
                  {{"failReasonStr", permission.reason}});
    if (battle.refusalLogsOut)
      CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(permission.reason);
    else
      BasicDialogPresenter::PresentDefaultBasicDialog({.title = "worldmap_error", .message = permission.reason});
  } else if (battle.pay && !co_await battle.pay(permission.mission)) {
    MissionLoadingScreen::Cancel();
  } else {
    battle.Show(permission.mission);
  }
}

void NodeBattle::Show(const QxMission_MissionInfo& mission) const {
  try {
    const auto info = std::make_shared<MissionInfo>(mission);
    if (missionType != MissionType::Unknown) info->missionType = missionType;
    MissionManager::ShownOptions options;
    options.missionDescription = description;
    options.lastStageAttackOrder = launch.stageAttackOrders;
    if (Services::Get<MissionManager>().BeginVisualizedCombat(info, std::move(options))) return;
  } catch (const std::exception& error) {
    Logger::Exception(error, "The battle of a node cannot begin", Logger::LocalAndRemote);
    BasicDialogPresenter::PresentDefaultBasicDialog({.title = "worldmap_error", .message = "missionload_failed"});
  }
  MissionLoadingScreen::Cancel();
}

}  // namespace corvane

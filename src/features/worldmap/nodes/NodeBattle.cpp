#include "features/worldmap/nodes/NodeBattle.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "foundation/Logger.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void NodeBattle::Play(std::function<engine::RoutineOf<Permission>()> ask) && {
  if (!leaveScreens)
    leaveScreens = [launch = engine::Ref(ScreenDirector::Director().CurrentScreen())] {
      if (launch) ScreenDirector::Director().Close(*launch);
    };
  MissionLoadingScreen::Show(
      destination, [battle = *this, ask = std::move(ask)] { engine::Run(GoOn(battle, ask), &LocalPlayer()); });
}

engine::Routine NodeBattle::GoOn(NodeBattle battle, std::function<engine::RoutineOf<Permission>()> ask) {
  battle.leaveScreens();
  const Permission permission = co_await ask();
  bool begins = permission.granted;
  if (begins && battle.pay) begins = co_await battle.pay(permission.mission);
  if (begins) co_return battle.Show(permission.mission);
  MissionLoadingScreen::Cancel();
  if (!permission.granted) battle.TellRefusal(permission);
}

void NodeBattle::TellRefusal(const Permission& permission) const {
  const std::string reason = permission.answered ? permission.reason : "errormessage_serverfailedrespond";
  Logger::Error("The server refused to start a node's battle", Logger::LocalAndRemote, {{"failReasonStr", reason}});
  if (!permission.answered)
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
  else
    TellPlayer(refusedTitle, refusedMessage.empty() ? reason : refusedMessage);
}

void NodeBattle::Show(const QxMission_MissionInfo& mission) const {
  try {
    const auto info = std::make_shared<MissionInfo>(mission, nodeLevel);
    if (missionType != MissionType::Unknown) info->missionType = missionType;
    MissionManager::ShownOptions options;
    options.missionDescription = description;
    options.lastStageAttackOrder = launch.stageAttackOrders;
    options.characterHealthFractions = healthFractions;
    if (Services::Get<MissionManager>().BeginVisualizedCombat(info, std::move(options))) return;
  } catch (const std::exception& error) {
    Logger::Exception(error, "Cannot start a node's battle", Logger::LocalAndRemote);
    TellPlayer("worldmap_error", "missionload_failed");
  }
  MissionLoadingScreen::Cancel();
}

}  // namespace corvane

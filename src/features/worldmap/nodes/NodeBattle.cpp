#include "features/worldmap/nodes/NodeBattle.h"

#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "foundation/Logger.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void NodeBattle::Play(std::function<void(std::function<void(Permission)> then)> ask) && {
  if (!leaveScreens)
    leaveScreens = [launch = engine::Ref(ScreenDirector::Director().CurrentScreen())] {
      if (launch) ScreenDirector::Director().Close(*launch);
    };
  MissionLoadingScreen::Show(destination, [battle = *this, ask = std::move(ask)] {
    battle.leaveScreens();
    ask([battle](const Permission& permission) { battle.OnPermission(permission); });
  });
}

void NodeBattle::OnPermission(const Permission& permission) const {
  if (permission.granted) {
    if (!pay) return Show(permission.mission);
    engine::Run(PayAndShow(*this, permission.mission));
    return;
  }
  MissionLoadingScreen::Cancel();
  const std::string reason = permission.answered ? permission.reason : "errormessage_serverfailedrespond";
  Logger::Error("The server refused to start a node's battle", Logger::LocalAndRemote, {{"failReasonStr", reason}});
  if (!permission.answered)
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
  else
    TellPlayer(refusedTitle, refusedMessage.empty() ? reason : refusedMessage);
}

engine::Routine NodeBattle::PayAndShow(NodeBattle battle, QxMission_MissionInfo mission) {
  const bool isPaid = co_await battle.pay(mission);
  if (isPaid)
    battle.Show(mission);
  else
    MissionLoadingScreen::Cancel();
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

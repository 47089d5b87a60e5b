#include "features/worldmap/nodes/NodeRaid.h"

#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/raid.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void NodeRaid::ShowStart(std::shared_ptr<QxRaidTask> raid, std::vector<engine::Ref<ScreenController>> left,
                         bool showsRaid, bool showsConquest) {
  auto& director = ScreenDirector::Director();
  director.LoadDialogScreen("RaidStart", [=, &director](RaidStartDialogController& dialog) {
    dialog.Init(raid, [=, &director, waiting = engine::Ref(&dialog)] {
      if (waiting) director.Close(*waiting);
      for (const auto& screen : left)
        if (screen) director.Close(*screen);
      if (showsRaid) RaidScreenController::ShowRaidsOf({raid}, ViewRaidsEvent::StartAction::None, 0, showsConquest);
    });
    director.PushDialog(dialog);
  });
}

void NodeRaid::Begin() && {
  QxWorldMap_RaidRegionRequest request;
  request.regionID = region->regionID;
  request.nodeKey = nodeKey;
  request.heroParticipantIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  request.raidAmount = launch.raidAmount;
  for (const auto& order : launch.stageAttackOrders) request.attackOrders.emplace_back().attackOrder = order;
  const engine::Ref launchScreen(ScreenDirector::Director().CurrentScreen());
  CommsManager::Instance().Request(
      request, {}, [raid = std::move(*this), launchScreen](ResponseResult, const auto* response) {
        if (response && response->success) {
          raid.region->BeginRaid(response->raidTask);
          return ShowStart(raid.region->raidTask(), {launchScreen}, raid.showsRaid, raid.showsConquest);
        }
        if (!response && launchScreen) ScreenDirector::Director().Close(*launchScreen);  // the raid may have begun
        const std::string reason = response ? response->failReasonStr : "errormessage_serverfailedrespond";
        Logger::Error("The server refused a raid", Logger::LocalAndRemote, {{"failReasonStr", reason}});
        if (!response)
          CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
        else
          TellPlayer("worldmap_error", reason);
      });
}

}  // namespace corvane

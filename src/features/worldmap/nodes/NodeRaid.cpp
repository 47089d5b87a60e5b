#include "features/worldmap/nodes/NodeRaid.h"

#include "features/worldmap/regions/BaseRiftRegion.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/raid.h"
#include "ui/CorvaneDialogPresenter.h"
#include "ui/ScreenDirector.h"

namespace corvane {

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
          if (launchScreen) ScreenDirector::Director().Close(*launchScreen);
          return;
        }
        const std::string reason = response ? response->failReasonStr : "errormessage_serverfailedrespond";
        Logger::Error("The server refuses a raid", Logger::LocalAndRemote, {{"failReasonStr", reason}});
        if (!response || raid.refusalLogsOut)
          CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
        else
          BasicDialogPresenter::PresentDefaultBasicDialog({.title = "worldmap_error", .message = reason});
      });
}

}  // namespace corvane

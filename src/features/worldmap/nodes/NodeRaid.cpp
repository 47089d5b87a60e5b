#include "features/worldmap/nodes/NodeRaid.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/story/events.h"
#include "foundation/Logger.h"
#include "protocol/raid.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void NodeRaid::ShowStart(std::shared_ptr<QxRaidTask> raid, std::vector<engine::Ref<ScreenController>> left,
                         bool showsConquest) {
  auto& director = ScreenDirector::Director();
  director.LoadDialogScreen("RaidStart", [=, &director](RaidStartDialogController& dialog) {
    dialog.Init(raid, [=, &director, waiting = engine::Ref(&dialog)] {
      if (waiting) director.Close(*waiting);
      for (const auto& screen : left)
        if (screen) director.Close(*screen);
      if (raid->IsComplete() && !raid->HasRewards()) return;  // it has already failed, which has its own message
      // The raid replaces the battles of its island. Show it at once, before the map can open other dialogs.
      EventManager::Fire(HideStoryRegionViewMessage());
      RaidScreenController::ShowRaidsOf({raid}, ViewRaidsEvent::StartAction::None, 0, showsConquest);
    });
    director.PushDialog(dialog);
  });
}

static engine::Routine Send(NodeRaid raid, QxWorldMap_RaidRegionRequest request) {
  const engine::Ref launchScreen(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (reply && reply->success) {
    raid.region->BeginRaid(reply->raidTask);
    co_return NodeRaid::ShowStart(raid.region->raidTask(), {launchScreen}, raid.showsConquest);
  }
  const std::string reason = reply ? reply->failReasonStr : "errormessage_serverfailedrespond";
  Logger::Error("The server refused a raid", Logger::LocalAndRemote, {{"failReasonStr", reason}});
  if (reply) co_return TellPlayer("worldmap_error", reason);
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
}

void NodeRaid::Begin() && {
  QxWorldMap_RaidRegionRequest request;
  request.regionID = region->regionID;
  request.nodeKey = nodeKey;
  request.heroParticipantIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  request.raidAmount = launch.raidAmount;
  for (const auto& order : launch.stageAttackOrders) request.attackOrders.emplace_back().attackOrder = order;
  engine::Run(Send(std::move(*this), std::move(request)), &LocalPlayer().Get<WorldMap>());
}

}  // namespace corvane

#include "features/coop/CoopGame.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "features/coop/QxCoopTask.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void CoopGame::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxCoop_ReportReplayCompletedResponse>(
      [](const QxCoop_ReportReplayCompletedResponse& message) {
        const auto& map = LocalPlayer().Get<WorldMap>();
        if (const auto region = map.GetActiveRegionForID<CoopRegion>(message.coopTask.regionID))
          region->UpdateCoopTask(message.coopTask);
      }));
}

bool CoopGame::CheckForReplay() {
  for (const Region& region : LocalPlayer().Get<WorldMap>().GetCoopRegions()) {
    const auto task = region->coopTask();
    if (!task || !task->HasResult()) continue;
    task->DownloadAndSaveReplayIfNecessary();
    task->ShowResultDialog();
    return true;
  }
  return false;
}

bool CoopGame::CheckForGuild() {
  if (LocalPlayer().Get<AccountGuild>().HasGuild()) return true;
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "coop_dungeon_need_guild_title", .message = "coop_dungeon_need_guild_msg", .onConfirmed = [] {
         ScreenDirector::Director().PopAllDialogs();
         ScreenDirector::Director().PushDialogWithKey("GuildSearch");
       }});
  return false;
}

void CoopGame::BeginRaid(const Region& region, const CoopLaunchScreenResult& launch) {
  if (launch.allyTeams.empty()) return;
  QxCoop_BeginRaidRequest request;
  request.regionID = region->regionID;
  request.airshipID = launch.selectedAirshipID;
  request.participants = launch.selectedHeroIDs;
  request.ally = launch.allyTeams.front();
  request.count = launch.raidCount;
  for (const auto& order : launch.attackOrders) request.attackOrders.emplace_back().attackOrder = order;
  Ask(std::move(request), TapShieldType::Show, [id = region->regionID](const QxCoop_BeginRaidResponse* response) {
    if (!response) return;
    const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID<CoopRegion>(id);
    if (region && response->success && !response->coopTask.isNull) {
      region->UpdateCoopTask(response->coopTask);
      region->StartTasks();
      return region->coopTask()->ShowLoadingDialog();
    }
    Logger::Error("CoopRegionsView got a failed QxCoop_BeginRaidResponse", Logger::LocalAndRemote,
                  {{"failReasonStr", response->failReasonStr}});
    BasicDialogPresenter::PresentDefaultBasicDialog({.title = "Error", .message = response->failReasonStr});
  });
}

}  // namespace corvane

#include "features/worldmap/rifts/Exploration.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "features/launch/MissionLaunch.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/RegionReply.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

constexpr const char* noAnswer = "errormessage_serverfailedrespond";

float SecondsRemaining(const ExploreRegion& region) {
  return region.IsExploring() ? region.explorationTask()->SecondsRemainingOnTask() : 0;
}

engine::Routine Send(Exploration::Region region, QxWorldMap_ExploreRegionRequest request) {
  const engine::Ref screen(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  const bool isBegun = reply && reply->success;
  const bool isGone = !LocalPlayer().Get<WorldMap>().GetActiveRegionForID(region->regionID);
  // Close the screen first, because that closes all dialogs.
  if (screen && (isBegun || isGone)) ScreenDirector::Director().Close(*screen);
  if (!IsAccepted(reply, "an exploration")) co_return;
  std::vector<QxGukey> participants = reply->heroParticipantIDs;
  participants.push_back(reply->airshipID);
  region->BeginExploringRegion(std::move(participants));
}

void Explore(const Exploration::Region& region, const MissionLaunchScreenResult& launch) {
  if (!launch.confirmed)
    return Logger::Error("Cannot launch an exploration", Logger::LocalAndRemote,
                         {{"confirmFailReasonStr", launch.confirmFailReasonStr}});
  QxWorldMap_ExploreRegionRequest request;
  request.regionID = region->regionID;
  request.heroParticipantIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  engine::Run(Send(region, std::move(request)), &LocalPlayer().Get<WorldMap>());
}

void BuySpeedUp(const Exploration::Region& region, const std::function<void(bool)>& onSpedUp) {
  QxWorldMap_PurchaseSpeedUpExploreRequest request;
  request.regionID = region->regionID;
  CommsManager::Instance().Request(request, {}, [region, onSpedUp](ResponseResult, const auto* response) {
    if (!response)
      CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("worldmap_speedup_error");
    else if (!response->success && region->IsExploring())  // otherwise the heroes came back by themselves
      TellPlayer("worldmap_speedup_error", response->failReasonStr);
    if (onSpedUp) onSpedUp(response && response->success);
  });
}

}  // namespace

void Exploration::Begin(const Region& region) {
  if (!region->CanBeExplored()) return;
  if (LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty())
    return CorvaneDialogPresenter::ShowOutOfAirships();
  const auto mission = std::make_shared<MissionXML>();
  mission->TeamSize = GameData::Current().gameDefs.GetOr("max_team_size", 4);
  MissionLaunchSetup setup;
  setup.type = MissionType::Explore;
  setup.context = BusyContext::RiftExploreMission;
  setup.mission = mission;
  setup.title = Localized(
      "missionlaunch_title_explore_region",
      {region->RegionTitle(),
       TimeTools::GetPrettyStringForSeconds(static_cast<double>(region->ExplorationSecondsTotalForHeroes()))});
  setup.heroRequirements = region->GetHeroRequirements();
  setup.onResult = [region](const MissionLaunchScreenResult& launch) { Explore(region, launch); };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch", [region, setup](MissionLaunchScreen& screen) {
    screen.Initialize(setup);
    QxWorldMap_OpenRiftDialogMessage message;
    message.regionID = region->regionID;
    CommsManager::Instance().SendServerMessage(message);
  });
}

void Exploration::StopExplore(const Region& region, std::function<void()> onStopped,
                              std::function<void()> onCancelledStop) {
  if (!region->IsExploring()) return;
  const auto stop = [=] {
    QxWorldMap_CancelExploreRegionRequest request;
    request.regionID = region->regionID;
    CommsManager::Instance().Request(request, {}, [=](ResponseResult result, const auto* response) {
      const bool stopped = response && response->success;
      if (stopped)
        region->CancelExploringRegion();
      else if (region->IsExploring())  // otherwise the heroes came back by themselves
        TellFailure(result, response, "worldmap_error");
      if (const auto& then = stopped ? onStopped : onCancelledStop) then();
    });
  };
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "worldmap_cancel_explore_confirm_title",
                                                   .message = "worldmap_cancel_explore",
                                                   .onConfirmed = stop,
                                                   .onCancelled = onCancelledStop,
                                                   .showsCancelButton = true,
                                                   .confirmButtonTitle = "worldmap_cancel_confirm",
                                                   .cancelButtonTitle = "worldmap_cancel_decline"});
}

bool Exploration::IsSpeedUpFree(const ExploreRegion& region) {
  return SecondsRemaining(region) <= static_cast<float>(region.ExplorationSpeedUpThresholdSeconds());
}

void Exploration::SpeedUpRegion(const Region& region, std::function<void(bool)> onSpedUp) {
  const auto buy = [region, onSpedUp] { BuySpeedUp(region, onSpedUp); };
  if (IsSpeedUpFree(*region)) return buy();
  const auto price = [region] {
    return SecondsRemaining(*region) > 0 ? std::optional(region->ExplorationSpeedUpHardCurrencyCost()) : std::nullopt;
  };
  QxTask::OfferSpeedUp(price, buy, onSpedUp);
}

static engine::Routine Claim(Exploration::Region region, Exploration::ExploreRewardsCallback callback) {
  QxWorldMap_ClaimExploreRewardsRequest request;
  request.regionID = region->regionID;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply) co_return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(noAnswer);
  if (!reply->success) co_return TellPlayer("worldmap_error", reply->failReasonStr);
  region->ClaimExplorationRewards(reply->regionLevel, reply->expirationTask);
  if (callback) callback(reply->rewards, reply->nodeRewards);
}

void Exploration::ClaimRewards(const Region& region, ExploreRewardsCallback callback) {
  if (NodeLaunch::CheckAndBuyInventoryCapacity({}))
    engine::Run(Claim(region, std::move(callback)), &LocalPlayer().Get<WorldMap>());
}

}  // namespace corvane

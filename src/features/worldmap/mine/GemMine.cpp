#include "features/worldmap/mine/GemMine.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/flow/MissionXML.h"
#include "features/raids/QxTask.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/RegionReply.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "protocol/quest.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

void SignalLaunch() {
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "gemmine"));
  EventManager::Fire(TutorialSignal(TutorialSignal::Kind::CodeSignal, "gemmine"));
}

void Fight(const GemMine::Region& region, const MissionLaunchScreenResult& launch) {
  // The region may have been removed while the player chose a team.
  if (LocalPlayer().Get<WorldMap>().GetActiveRegionForID(region->regionID) != region || !region->mineNode())
    return TellPlayer("worldmap_mine_title", "worldmap_mine_inactive");
  QxMission_BeginMineMissionRequest request;
  request.regionID = region->regionID;
  request.nodeID = region->mineNode()->nodeID;
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  NodeBattle{.launch = launch, .destination = LoadingDestination::GemMine, .missionType = MissionType::MineDefense}
      .Begin(std::move(request));
}

/// Returns the airship that is already there, or a free one.
QxGukey AirshipFor(const MineNode& node) {
  for (const QxGukey& id : node.defenderIDs)
    if (LocalPlayer().getAirshipByID(id)) return id;
  return LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission);
}

engine::Routine Send(GemMine::Region region, QxWorldMap_UpdateMineDefendersRequest request) {
  const engine::Ref screen(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(request);
  if (!IsAccepted(reply, "the defenders of the mine")) co_return;
  if (screen) ScreenDirector::Director().Close(*screen);
  const auto& node = region->mineNode();
  if (!node || node->nodeID != request.nodeID) co_return;
  if (node->mineState != QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer) co_return;  // lost meanwhile
  node->defenderIDs = request.defenders;
  if (!node->defenderIDs.empty()) node->defenderIDs.push_back(request.airshipID);
  node->raidedTask = QxTimedTask::Of(reply->raidTask);
  region->regionUpdatedDelegate.Call(*region);
}

void Defend(const GemMine::Region& region, const MissionLaunchScreenResult& launch) {
  if (!launch.confirmed)
    return Logger::Error("MineNodeController got a failed update", Logger::LocalAndRemote,
                         {{"confirmFailReasonStr", launch.confirmFailReasonStr}});
  if (!region->mineNode()) return;
  QxWorldMap_UpdateMineDefendersRequest request;
  request.nodeID = region->mineNode()->nodeID;
  request.defenders = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  engine::Run(Send(region, std::move(request)), &LocalPlayer().Get<WorldMap>());
}

}  // namespace

void GemMine::Attack(const Region& region) {
  if (LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty())
    return CorvaneDialogPresenter::ShowOutOfAirships();
  const MineNode& node = *region->mineNode();
  MissionLaunchSetup setup;
  setup.type = MissionType::Battle;
  setup.nodeLevel = node.nodeLevel;
  setup.targetPowerScore = node.TargetPowerScore();
  NodeLaunch::Open(*region, node.nodeKey, node.missionFileName, "region-" + region->regionID.ToString(),
                   std::move(setup), [region](const MissionLaunchScreenResult& launch) { Fight(region, launch); });
  SignalLaunch();
}

void GemMine::ChooseDefenders(const Region& region) {
  const MineNode& node = *region->mineNode();
  if (AirshipFor(node).IsEmpty()) return CorvaneDialogPresenter::ShowOutOfAirships();
  const auto mission = std::make_shared<MissionXML>();
  mission->TeamSize = GameData::Current().gameDefs.GetOr("max_team_size", 4);
  MissionLaunchSetup setup;
  setup.type = MissionType::MineDefense;
  setup.context = BusyContext::RiftExploreMission;
  setup.mission = mission;
  setup.itemDropsKey = node.NodeType().ItemDropsType;
  setup.nodeLevel = node.nodeLevel;
  setup.initialIDs = node.defenderIDs;
  setup.targetPowerScore = node.TargetPowerScore();
  setup.onResult = [region](const MissionLaunchScreenResult& launch) { Defend(region, launch); };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
  SignalLaunch();
}

void GemMine::ClaimRewards(const Region& region) {
  QxWorldMap_ClaimGemNodeRewardsRequest request;
  request.nodeID = region->mineNode()->nodeID;
  CommsManager::Instance().Request(request, {}, [region](ResponseResult result, const auto* response) {
    if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("Claim Gem Node Failed");
    if (!response->success) {
      Logger::Warning("claim gem node failed: " + response->failReasonStr, Logger::LocalAndRemote);
      return TellFailure(result, response);
    }
    if (const auto& node = region->mineNode(); node && node->nodeID == response->nodeID)
      node->CollectRewards(response->lastCollectionTime);
    region->regionUpdatedDelegate.Call(*region);
    ScreenDirector::Director().PushDialogWithKey("ItemRewardDialog",
                                                 [rewards = response->rewards](ItemRewardDialog& dialog) {
                                                   dialog.show(rewards, ItemRewardDialogStyle::Voucher);
                                                 });
  });
}

}  // namespace corvane

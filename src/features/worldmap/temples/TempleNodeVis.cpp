#include "features/worldmap/temples/TempleNodeVis.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "engine/ui/Button.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/nodes/NodeRaid.h"
#include "foundation/Localized.h"
#include "protocol/dailydungeon.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

/// Returns false if the server refuses, and tells the player. The shield lets players leave who wait for long.
template <class Request>
engine::RoutineOf<bool> SpendKey(Request request) {
  const auto reply = co_await AskAcrossReconnects(std::move(request), {.shield = TapShieldType::Invisible});
  if (!reply || !reply->success) MissionLoadingScreen::Cancel();  // closes dialogs
  if (!reply)
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("worldmap_spend_temple_key_error");
  else if (!reply->success)
    TellPlayer("worldmap_spend_temple_key_error", reply->failReasonStr);
  co_return reply && reply->success;
}

template <class Request>
auto PayWith(const QxGukey& regionID, const std::string& nodeKey) {
  return [=](const QxMission_MissionInfo& mission) {
    Request request;
    request.regionID = regionID;
    request.nodeKey = nodeKey;
    request.ticket = mission.ticket.ticket;
    return SpendKey(std::move(request));
  };
}

}  // namespace

void TempleNodeVis::SetUp(Setup setup) {
  BasicNodeVis::SetUp(std::move(setup));
  button->SetInteractable(true);  // locked floors can be viewed
}

void TempleNodeVis::OnNodeClicked() {
  if (!setup_.node || setup_.unlocked) return BasicNodeVis::OnNodeClicked();
  const std::string floorBefore =
      Localized("coop_dungeon_floor_x", {setup_.region->GetIndexForKey(setup_.node->nodeKey)});
  TellPlayer("worldmap_temple_region_locked", Localized("worldmap_defeat_to_unlock", {floorBefore}));
}

std::string TempleNodeVis::GetLastUsedAttackerOrderID() const { return "region-" + setup_.region->regionKey; }

void TempleNodeVis::OpenMissionScreen(HeroRequirements) { BasicNodeVis::OpenMissionScreen(setup_.node->reqHeroes); }

void TempleNodeVis::BeginBattle(const MissionLaunchScreenResult& launch) {
  const QxGukey& regionID = setup_.region->regionID;
  const std::string& nodeKey = setup_.node->nodeKey;
  QxMission_BeginTempleMissionRequest request;
  request.regionID = regionID;
  request.nodeKey = nodeKey;
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  const bool isEvent = setup_.region->GetCurrencyOverride() == "dungeon_event_key";
  NodeBattle battle{.launch = launch,
                    .destination = LoadingDestination::Temple,
                    .missionType = isEvent ? MissionType::DungeonEventBattle : MissionType::TempleBattle};
  if (isEvent)
    battle.pay = PayWith<QxWorldMap_SpendDungeonEventKeyRequest>(regionID, nodeKey);
  else
    battle.pay = PayWith<QxWorldMap_SpendTempleKeyRequest>(regionID, nodeKey);
  std::move(battle).Begin(std::move(request));
}

void TempleNodeVis::BeginRaid(const MissionLaunchScreenResult& launch) {
  NodeRaid{.region = setup_.region, .nodeKey = setup_.node->nodeKey, .launch = launch, .showsConquest = true}.Begin();
}

}  // namespace corvane

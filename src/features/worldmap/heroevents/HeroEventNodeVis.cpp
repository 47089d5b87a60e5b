#include "features/worldmap/heroevents/HeroEventNodeVis.h"

#include "account/ClientAccountData.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/nodes/NodeRaid.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

void LeaveForMap() {
  ScreenDirector& director = ScreenDirector::Director();
  while (director.CurrentScreen()->ScreenKey() != "WorldMap" && !director.CurrentScreen()->IsRootScreen())
    director.PopScreen();
}

}  // namespace

bool HeroEventNodeVis::CheckRequirements() {
  const HeroRequirements wanted(setup_.region->GetHeroRequirementsStringForRegion());
  if (wanted.HasMetRequirements(LocalPlayer().getAllHeroes(), BusyContext::RiftExploreMission))
    return BasicNodeVis::CheckRequirements();
  TellPlayer("hero_event_busy_heroes_error_title", "hero_event_busy_heroes_error");
  return false;
}

void HeroEventNodeVis::OpenMissionScreen(HeroRequirements) { BasicNodeVis::OpenMissionScreen(setup_.node->reqHeroes); }

void HeroEventNodeVis::RememberAttempt() const {
  const auto region = std::dynamic_pointer_cast<HeroEventRegion>(setup_.region);
  if (region) region->lastAttemptedNodeIndex = region->GetIndexForKey(setup_.node->nodeKey);
}

void HeroEventNodeVis::BeginBattle(const MissionLaunchScreenResult& launch) {
  RememberAttempt();
  QxMission_BeginHeroEventNodeMissionRequest request;
  request.regionID = setup_.region->regionID;
  request.nodeKey = setup_.node->nodeKey;
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  NodeBattle{.launch = launch,
             .destination = LoadingDestination::HeroEvent,
             .missionType = setup_.missionType,
             .leaveScreens = LeaveForMap}
      .Begin(std::move(request));
}

void HeroEventNodeVis::BeginRaid(const MissionLaunchScreenResult& launch) {
  RememberAttempt();
  NodeRaid{.region = setup_.region, .nodeKey = setup_.node->nodeKey, .launch = launch}.Begin();
}

}  // namespace corvane

#include "features/guildwar/WarLaunch.h"

#include "account/AskAgain.h"
#include "battle/flow/MissionXML.h"
#include "features/guildwar/GuildWar2MissionLaunch.h"
#include "features/launch/PvpMission.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "foundation/Logger.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using SetUp = std::function<void(MissionLaunchScreenController& screen)>;

void Push(const QxGuildWar_Node&, bool, const SetUp& setUp) {
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setUp](MissionLaunchScreenController& screen) { setUp(screen); });
}

void Push(const QxGuildWar2_Node& node, bool isFromAirship, const SetUp& setUp) {
  if (!isFromAirship)
    return ScreenDirector::Director().PushScreenWithKey("MissionLaunchGuildWar2",
                                                        [node, setUp](GuildWar2MissionLaunch& screen) {
                                                          setUp(screen);
                                                          screen.ShowEnemyDamage(node.controllingTeamDamageData);
                                                        });
  ScreenDirector::Director().PushScreenWithKey("MissionLaunchGuildWar2Deploy",
                                               [node, setUp](GuildWar2MissionLaunchDeploy& screen) {
                                                 setUp(screen);
                                                 screen.ShowEnemyDamage(node.controllingTeamDamageData);
                                                 screen.SetTerritory(node.territoryID);
                                               });
}

}  // namespace

template <class War>
engine::Routine ChooseWarTeam(typename War::Node node, WarLaunch launch) {
  MissionLaunchSetup setup;
  setup.context = War::busyContext;
  setup.nodeLevel = node.nodeLevel;
  setup.needsAirship = !launch.isFromAirship;
  if (node.controllingGuildID.IsEmpty()) {
    setup.type = launch.againstGuards;
    setup.currencyCost = launch.cost;
    setup.onResult = [launch](const MissionLaunchScreenResult& its) {
      if (its.confirmed) launch.then(its.selectedHeroIDs, its.selectedAirshipID, nullptr, its.stageAttackOrders);
    };
    // Without the shield, a second tap would open a second screen.
    co_return NodeLaunch::LoadMission(node.missionXML, [=, waiting = ScreenDirector::Director().RequestWaitingShield()](
                                                           const auto& mission) mutable {
      waiting = {};
      if (!mission) return TellPlayer("worldmap_error", "missionload_failed");
      setup.mission = mission;
      Push(node, launch.isFromAirship, [setup](MissionLaunchScreenController& screen) { screen.Initialize(setup); });
    });
  }
  typename War::GetTeamRequest request;
  request.characterIDs = node.controllingTeamIDs;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply || !reply->success) co_return TellFailure(reply.result, reply.response.get());
  setup.type = launch.againstPlayer;
  ArenaLaunch arena;
  arena.opponentID = node.controllingPlayerID.ToString();
  arena.team = reply->team;
  arena.refreshCost = launch.cost;
  arena.onResult = [launch](const ArenaLaunchScreenResult& its) {
    if (its.confirmed)
      return launch.then(its.selectedHeroIDs, its.selectedAirshipID, its.fakeMissionInfo, its.lastStageAttackOrder);
    if (its.confirmFailReasonStr.empty()) return;
    TellPlayer("refusal_title", its.confirmFailReasonStr);
    Logger::Error("GuildWar got a failed mission launch", Logger::LocalAndRemote,
                  {{"confirmFailReasonStr", its.confirmFailReasonStr}});
  };
  Push(node, launch.isFromAirship,
       [setup, arena](MissionLaunchScreenController& screen) { screen.InitializeFromArenaTeam(setup, arena); });
}

template engine::Routine ChooseWarTeam<FirstWar>(QxGuildWar_Node, WarLaunch);
template engine::Routine ChooseWarTeam<SecondWar>(QxGuildWar2_Node, WarLaunch);

}  // namespace corvane

#include "features/guildwar/GuildWar2NodeActions.h"

#include <algorithm>

#include "battle/flow/MissionXML.h"
#include "features/guildwar/GuildWar2MissionLaunch.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarBattle.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "features/launch/PvpMission.h"
#include "gamedata/Definitions.h"
#include "net/CommsManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Node = QxGuildWar2_Node;

const GuildWar2Data& War() { return *LocalPlayer().Get<GuildWar2Manager>().guildWar(); }

void TellError(const char* message) { TellPlayer("label_error", message); }

/// What the player's choice on a launch screen is for.
struct Launch {
  MissionType againstGuards, againstPlayer;
  std::int32_t cost = 0;
  bool isFromAirship = false;  ///< the team is there already
  std::function<void(std::vector<QxGukey> heroes, QxGukey airship, std::shared_ptr<MissionInfo>, AttackOrders)> then;
};

template <class SetUp>
void Push(const Node& node, const Launch& launch, SetUp setUp) {
  MissionLaunchSetup setup;
  setup.context = BusyContext::GuildWar2;
  setup.nodeLevel = node.nodeLevel;
  const auto prepare = [node, setup, setUp](GuildWar2MissionLaunch& screen) {
    setUp(screen, setup);
    screen.ShowEnemyDamage(node.controllingTeamDamageData);
  };
  if (!launch.isFromAirship) return ScreenDirector::Director().PushScreenWithKey("MissionLaunchGuildWar2", prepare);
  ScreenDirector::Director().PushScreenWithKey("MissionLaunchGuildWar2Deploy",
                                               [node, prepare](GuildWar2MissionLaunchDeploy& screen) {
                                                 prepare(screen);
                                                 screen.SetTerritory(node.territoryID);
                                               });
}

/// Of the guards, or of the holder's team, which the server has to tell first.
engine::Routine Choose(Node node, std::shared_ptr<const MissionXML> mission, Launch launch) {
  if (node.controllingGuildID.IsEmpty())
    co_return Push(node, launch, [node, mission, launch](GuildWar2MissionLaunch& screen, MissionLaunchSetup setup) {
      setup.type = launch.againstGuards;
      setup.mission = mission;
      setup.currencyCost = launch.cost;
      setup.onResult = [launch](const MissionLaunchScreenResult& its) {
        if (its.confirmed) launch.then(its.selectedHeroIDs, its.selectedAirshipID, nullptr, its.stageAttackOrders);
      };
      screen.Initialize(std::move(setup));
    });
  QxGuildWar2_GetTeamRequest request;
  request.characterIDs = node.controllingTeamIDs;
  const auto reply = co_await CommsManager::Instance().Request(std::move(request));
  if (!reply || !reply->success) co_return;
  ArenaLaunch arena;
  arena.opponentID = node.controllingPlayerID.ToString();
  arena.team = reply->team;
  arena.refreshCost = launch.cost;
  arena.onResult = [launch](const ArenaLaunchScreenResult& its) {
    if (its.confirmed)
      launch.then(its.selectedHeroIDs, its.selectedAirshipID, its.fakeMissionInfo, its.lastStageAttackOrder);
    else if (!its.confirmFailReasonStr.empty())
      TellPlayer("label_error", its.confirmFailReasonStr);
  };
  Push(node, launch, [arena, launch](GuildWar2MissionLaunch& screen, MissionLaunchSetup setup) {
    setup.type = launch.againstPlayer;
    screen.InitializeFromArenaTeam(std::move(setup), arena);
  });
}

/// The launch screen stays until the server agrees.
engine::Routine Fly(QxGuildWar2_DeployAirshipRequest request) {
  const auto reply = co_await CommsManager::Instance().Request(std::move(request));
  if (!IsGranted(reply, "An airship was not let go in the guild war")) co_return;
  ScreenDirector::Director().PopScreen();
  TellPlayer("guildwar2_deployed_title", "guildwar2_deployed_title_text");
}

}  // namespace

void ActOnWar2Node(const std::string& nodeID, std::shared_ptr<const MissionXML> mission) {
  if (!LocalPlayer().Get<GuildWar2Manager>().HasGuildWarData()) return;
  const GuildWar2Data& war = War();
  const Node* node = war.getNodeByID(nodeID);
  if (!node) return;
  if (war.times.inPrepPhase()) return TellError("guildwar_prep_phase_error");
  if (war.times.inPostPhase()) return TellError("guildwar_over_message");
  const bool canAttack = war.guildCanAttackTerritory(OwnGuild(), node->territoryID);
  if (!canAttack && !war.IsPlayerDeployedAtTerritory(LocalPlayer().KesplayerGukey(), node->territoryID))
    return TellError("guildwar_error_cantattack");
  if (canAttack && LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2).IsEmpty())
    return ShowOutOfAirships<SecondWar>();
  if (IsOwnGuild(node->controllingGuildID)) return;
  const auto fight = [node = *node, canAttack](std::vector<QxGukey> heroes, const QxGukey& airship,
                                               std::shared_ptr<MissionInfo> info, AttackOrders orders) {
    QxGuildWar2_BeginMissionRequest request;
    request.characterIDs = std::move(heroes);
    (canAttack ? request.airshipID : request.deployedAirshipID) = airship;
    engine::Run(BeginWarBattle<SecondWar>(node, std::move(request), std::move(info), std::move(orders)));
  };
  engine::Run(Choose(*node, std::move(mission),
                     {MissionType::GuildWar2PvE, MissionType::GuildWar2PvP, node->energyCost, !canAttack, fight}));
}

void DeployAirship(const std::string& nodeID) {
  if (!LocalPlayer().Get<GuildWar2Manager>().HasGuildWarData()) return;
  const GuildWar2Data& war = War();
  const Node* node = war.getNodeByID(nodeID);
  if (!node) return;
  if (LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2).IsEmpty()) return ShowOutOfAirships<SecondWar>();
  const auto& neighbours = war.getAdjacencyListForTerritory(node->territoryID);
  const auto start = std::ranges::find_if(
      neighbours, [&](const std::string& id) { return war.guildControlsTerritory(OwnGuild(), id); });
  if (start == neighbours.end()) return TellError("guildwar_error_cantattack");
  const auto fly = [from = *start, to = node->territoryID](std::vector<QxGukey> heroes, const QxGukey& airship,
                                                           const auto&, const auto&) {
    QxGuildWar2_DeployAirshipRequest request;
    request.airshipID = airship;
    request.participantIDs = std::move(heroes);
    request.startTerritoryID = from;
    request.endTerritoryID = to;
    engine::Run(Fly(std::move(request)));
  };
  engine::Run(Choose(*node, Definitions::Load<MissionXML>(node->missionXML),
                     {MissionType::GuildWar2Deploy, MissionType::GuildWar2Deploy, 0, false, fly}));
}

}  // namespace corvane

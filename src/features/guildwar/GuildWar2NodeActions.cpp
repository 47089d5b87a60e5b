#include "features/guildwar/GuildWar2NodeActions.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarBattle.h"
#include "features/guildwar/WarLaunch.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Node = QxGuildWar2_Node;

const GuildWar2Data& War() { return *LocalPlayer().Get<GuildWar2Manager>().guildWar(); }

void TellError(const char* message) { TellPlayer("refusal_title", message); }

/// The launch screen stays open until the server agrees.
engine::Routine Fly(QxGuildWar2_DeployAirshipRequest request) {
  const engine::Ref launch(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  // It may have set out without an answer.
  if (launch && (!reply || reply->success)) ScreenDirector::Director().Close(*launch);
  if (IsGranted(reply, "Guild War 2 deploy airship failed"))
    TellPlayer("guildwar2_deployed_title", "guildwar2_deployed_title_text");
}

}  // namespace

void ActOnWar2Node(const std::string& nodeID) {
  if (!LocalPlayer().Get<GuildWar2Manager>().HasGuildWarData()) return;
  const GuildWar2Data& war = War();
  const Node* node = war.getNodeByID(nodeID);
  if (!node) return;
  if (war.times.inPrepPhase()) return TellError("guildwar_prep_phase_error");
  if (war.times.inPostPhase()) return TellError("guildwar_over_message");
  const bool isThere = war.IsPlayerDeployedAtTerritory(LocalPlayer().KesplayerGukey(), node->territoryID);
  const bool isAnyFree = !LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2).IsEmpty();
  // If no other airship is free, those that have arrived can still attack.
  const bool canAttack = war.guildCanAttackTerritory(OwnGuild(), node->territoryID) && (isAnyFree || !isThere);
  if (!canAttack && !isThere) return TellError("guildwar_error_cantattack");
  if (canAttack && !isAnyFree) return ShowOutOfAirships<SecondWar>();
  if (IsOwnGuild(node->controllingGuildID)) return;
  const auto fight = [node = *node, canAttack](std::vector<QxGukey> heroes, const QxGukey& airship,
                                               std::shared_ptr<MissionInfo> info, AttackOrders orders) {
    QxGuildWar2_BeginMissionRequest request;
    request.characterIDs = std::move(heroes);
    (canAttack ? request.airshipID : request.deployedAirshipID) = airship;
    engine::Run(BeginWarBattle<SecondWar>(node, std::move(request), std::move(info), std::move(orders)),
                &LocalPlayer());
  };
  engine::Run(ChooseWarTeam<SecondWar>(
                  *node, {SecondWar::againstGuards, SecondWar::againstPlayer, node->energyCost, fight, !canAttack}),
              &LocalPlayer());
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
    engine::Run(Fly(std::move(request)), &LocalPlayer());
  };
  engine::Run(ChooseWarTeam<SecondWar>(*node, {MissionType::GuildWar2Deploy, MissionType::GuildWar2Deploy, 0, fly}),
              &LocalPlayer());
}

}  // namespace corvane

#include "features/guildwar/WarNodeActions.h"

#include "battle/flow/MissionXML.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarBattle.h"
#include "features/guildwar/WarLaunch.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Node = QxGuildWar_Node;

const GuildWarData& War() { return *LocalPlayer().Get<GuildWarManager>().guildWar(); }

void TellError(const std::string& message) { TellPlayer("refusal_title", message); }

void Attack(const Node& node) {
  const auto fight = [node](std::vector<QxGukey> heroes, const QxGukey& airship, std::shared_ptr<MissionInfo> info,
                            AttackOrders orders) {
    QxGuildWar_BeginMissionRequest request;
    request.characterIDs = std::move(heroes);
    request.airshipID = airship;
    engine::Run(BeginWarBattle<FirstWar>(node, std::move(request), std::move(info), std::move(orders)), &LocalPlayer());
  };
  engine::Run(ChooseWarTeam<FirstWar>(node, {FirstWar::againstGuards, FirstWar::againstPlayer, node.energyCost, fight}),
              &LocalPlayer());
}

engine::Routine SetDefense(Node node, MissionLaunchScreenResult launch) {
  QxGuildWar_SetDefenseRequest request;
  request.nodeID = node.nodeID;
  request.nodeVersionNumber = node.versionNumber;
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  const auto reply = co_await CommsManager::Instance().Request(std::move(request));
  IsGranted(reply, "Guild War SetDefense failed");
}

void ChooseDefenders(const Node& node) {
  const auto mission = std::make_shared<MissionXML>();
  mission->TeamSize = GameData::Current().gameDefs.GetOr("max_team_size", 4);
  MissionLaunchSetup setup;
  setup.type = MissionType::SetFriendlyDefense;
  setup.context = BusyContext::GuildWar;
  setup.nodeLevel = node.nodeLevel;
  setup.mission = mission;
  if (node.controllingPlayerID == LocalPlayer().KesplayerGukey()) {
    setup.initialIDs = node.controllingTeamIDs;
    setup.initialIDs.push_back(node.controllingAirshipID);
  }
  setup.onResult = [node](const MissionLaunchScreenResult& launch) {
    ScreenDirector::Director().PopScreen();
    if (launch.confirmed) engine::Run(SetDefense(node, launch), &LocalPlayer());
  };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
}

}  // namespace

void ActOnWarNode(const std::string& nodeID) {
  if (!LocalPlayer().Get<GuildWarManager>().HasGuildWarData()) return;
  const GuildWarData& war = War();
  const Node* node = war.getNodeByID(nodeID);
  if (!node) return;
  const bool isOwnGuilds = IsOwnGuild(node->controllingGuildID);
  if (node->controllingPlayerID != LocalPlayer().KesplayerGukey()) {
    const bool isOpen = isOwnGuilds && node->controllingTeamIDs.empty();
    if (!isOpen && !war.guildCanAttackTerritory(OwnGuild(), node->territoryID))
      return TellError("guildwar_error_cantattack");
    if (LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar).IsEmpty()) return ShowOutOfAirships<FirstWar>();
  }
  if (war.times.hasEnded() || (!isOwnGuilds && war.times.inPostPhase())) return TellError("guildwar_over_message");
  if (isOwnGuilds) return ChooseDefenders(*node);
  if (war.times.inPrepPhase()) return TellError("guildwar_prep_phase_error");
  Attack(*node);
}

}  // namespace corvane

#include "features/guildwar/WarNodeActions.h"

#include "account/GlobalDataCache.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/PvpMission.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Node = QxGuildWar_Node;
using BeginResponse = QxGuildWar_BeginMissionResponse;

const GuildWarData& War() { return *LocalPlayer().Get<GuildWarManager>().guildWar(); }

void TellError(const std::string& message) { TellPlayer("label_error", message); }

// --- battles ---

QxAccount_Perk Bonus(QxAccount_PerkType type, const char* tunable, const char* source) {
  QxAccount_Perk perk;
  perk.perkType = type;
  QxAccount_PerkMod& mod = perk.mods.emplace_back();
  mod.data = GameData::Current().gameDefs.Get<float>(tunable);
  mod.source = source;
  return perk;
}

/// What both guilds have bought, and what they have built there.
void attachBuffsToMissionInfo(MissionInfo& info, const QxGukey& enemyGuildID, const BeginResponse& response) {
  using enum QxAccount_PerkType;
  if (const auto* own = War().getGuildInfo(OwnGuild())) info.playerTeamPerkManager.Reload(own->perks);
  if (const auto* enemy = War().getGuildInfo(enemyGuildID)) info.opponentTeamPerkManager.Reload(enemy->perks);
  if (response.fortPresent) {
    info.opponentTeamPerkManager.AddPerk(
        Bonus(GuildWar_HomeNodeDefenseBoost, "guild_war_fort_damagereductionboost", "Fort Defense Bonus"));
    info.opponentTeamPerkManager.AddPerk(
        Bonus(GuildWar_HomeNodeDamageBoost, "guild_war_fort_damageboost", "Fort Attack Bonus"));
  }
  if (response.bountyUsed) {
    info.playerTeamPerkManager.AddPerk(
        Bonus(GuildWar_HomeNodeDefenseBoost, "guild_war_bounty_damagereductionboost", "Bounty Defense Bonus"));
    info.playerTeamPerkManager.AddPerk(
        Bonus(GuildWar_HomeNodeDamageBoost, "guild_war_bounty_damageboost", "Bounty Attack Bonus"));
  }
}

void Fight(std::shared_ptr<MissionInfo> info, std::string description, AttackOrders orders) {
  MissionLoadingScreen::Show(
      LoadingDestination::Mission,
      [info, description, orders, launch = engine::Ref(ScreenDirector::Director().CurrentScreen())] {
        if (launch) ScreenDirector::Director().Close(*launch);
        MissionManager::ShownOptions options;
        options.missionDescription = description;
        options.lastStageAttackOrder = orders;
        if (!Services::Get<MissionManager>().BeginVisualizedCombat(info, std::move(options)))
          MissionLoadingScreen::Cancel();
      });
}

QxGuildWar_BeginMissionRequest Request(const Node& node, const std::vector<QxGukey>& heroes, const QxGukey& airship) {
  QxGuildWar_BeginMissionRequest request;
  request.nodeID = node.nodeID;
  request.nodeVersionNumber = node.versionNumber;
  request.characterIDs = heroes;
  request.airshipID = airship;
  return request;
}

/// The launch screen stays until the server agrees, so that a refusal leaves the team as chosen.
engine::Routine BeginPvE(Node node, MissionLaunchScreenResult launch) {
  const auto reply =
      co_await CommsManager::Instance().Request(Request(node, launch.selectedHeroIDs, launch.selectedAirshipID));
  if (!IsGranted(reply, "The battle for a node of the guild war was refused")) co_return;
  const auto info = std::make_shared<MissionInfo>(reply->missionInfo, node.nodeLevel);
  info->missionType = MissionType::GuildWarPvE;
  attachBuffsToMissionInfo(*info, {}, *reply.response);
  Fight(
      info,
      Localized("missiondesc_guildwar_pve", {LocalPlayer().AccountName(), War().getNameForTerritory(node.territoryID)}),
      launch.stageAttackOrders);
}

engine::Routine BeginPvP(Node node, ArenaLaunchScreenResult launch) {
  const auto reply =
      co_await CommsManager::Instance().Request(Request(node, launch.selectedHeroIDs, launch.selectedAirshipID));
  if (!IsGranted(reply, "The battle against a guild's defenders was refused")) co_return;
  const auto& info = launch.fakeMissionInfo;
  info->SetTicketID(reply->missionInfo.ticket.ticket);
  info->missionType = MissionType::GuildWarPvP;
  attachBuffsToMissionInfo(*info, node.controllingGuildID, *reply.response);
  const QxAccount_PlayerSummary* holder = GlobalDataCache::getPlayerData(node.controllingPlayerID.ToString());
  Fight(info,
        Localized("missiondesc_guildwar_pvp",
                  {LocalPlayer().AccountName(), holder ? holder->accountName : Localized("missiondesc_emptynode"),
                   War().getNameForTerritory(node.territoryID)}),
        launch.lastStageAttackOrder);
}

// --- the choice of the team ---

MissionLaunchSetup Setup(const Node& node, MissionType type) {
  MissionLaunchSetup setup;
  setup.type = type;
  setup.context = BusyContext::GuildWar;
  setup.nodeLevel = node.nodeLevel;
  return setup;
}

void AttackNobodys(const Node& node, std::shared_ptr<const MissionXML> mission) {
  MissionLaunchSetup setup = Setup(node, MissionType::GuildWarPvE);
  setup.mission = std::move(mission);
  setup.currencyCost = node.energyCost;
  setup.onResult = [node](const MissionLaunchScreenResult& launch) {
    if (launch.confirmed) engine::Run(BeginPvE(node, launch));
  };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
}

engine::Routine AttackHolder(Node node) {
  QxGuildWar_GetTeamRequest request;
  request.characterIDs = node.controllingTeamIDs;
  const auto reply = co_await CommsManager::Instance().Request(std::move(request));
  if (!reply || !reply->success) co_return;
  ArenaLaunch arena;
  arena.opponentID = node.controllingPlayerID.ToString();
  arena.team = reply->team;
  arena.refreshCost = node.energyCost;
  arena.onResult = [node](const ArenaLaunchScreenResult& launch) {
    if (launch.confirmed)
      engine::Run(BeginPvP(node, launch));
    else if (!launch.confirmFailReasonStr.empty())
      TellError(launch.confirmFailReasonStr);
  };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch", [node, arena](MissionLaunchScreenController& screen) {
    screen.InitializeFromArenaTeam(Setup(node, MissionType::GuildWarPvP), arena);
  });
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
  MissionLaunchSetup setup = Setup(node, MissionType::SetFriendlyDefense);
  setup.mission = mission;
  if (node.controllingPlayerID == LocalPlayer().KesplayerGukey()) {
    setup.initialIDs = node.controllingTeamIDs;
    setup.initialIDs.push_back(node.controllingAirshipID);
  }
  setup.onResult = [node](const MissionLaunchScreenResult& launch) {
    ScreenDirector::Director().PopScreen();
    if (launch.confirmed) engine::Run(SetDefense(node, launch));
  };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
}

}  // namespace

void ActOnWarNode(const std::string& nodeID, std::shared_ptr<const MissionXML> mission) {
  if (!LocalPlayer().Get<GuildWarManager>().HasGuildWarData()) return;
  const GuildWarData& war = War();
  const Node* node = war.getNodeByID(nodeID);
  if (!node) return;
  const QxGukey guild = OwnGuild();
  const bool isOwnGuilds = !guild.IsEmpty() && node->controllingGuildID == guild;
  if (node->controllingPlayerID != LocalPlayer().KesplayerGukey()) {
    const bool isOpen = isOwnGuilds && node->controllingTeamIDs.empty();
    if (!isOpen && !war.guildCanAttackTerritory(guild, node->territoryID))
      return TellError("guildwar_error_cantattack");
    if (LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar).IsEmpty()) return ShowOutOfAirships<FirstWar>();
  }
  if (war.times.hasEnded() || (!isOwnGuilds && war.times.inPostPhase())) return TellError("guildwar_over_message");
  if (isOwnGuilds) return ChooseDefenders(*node);
  if (war.times.inPrepPhase()) return TellError("guildwar_prep_phase_error");
  if (node->controllingGuildID.IsEmpty())
    AttackNobodys(*node, std::move(mission));
  else
    engine::Run(AttackHolder(*node));
}

}  // namespace corvane

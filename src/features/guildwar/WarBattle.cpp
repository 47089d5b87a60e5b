/*
 * Turns an attack on a war node into a request to the server and, once that is granted, into a
 * visible battle. `BeginWarBattle` is one coroutine for both wars: it waits for the reply,
 * completes a `MissionInfo` and hands this to the loading screen, whose callback starts the
 * combat. The helpers before it supply perks, wounds, the error text and the description. Whether
 * `info` arrives null tells guards from a player, and later steps depend on that choice.
 */
#include "features/guildwar/WarBattle.h"

#include "account/AskAgain.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Options = MissionManager::ShownOptions;

QxAccount_Perk Bonus(QxAccount_PerkType type, const char* tunable, const char* source) {
  QxAccount_Perk perk;
  perk.perkType = type;
  QxAccount_PerkMod& mod = perk.mods.emplace_back();
  mod.data = GameData::Current().gameDefs.Get<float>(tunable);
  mod.source = source;
  return perk;
}

/// Adds the boosts of both guilds. A fort helps the defenders, a bounty the attackers.
template <class Response>
void attachBuffsToMissionInfo(MissionInfo& info, const AnyWar& war, const QxGukey& enemyGuildID,
                              const Response& response) {
  using enum QxAccount_PerkType;
  if (const auto* own = war.getGuildInfo(OwnGuild())) info.playerTeamPerkManager.Reload(own->perks);
  if (const auto* enemy = war.getGuildInfo(enemyGuildID)) info.opponentTeamPerkManager.Reload(enemy->perks);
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

// The first war carries no wounds into a battle. This empty overload lets `BeginWarBattle` call
// `BringWounds` for both wars, and the types of war and node pick the right one.
void BringWounds(Options&, const GuildWarData&, const QxGuildWar_Node&, const std::vector<QxGukey>&) {}
void BringWounds(Options& options, const GuildWar2Data& war, const QxGuildWar2_Node& node,
                 const std::vector<QxGukey>& heroIDs) {
  // Own wounds are keyed by hero, and a hero without a damage record gets 1. Enemy wounds go by
  // position, so they keep the order of `controllingTeamDamageData`.
  for (const QxGukey& id : heroIDs) options.characterHealthFractions[id] = war.GetHealthFractionForCharacter(id);
  for (const auto& damage : node.controllingTeamDamageData)
    options.enemyHealthFractions.push_back(GuildWar2Data::HealthFraction(damage));
}

/// Returns null if another player defeated the guards first, which is not an error.
template <class Response>
const char* WhatFailed(const Response* response, bool isPvP) {
  if (isPvP) return "GuildWar got a failed QxMission_BeginNodeMissionResponse";
  // A missing response counts as a failure, not as being late. So does a refusal for lack of
  // energy, even if its reason text says that the node is out of date.
  const bool isLate = response && response->failReasonStr == "cw_node_out_of_date" &&
                      response->failReasonCode != QxMission_FailReasonCode::NotEnoughEnergy;
  return isLate ? nullptr : "WorldMapScreenController got a failed QxMission_BeginNodeMissionResponse";
}

std::string Describe(const AnyWar& war, const QxGukey& holderID, const std::string& territoryID, bool isPvP) {
  const std::string place = war.getNameForTerritory(territoryID);
  if (!isPvP) return Localized("missiondesc_guildwar_pve", {LocalPlayer().AccountName(), place});
  const QxAccount_PlayerSummary* holder = GlobalDataCache::getPlayerData(holderID.ToString());
  return Localized(
      "missiondesc_guildwar_pvp",
      {LocalPlayer().AccountName(), holder ? holder->accountName : Localized("missiondesc_emptynode"), place});
}

}  // namespace

template <class War>
engine::Routine BeginWarBattle(typename War::Node node, typename War::BeginMissionRequest request,
                               std::shared_ptr<MissionInfo> info, AttackOrders orders) {
  request.nodeID = node.nodeID;
  request.nodeVersionNumber = node.versionNumber;
  // Taken before the wait, because another screen may be in front by the time the reply comes. The
  // reference is tested before each use, as the screen may be gone by then.
  const engine::Ref launch(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(request);  // the server takes the price only once
  // Every further try with this state of the node would be refused.
  if (launch && reply && reply->failReasonStr == "cw_node_out_of_date") ScreenDirector::Director().Close(*launch);
  // Must be read before `info` is filled below, after which it is no longer null in either case.
  const bool isPvP = info != nullptr;
  if (!IsGranted(reply, WhatFailed(reply.response.get(), isPvP))) co_return;
  // Fetched after the wait, so that names, guild perks and the player's wounds come from the
  // present state, while `node` is still the copy from the start.
  const auto& war = *LocalPlayer().Get<typename War::Manager>().guildWar();
  // Against a player the launch screen has already supplied the battle, which now gets its ticket.
  // Against guards the battle is built from the reply.
  if (isPvP)
    info->SetTicketID(reply->missionInfo.ticket.ticket);
  else
    info = std::make_shared<MissionInfo>(reply->missionInfo, node.nodeLevel);
  info->missionType = isPvP ? War::againstPlayer : War::againstGuards;
  attachBuffsToMissionInfo(*info, war, node.controllingGuildID, *reply.response);
  Options options{.missionDescription = Describe(war, node.controllingPlayerID, node.territoryID, isPvP),
                  .lastStageAttackOrder = std::move(orders)};
  BringWounds(options, war, node, request.characterIDs);
  // The callback may run after this coroutine has ended, so it holds copies, and its shared
  // pointer keeps the battle alive. After a grant the launch screen closes here and not earlier.
  // If the combat cannot begin, the loading screen is cancelled.
  MissionLoadingScreen::Show(LoadingDestination::Mission, [info, options, launch] {
    if (launch) ScreenDirector::Director().Close(*launch);
    if (!Services::Get<MissionManager>().BeginVisualizedCombat(info, options)) MissionLoadingScreen::Cancel();
  });
}

template engine::Routine BeginWarBattle<FirstWar>(QxGuildWar_Node, QxGuildWar_BeginMissionRequest,
                                                  std::shared_ptr<MissionInfo>, AttackOrders);
template engine::Routine BeginWarBattle<SecondWar>(QxGuildWar2_Node, QxGuildWar2_BeginMissionRequest,
                                                   std::shared_ptr<MissionInfo>, AttackOrders);

}  // namespace corvane

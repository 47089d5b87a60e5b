#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/answers/AnyGuildWar.h"
#include "realm/game/Offers.h"
#include "realm/game/WarKinds.h"

namespace corvane::realm {
namespace {

using Deeds = QxGuildWar_Definitions;

using Wars = GuildWars<FirstWar>;
using War = GuildWar<FirstWar>;

/// Returns true if the node has changed recently. `seconds` is the name of the setting with the length of this time.
bool IsShielded(const Player& player, const QxGuildWar_Node& node, const char* seconds) {
  return Now() - node.takenTimestamp < TimeSpan::FromSeconds(player.Data().gameDefs.GetOr(seconds, 0));
}

QxGuildWar_BeginMissionResponse Begin(Wars& wars, const QxGuildWar_BeginMissionRequest& ask, Player& player) {
  War& war = wars.Of(player);
  const QxGuildWar_Node& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  const QxGuildWar_Territory& territory = war.Territory(node.territoryID);
  if (!war.IsFoughtNow()) throw Refusal("guildwar_over_message");
  if (node.controllingGuildID == player.guild) throw Refusal("guildwar_error_ownpost");
  if (IsShielded(player, node, "guild_war_seconds_after_attack_shield")) throw Refusal("guildwar_error_shielded");
  if (!war.CanReach(player.Data(), player.guild, node.territoryID)) throw Refusal("guildwar_error_cantattack");
  if (ask.characterIDs.empty() || war.AnyBusy(ask.characterIDs, "")) throw Refusal("label_error");
  auto answer = BeginWarBattle<FirstWar>(
      wars, war, ask, player,
      [&wars, id = ask.nodeID, version = node.versionNumber](War& its, Player& fighter, bool isWon) {
        if (isWon) wars.Conquer(fighter, its, its.Node(id, version));
      });
  answer.bountyUsed = std::ranges::count(territory.bounties, player.guild, &QxGuildWar_Bounty::guildID) > 0;
  return answer;
}

QxGuildWar_SetDefenseResponse SetDefense(Wars& wars, const QxGuildWar_SetDefenseRequest& ask, Player& player) {
  War& war = wars.Of(player);
  QxGuildWar_Node& node = war.Node(ask.nodeID, ask.nodeVersionNumber);
  if (node.controllingGuildID != player.guild) throw Refusal("guildwar_error_lostpost");
  if (!node.controllingPlayerID.IsEmpty() && node.controllingPlayerID != player.id)
    throw Refusal("guildwar_error_defended");
  if (IsShielded(player, node, "guild_war_seconds_after_set_defense")) throw Refusal("guildwar_error_shielded");
  std::vector<QxGukey> team = ask.characterIDs;
  for (const QxGukey& id : team) player.Hero(id);
  team.push_back(ask.airshipID);
  if (war.AnyBusy(team, node.nodeID)) throw Refusal("guildwar_error_busy");
  const bool isTakenOff = ask.characterIDs.empty();
  node.controllingPlayerID = isTakenOff ? QxGukey() : player.id;
  node.controllingAirshipID = isTakenOff ? QxGukey() : ask.airshipID;
  node.controllingTeamIDs = ask.characterIDs;
  ++node.versionNumber;
  wars.Tell(war, war.Territory(node.territoryID));
  return {};
}

QxGuildWar_SetBountyResponse SetBounty(Wars& wars, const QxGuildWar_SetBountyRequest& ask, Player& player) {
  War& war = wars.Of(player);
  QxGuildWar_Territory& territory = war.Territory(ask.territoryID);
  if (!war.CanReach(player.Data(), player.guild, ask.territoryID) || territory.controllingGuildID == player.guild ||
      std::ranges::count(territory.bounties, player.guild, &QxGuildWar_Bounty::guildID) > 0)
    throw Refusal("guildwar_error_cantbounty");
  wars.PayEnergy(war, player, player.Data().gameDefs.GetOr("guild_war_set_bounty_energy_cost", 1));
  territory.bounties.emplace_back().guildID = player.guild;
  wars.Count(war, player, Deeds::GUILDWAR_LEADERBOARD_BOUNTY_SET);
  wars.Tell(war, territory);
  return {};
}

/// Gives a boost to the whole guild for an hour, in all its wars.
QxGuildWar_BuyBoosterResponse BuyBooster(Wars& wars, Players& players, const QxGuildWar_BuyBoosterRequest& ask,
                                         Player& player) {
  using enum QxAccount_PerkType;
  static const std::map<std::string, QxAccount_PerkType> boosts = {{"damage", GuildWar_DamageBoost},
                                                                   {"damagereduction", GuildWar_DefenseBoost},
                                                                   {"crit", GuildWar_CritBoost},
                                                                   {"speed", GuildWar_SpeedBoost}};
  const auto boost = boosts.find(ask.boostID);
  if (boost == boosts.end()) throw Refusal("label_error");
  War& war = wars.Of(player);
  if (!war.IsFoughtNow()) throw Refusal("guildwar_over_message");
  std::vector<QxAccount_Perk>& perks = players.warBoosts[player.guild.ToString()];
  const std::int64_t now = TimeTools::GetUnixTimeStampUTC(Now());
  std::erase_if(perks, [now](const QxAccount_Perk& perk) { return perk.mods.front().expires <= now; });
  if (std::ranges::count(perks, boost->second, &QxAccount_Perk::perkType) > 0) throw Refusal("guildwar_error_boosted");
  Redeem(player, FindOffer(player.Data(), "gw_boost_" + ask.boostID));
  QxAccount_Perk& perk = perks.emplace_back();
  perk.perkType = boost->second;
  QxAccount_PerkMod& mod = perk.mods.emplace_back();
  mod.data = 0.2f;
  mod.source = ask.boostID;
  mod.expires = now + 3'600'000;
  wars.TellAll(war);
  std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->TellWarOf(player.guild);
  return {};
}

}  // namespace

void AnswerGuildWar(GameServer& server) {
  const auto wars = AnswerAnyGuildWar<FirstWar>(server);
  // Clients send this at every login.
  server.On<QxGuildWar_GetStateRequest>([wars, &players = server.GetPlayers()](const auto&, Player& player) {
    player.After(0, [wars](Player& its) {  // clients ignore the busy heroes before they have the answer
      if (const War* war = wars->WarOf(its.guild)) TellBusy(its, *war);
    });
    // Clients do not ask for the second war until the player opens it, but its heroes are busy, too.
    std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->TellWarOf(player.guild);
    return wars->StateOf<QxGuildWar_RefreshStateResponse>(player);
  });
  server.On<QxGuildWar_BeginMissionRequest>(
      [wars](const auto& ask, Player& player) { return Begin(*wars, ask, player); });
  server.On<QxGuildWar_SetDefenseRequest>(
      [wars](const auto& ask, Player& player) { return SetDefense(*wars, ask, player); });
  server.On<QxGuildWar_SetBountyRequest>(
      [wars](const auto& ask, Player& player) { return SetBounty(*wars, ask, player); });
  server.On<QxGuildWar_BuyBoosterRequest>([wars, &players = server.GetPlayers()](const auto& ask, Player& player) {
    return BuyBooster(*wars, players, ask, player);
  });
  server.On<QxDebug_GuildWarRebuildTerritoriesRequest>([wars](const auto&, Player& player) {
    wars->Rebuild(player);
    return QxDebug_GuildWarRebuildTerritoriesResponse();
  });
}

}  // namespace corvane::realm

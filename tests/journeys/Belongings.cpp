#include <numeric>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/Team.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/guildwar/WarManager.h"
#include "features/vouchers/VoucherManager.h"
#include "features/worldmap/regions/WorldMap.h"
#include "journeys/BadMoments.h"
#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "realm/answers/PvpTeams.h"
#include "realm/answers/Regions.h"
#include "realm/game/Hunts.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarWounds.h"

namespace corvane {
namespace {

template <class... Values>
std::string Line(const Values&... values) {
  std::ostringstream line;
  ((line << values << ' '), ...);
  return std::move(line).str();
}

std::string Name(const char* kind, const QxGukey& id) { return std::string(kind) + ' ' + id.ToString(); }

std::string Names(std::vector<QxGukey> ids) {
  std::ranges::sort(ids, {}, &QxGukey::ToString);
  std::string names;
  for (const QxGukey& id : ids) names += id.ToString() + ' ';
  return names;
}

std::ptrdiff_t Forts(const std::vector<QxGuildWar_Territory>& territories) {
  return std::ranges::count(territories, true, &QxGuildWar_Territory::fortBuilt);
}
std::string DefendedBy(const QxGukey& player, const std::vector<QxGuildWar_Territory>& territories) {
  std::string posts;
  for (const QxGuildWar_Territory& territory : territories)
    for (const QxGuildWar_Node& node : territory.nodes)
      if (node.controllingPlayerID == player) posts += Line(node.nodeID, node.controllingTeamIDs.size());
  return posts;
}

/// The guild's settings and the player's place in it.
std::string Membership(const QxGuild* guild, const QxGukey& player) {
  if (!guild) return "none";
  const auto own = std::ranges::find(guild->members, player.ToString(), &QxGuildMembership::playerID);
  return Line(guild->name, guild->motto, guild->announcement, guild->open, guild->emblemID, guild->members.size(),
              std::ranges::count(guild->members, "officer", &QxGuildMembership::grade),
              own == guild->members.end() ? "not a member" : own->grade);
}

std::int32_t Sum(const std::vector<std::int32_t>& counts) { return std::accumulate(counts.begin(), counts.end(), 0); }

}  // namespace

Belongings OwnedBy(realm::Players& players, realm::Player& player) {
  Belongings all;
  for (const auto& [currency, amount] : player.currencies)
    if (amount != 0) all[currency] = Line(amount);
  for (const QxItem_HeroItem& its : player.heroes)
    all[Name(its.isActive ? "hero" : "?resting hero", its.uniqueID)] =
        Line(its.heroKey, its.stars, its.xp, its.rank, its.rankXP, its.isAscended, its.isLocked,
             Sum(its.abilityUpgradeCount));
  for (const QxItem_EquipmentItem& its : player.equipment)
    all[Name("piece", its.uniqueID)] = Line(its.equipmentKey, its.stars, its.level, its.equippedHeroID.ToString());
  for (const QxItem_JewelItem& its : player.jewels)
    all[Name("jewel", its.uniqueID)] = Line(its.stars, its.level, its.equippedEquipmentID.ToString());
  for (const QxItem_BuildingItem& its : player.buildings) all["building " + its.buildingKey] = Line(its.level);
  for (const QxTeam_TeamData& its : player.teams) all[Name("team", its.teamID)] = Line(its.teamName, its.heroes.size());
  const auto& hunter = player.Of<realm::Hunter>();
  all["hunt"] = Line(hunter.bounties.size(), hunter.tasks.size());
  all["?letters"] = Line(player.Of<realm::Vouchers>().size());
  all["guild"] = Membership(players.guilds.Find(player.guild), player.id);
  all["airships"] = Line(player.account.airships.size());
  all["experience"] = Line(player.account.accountXp, player.account.accountVIPXp);
  all["rifts"] = Line(player.map.regions.size(), player.map.epicRegions.size());
  all["away"] = Line(std::ranges::count_if(
      player.heroes, [&](const QxItem_HeroItem& its) { return realm::AnyBusy(player, {its.uniqueID}); }));
  all["?duel defenders"] = Names(TeamOf(player, QxPVP_TeamType::FRIENDLY_DUEL).heroRefs);
  try {
    const auto& war = std::get<0>(players.wars)->Of(player);
    all["?war"] = Line(Forts(war.territories), DefendedBy(player.id, war.territories));
    const auto& second = std::get<1>(players.wars)->Of(player);
    all["?airship war"] =
        Line(std::ranges::count(second.deployingAirships, player.id, &QxGuildWar2_DeployingAirshipTask::playerID),
             std::ranges::count_if(player.heroes, [&](const auto& hero) {
               return realm::HealthOf(realm::WoundsOf(second, hero.uniqueID)) <= 0;
             }));
  } catch (const realm::Refusal&) {  // no guild, or no war now
  }
  return all;
}

Belongings ShownToPlayer() {
  const ClientAccountData& account = LocalPlayer();
  Belongings all;
  for (const auto& [currency, amount] : account.currency)
    if (amount != 0) all[std::string(currency)] = Line(amount);
  for (const auto* heroes : {&account.getAllHeroes(), &account.getAllInactiveHeroes()})
    for (const auto& its : *heroes)
      all[Name(heroes == &account.getAllHeroes() ? "hero" : "?resting hero", its->uniqueID)] =
          Line(its->BaseXMLName, its->Stars, its->XP, its->Rank, its->RankXP, its->IsAscended, its->IsLocked,
               Sum(its->AbilityUpgradeCount));
  for (const auto& its : account.getAllEquipment())
    all[Name("piece", its->uniqueID)] = Line(its->equipmentKey, its->stars, its->level, its->equippedHeroID.ToString());
  for (const auto& its : account.getAllJewels())
    all[Name("jewel", its->uniqueID)] = Line(its->stars, its->level, its->equippedEquipmentID.ToString());
  for (const auto& its : account.getAllBuildings()) all["building " + its->GetBuildingKey()] = Line(its->GetLevel());
  for (const auto& its : account.getAllTeams())
    all[Name("team", its->teamID)] = Line(its->getName(), its->getAllEntities().size());
  const auto& hunt = account.Get<CorvaneRaidManager>();
  all["hunt"] = Line(hunt.Bounties().size(), hunt.Tasks().size());
  if (const auto& letters = account.Get<VoucherManager>(); letters.IsComplete())
    all["?letters"] = Line(letters.GetNumVouchers());
  all["guild"] = Membership(account.Get<AccountGuild>().guildData(), account.KesplayerGukey());
  all["airships"] = Line(account.getAllAirships().size());
  all["experience"] = Line(account.AccountXP(), account.AccountVIPXP());
  const WorldMap& map = account.Get<WorldMap>();
  all["rifts"] = Line(map.GetExploreRegions().size(), map.GetEpicRegions().size());
  const std::vector<QxGukey> away = account.getOccupiedItemIDsByContext(BusyContext::RiftExploreMission);
  all["away"] = Line(std::ranges::count_if(
      account.getAllHeroes(), [&](const auto& its) { return std::ranges::count(away, its->uniqueID) > 0; }));
  if (const auto& defenders = account.getHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL); !defenders.empty()) {
    std::vector<QxGukey> ids;
    for (const auto& hero : defenders) ids.push_back(hero->uniqueID);
    all["?duel defenders"] = Names(ids);
  }
  if (const GuildWarData* war = account.Get<GuildWarManager>().guildWar())
    all["?war"] = Line(Forts(war->territories()), DefendedBy(account.KesplayerGukey(), war->territories()));
  if (const GuildWar2Data* war = account.Get<GuildWar2Manager>().guildWar())
    all["?airship war"] =
        Line(std::ranges::count_if(war->GetDeployingAirships(),
                                   [&](const auto& its) { return its.second.playerID == account.KesplayerGukey(); }),
             std::ranges::count_if(war->GetHealthFractionsForPlayerCharacters(),
                                   [](const auto& its) { return its.second <= 0; }));
  return all;
}

}  // namespace corvane

#include <numeric>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/vouchers/VoucherManager.h"
#include "features/worldmap/regions/WorldMap.h"
#include "journeys/BadMoments.h"
#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "realm/answers/Regions.h"
#include "realm/game/Hunts.h"
#include "realm/game/Vouchers.h"

namespace corvane {
namespace {

template <class... Values>
std::string Line(const Values&... values) {
  std::ostringstream line;
  ((line << values << ' '), ...);
  return std::move(line).str();
}

std::string Name(const char* kind, const QxGukey& id) { return std::string(kind) + ' ' + id.ToString(); }

std::int32_t Sum(const std::vector<std::int32_t>& counts) { return std::accumulate(counts.begin(), counts.end(), 0); }

}  // namespace

Belongings OwnedBy(realm::Player& player) {
  Belongings all;
  for (const auto& [currency, amount] : player.currencies)
    if (amount != 0) all[currency] = Line(amount);
  for (const QxItem_HeroItem& its : player.heroes)
    all[Name("hero", its.uniqueID)] = Line(its.heroKey, its.stars, its.xp, its.rank, its.rankXP, its.isAscended,
                                           its.isLocked, its.isActive, Sum(its.abilityUpgradeCount));
  for (const QxItem_EquipmentItem& its : player.equipment)
    all[Name("piece", its.uniqueID)] = Line(its.equipmentKey, its.stars, its.level, its.equippedHeroID.ToString());
  for (const QxItem_JewelItem& its : player.jewels)
    all[Name("jewel", its.uniqueID)] = Line(its.stars, its.level, its.equippedEquipmentID.ToString());
  for (const QxItem_BuildingItem& its : player.buildings) all["building " + its.buildingKey] = Line(its.level);
  for (const QxTeam_TeamData& its : player.teams) all[Name("team", its.teamID)] = Line(its.teamName, its.heroes.size());
  all["bounties"] = Line(player.Of<realm::Hunter>().bounties.size());
  all["letters"] = Line(player.Of<realm::Vouchers>().size());
  all["airships"] = Line(player.account.airships.size());
  all["experience"] = Line(player.account.accountXp, player.account.accountVIPXp);
  all["rifts"] = Line(player.map.regions.size(), player.map.epicRegions.size());
  all["away"] = Line(std::ranges::count_if(
      player.heroes, [&](const QxItem_HeroItem& its) { return realm::AnyBusy(player, {its.uniqueID}); }));
  return all;
}

Belongings ShownToPlayer() {
  const ClientAccountData& account = LocalPlayer();
  Belongings all;
  for (const auto& [currency, amount] : account.currency)
    if (amount != 0) all[std::string(currency)] = Line(amount);
  for (const auto* heroes : {&account.getAllHeroes(), &account.getAllInactiveHeroes()})
    for (const auto& its : *heroes)
      all[Name("hero", its->uniqueID)] =
          Line(its->BaseXMLName, its->Stars, its->XP, its->Rank, its->RankXP, its->IsAscended, its->IsLocked,
               heroes == &account.getAllHeroes(), Sum(its->AbilityUpgradeCount));
  for (const auto& its : account.getAllEquipment())
    all[Name("piece", its->uniqueID)] = Line(its->equipmentKey, its->stars, its->level, its->equippedHeroID.ToString());
  for (const auto& its : account.getAllJewels())
    all[Name("jewel", its->uniqueID)] = Line(its->stars, its->level, its->equippedEquipmentID.ToString());
  for (const auto& its : account.getAllBuildings()) all["building " + its->GetBuildingKey()] = Line(its->GetLevel());
  for (const auto& its : account.getAllTeams())
    all[Name("team", its->teamID)] = Line(its->getName(), its->getAllEntities().size());
  all["bounties"] = Line(account.Get<CorvaneRaidManager>().Bounties().size());
  all["letters"] = Line(account.Get<VoucherManager>().GetNumVouchers());
  all["airships"] = Line(account.getAllAirships().size());
  all["experience"] = Line(account.AccountXP(), account.AccountVIPXP());
  const WorldMap& map = account.Get<WorldMap>();
  all["rifts"] = Line(map.GetExploreRegions().size(), map.GetEpicRegions().size());
  const std::vector<QxGukey> away = account.getOccupiedItemIDsByContext(BusyContext::RiftExploreMission);
  all["away"] = Line(std::ranges::count_if(
      account.getAllHeroes(), [&](const auto& its) { return std::ranges::count(away, its->uniqueID) > 0; }));
  return all;
}

}  // namespace corvane

/*
 * Holds the latest records of a war and answers from them who controls, may attack or is occupied.
 * A full war replaces everything, a territory or node just its own record. Each of these calls
 * `OnChanged`, with which the second war recomputes its occupied heroes and airships. That war
 * also keeps travelling airships and the player's wounds in maps beside the shared records. Wounds
 * are judged against the clock when asked, so an answer can change without an update.
 */
#include "features/guildwar/WarData.h"

#include <algorithm>
#include <set>

#include "account/ClientAccountData.h"
#include "features/guildwar/events.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"

namespace corvane {
namespace {

const CSVRowsByKey& PlansOf(const FirstWar&) { return GameData::Current().guildWarTerritoryData; }
const CSVRowsByKey& PlansOf(const SecondWar&) { return GameData::Current().guildWar2TerritoryData; }

/// Replaces the record with the same id, or adds it.
template <class Record>
void Put(std::vector<Record>& records, const Record& record, std::string Record::*id) {
  const auto old = std::ranges::find(records, record.*id, id);
  if (old == records.end())
    records.push_back(record);
  else
    *old = record;
}

// Node ids must be unique in the whole war, since `getNodeByID` returns the first match. A
// repeated id is just logged, and the war is used all the same.
template <class Territories>
void ReportSharedIDs(const Territories& territories) {
  std::set<std::string_view> seen;
  for (const auto& territory : territories)
    for (const auto& node : territory.nodes)
      if (!seen.insert(node.nodeID).second)
        Logger::Log("bad node ID found: " + node.nodeID + " in territory " + territory.territoryID);
}

}  // namespace

template <class War>
void WarData<War>::setWar(typename War::War war, const WarTimes& when) {
  // Compares with the old war, so it must come before the move below. The plan is set again just
  // for another map.
  if (war_.warMapID != war.warMapID) SetPlan(PlansOf(War())[war.warMapID]);
  war_ = std::move(war);
  times = when;
  SetGuilds(war_.guilds);
  SetPlayers(war_.players, LocalPlayer().KesplayerGukey());
  ReportSharedIDs(war_.territories);
  OnChanged();
}

template <class War>
void WarData<War>::updateTerritory(const Territory& territory) {
  std::vector<std::string> attacked;
  // Compared before the records are replaced, since afterwards the old holder is gone. If n1
  // passes from guild A to B, n2 stays and n3 is new, n1 alone is reported.
  for (const Node& node : territory.nodes) {
    const Node* old = getNodeByID(node.nodeID);
    if (old && old->controllingGuildID != node.controllingGuildID) attacked.push_back(node.nodeID);
  }
  Put(war_.territories, territory, &Territory::territoryID);
  OnChanged();
  // Fired last, so that listeners find the new holder in the records.
  for (std::string& nodeID : attacked) EventManager::Fire(WarNodeAttacked<War>(std::move(nodeID)));
}

template <class War>
void WarData<War>::updateNode(const Node& node) {
  const auto territory = std::ranges::find(war_.territories, node.territoryID, &Territory::territoryID);
  // A node of an unknown territory is dropped. In contrast to `updateTerritory` no event is fired,
  // and the territory's own holder stays as it was.
  if (territory != war_.territories.end()) Put(territory->nodes, node, &Node::nodeID);
  OnChanged();
}

template <class War>
const typename War::Territory* WarData<War>::getTerritoryByID(std::string_view territoryID) const {
  const auto territory = std::ranges::find(war_.territories, territoryID, &Territory::territoryID);
  return territory == war_.territories.end() ? nullptr : &*territory;
}

template <class War>
const typename War::Node* WarData<War>::getNodeByID(std::string_view nodeID) const {
  for (const Territory& territory : war_.territories) {
    const auto node = std::ranges::find(territory.nodes, nodeID, &Node::nodeID);
    if (node != territory.nodes.end()) return &*node;
  }
  return nullptr;
}

template <class War>
QxGukey WarData<War>::ControllingGuildForTerritory(std::string_view territoryID) const {
  const Territory* territory = getTerritoryByID(territoryID);
  return territory ? territory->controllingGuildID : QxGukey();
}

template <class War>
bool WarData<War>::guildControlsTerritory(const QxGukey& guildID, std::string_view territoryID) const {
  // Without the first test, an empty guild id would equal the empty key of a free or unknown
  // territory, and a player without a guild would seem to control it.
  return !guildID.IsEmpty() && ControllingGuildForTerritory(territoryID) == guildID;
}

template class WarData<FirstWar>;
template class WarData<SecondWar>;

// --- first war ---

bool GuildWarData::guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const {
  // The home opens itself but not its neighbours, which need control of a territory beside them.
  // With home, B and C in a row, a guild that controls nothing can attack just its home. Once it
  // controls B, it can also attack B and C.
  return IsHomeOf(guildID, territoryID) || guildControlsTerritory(guildID, territoryID) ||
         std::ranges::any_of(getAdjacencyListForTerritory(territoryID),
                             [&](const std::string& neighbour) { return guildControlsTerritory(guildID, neighbour); });
}

// --- second war ---

void GuildWar2Data::setWar(QxGuildWar2_War war, const WarTimes& when) {
  std::vector<DamageData> damage;
  for (const QxGuildWar2_PlayerCharacterDamageData& its : war.warCharacterDamageData)
    if (its.playerID == LocalPlayer().KesplayerGukey()) damage.push_back(its.characterDamageData);
  // Both maps are filled while `war` is still intact and before the shared `setWar`, whose
  // `OnChanged` reads the travelling airships together with the new territories.
  UpdateCharacterDamage(damage);
  UpdateDeployingAirships(war.deployingAirships);
  WarData::setWar(std::move(war), when);
}

bool GuildWar2Data::guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const {
  return IsHomeOf(guildID, territoryID) || guildControlsTerritory(guildID, territoryID);
}

bool GuildWar2Data::CanDeployToTerritory(const QxGukey& guildID, std::string_view territoryID) const {
  // Take A, B and C in a row, none of them the guild's home, and a guild holding just A. An
  // airship can go to B, but not to A, which is open already, nor to C, which touches nothing of
  // the guild.
  return !guildCanAttackTerritory(guildID, territoryID) &&
         std::ranges::any_of(getAdjacencyListForTerritory(territoryID),
                             [&](const std::string& neighbour) { return guildControlsTerritory(guildID, neighbour); });
}

bool GuildWar2Data::IsPlayerDeployedAtTerritory(const QxGukey& playerID, std::string_view territoryID) const {
  const Territory* territory = getTerritoryByID(territoryID);
  return territory &&
         std::ranges::count(territory->deployedAirships, playerID, &QxGuildWar2_DeployedAirshipTask::playerID) > 0;
}

bool GuildWar2Data::PlayerCanAttackTerritory(const QxGukey& playerID, const QxGukey& guildID,
                                             std::string_view territoryID) const {
  return guildCanAttackTerritory(guildID, territoryID) || IsPlayerDeployedAtTerritory(playerID, territoryID);
}

void GuildWar2Data::UpdateDeployingAirships(const std::vector<DeployingTask>& tasks) {
  deploying_.clear();
  for (const DeployingTask& task : tasks) deploying_[task.airshipID] = task;
  RefreshOccupiedIDs();
}

std::int32_t GuildWar2Data::GetSpeedUpCostForDeployingTask(const DeployingTask& task) {
  const auto seconds = static_cast<float>((task.endTime - ClientTime::CurrentTime()).TotalSeconds());
  const auto factor = GameData::Current().gameDefs.Get<float>("deploying_airship_speed_up_cost_factor");
  // Past the end time the seconds are negative and count as 0. With a factor of 0.5, 91 seconds
  // give 45.5 and so 45.
  return TruncateToInt32(factor * std::max(seconds, 0.0f));
}

void GuildWar2Data::UpdateCharacterDamage(const std::vector<DamageData>& damage) {
  damage_.clear();
  for (const DamageData& its : damage) damage_[its.characterID] = its;
}

float GuildWar2Data::HealthFraction(const DamageData& damage) {
  // A fallen hero recovers by the clock while the record keeps its 0: this gives 0 until the
  // respawn date has passed and 1 after it. A fraction above 0 is returned as it is, whatever the
  // date.
  return damage.healthPerc <= 0 && damage.respawnDate < ClientTime::CurrentTime() ? 1 : damage.healthPerc;
}

float GuildWar2Data::GetHealthFractionForCharacter(const QxGukey& characterID) const {
  const auto its = damage_.find(characterID);
  return its == damage_.end() ? 1 : HealthFraction(its->second);
}

std::unordered_map<QxGukey, float> GuildWar2Data::GetHealthFractionsForPlayerCharacters() const {
  std::unordered_map<QxGukey, float> fractions;
  for (const auto& [id, damage] : damage_)
    if (damage.healthPerc > 0 || damage.respawnDate > ClientTime::CurrentTime()) fractions[id] = damage.healthPerc;
  return fractions;
}

void GuildWar2Data::RefreshOccupiedIDs() {
  std::vector<QxGukey> busy;
  const auto add = [&](const QxGukey& airshipID, const std::vector<QxGukey>& heroes) {
    // An empty airship id is skipped, but the heroes still count as busy, for example when a team
    // holds a node without an airship.
    if (!airshipID.IsEmpty()) busy.push_back(airshipID);
    busy.insert(busy.end(), heroes.begin(), heroes.end());
  };
  const QxGukey player = LocalPlayer().KesplayerGukey();
  for (const Territory& territory : territories()) {
    for (const QxGuildWar2_DeployedAirshipTask& task : territory.deployedAirships)
      if (task.playerID == player) add(task.airshipID, task.participantIDs);
    for (const Node& node : territory.nodes)
      if (node.controllingPlayerID == player) add(node.controllingAirshipID, node.controllingTeamIDs);
  }
  for (const auto& [id, task] : deploying_)
    if (task.playerID == player) add(id, task.participantIDs);
  SetOccupiedIDs(std::move(busy));
}

}  // namespace corvane

#include "features/guildwar/WarData.h"

#include <algorithm>
#include <set>

#include "account/ClientAccountData.h"
#include "features/guildwar/events.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

const CSVRowsByKey& PlansOf(const FirstWar&) { return GameData::Current().guildWarTerritoryData; }

/// The record with that id takes the place of the old one, or comes in anew.
template <class Record>
void Put(std::vector<Record>& records, const Record& record, std::string Record::*id) {
  const auto old = std::ranges::find(records, record.*id, id);
  if (old == records.end())
    records.push_back(record);
  else
    *old = record;
}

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
  if (war_.warMapID != war.warMapID) SetPlan(PlansOf(War())[war.warMapID]);
  war_ = std::move(war);
  times = when;
  SetGuilds(war_.guilds);
  SetPlayers(war_.players, LocalPlayer().KesplayerGukey());
  ReportSharedIDs(war_.territories);
}

template <class War>
void WarData<War>::updateTerritory(const Territory& territory) {
  std::vector<std::string> attacked;
  for (const Node& node : territory.nodes) {
    const Node* old = getNodeByID(node.nodeID);
    if (old && old->controllingGuildID != node.controllingGuildID) attacked.push_back(node.nodeID);
  }
  Put(war_.territories, territory, &Territory::territoryID);
  for (std::string& nodeID : attacked) EventManager::Fire(WarNodeAttacked<War>(std::move(nodeID)));
}

template <class War>
void WarData<War>::updateNode(const Node& node) {
  const auto territory = std::ranges::find(war_.territories, node.territoryID, &Territory::territoryID);
  if (territory != war_.territories.end()) Put(territory->nodes, node, &Node::nodeID);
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
  return !guildID.IsEmpty() && ControllingGuildForTerritory(territoryID) == guildID;
}

template <class War>
bool WarData<War>::territoryContainsGuild(std::string_view territoryID, const QxGukey& guildID) const {
  const Territory* territory = getTerritoryByID(territoryID);
  return territory && !guildID.IsEmpty() &&
         std::ranges::count(territory->nodes, guildID, &Node::controllingGuildID) > 0;
}

template class WarData<FirstWar>;

bool GuildWarData::guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const {
  return IsHomeOf(guildID, territoryID) || guildControlsTerritory(guildID, territoryID) ||
         std::ranges::any_of(getAdjacencyListForTerritory(territoryID),
                             [&](const std::string& neighbour) { return guildControlsTerritory(guildID, neighbour); });
}

}  // namespace corvane

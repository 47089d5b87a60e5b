#pragma once

#include <string>

#include "features/guildwar/Wars.h"
#include "foundation/EventManager.h"

namespace corvane {

// Each kind of war has its own events. They contain ids, since every push replaces the records. The war's manager fires
// the first three after it has updated its data. Screens listen to these, not to the server.

/// Fired when the whole war was updated or its phase has changed.
template <class War>
struct WarRefreshed : EventManagerEvent {};
template <class War>
struct WarTerritoryRefreshed : EventManagerEvent {
  explicit WarTerritoryRefreshed(std::string territoryID) : territoryID(std::move(territoryID)) {}
  std::string territoryID;
};
template <class War>
struct WarNodeRefreshed : EventManagerEvent {
  WarNodeRefreshed(std::string territoryID, std::string nodeID)
      : territoryID(std::move(territoryID)), nodeID(std::move(nodeID)) {}
  std::string territoryID, nodeID;
};

/// Fired when an update of a territory shows that another guild holds the node.
template <class War>
struct WarNodeAttacked : EventManagerEvent {
  explicit WarNodeAttacked(std::string nodeID) : nodeID(std::move(nodeID)) {}
  std::string nodeID;
};

/// Fired when the player taps a territory of the board.
template <class War>
struct WarTerritoryClicked : EventManagerEvent {
  explicit WarTerritoryClicked(std::string territoryID) : territoryID(std::move(territoryID)) {}
  std::string territoryID;
};
/// Fired when the player wants to attack or defend a node.
template <class War>
struct WarNodeClicked : EventManagerEvent {
  explicit WarNodeClicked(std::string nodeID) : nodeID(std::move(nodeID)) {}
  std::string nodeID;
};

using GuildWarRefreshMessage = WarRefreshed<FirstWar>;
using GuildWarNodeClickedMessage = WarNodeClicked<FirstWar>;
using GuildWarNodeAttackedMessage = WarNodeAttacked<FirstWar>;

using GuildWar2RefreshMessage = WarRefreshed<SecondWar>;
using GuildWar2RefreshTerritory = WarTerritoryRefreshed<SecondWar>;
using GuildWar2TerritoryClickedMessage = WarTerritoryClicked<SecondWar>;
using GuildWar2NodeClickedMessage = WarNodeClicked<SecondWar>;

/// Fired when the list of travelling airships has changed.
struct GuildWar2DeployingAirshipsRefreshedMessage : EventManagerEvent {};
/// Fired when the health of the player's heroes has changed.
struct QxGuildWar2CharacterDamageUpdatedMessage : EventManagerEvent {};
/// Fired when the player taps a travelling airship. A second tap hides its details.
struct GuildWar2ToggleShowDeployingTask : EventManagerEvent {
  explicit GuildWar2ToggleShowDeployingTask(const QxGukey& airshipID) : airshipID(airshipID) {}
  QxGukey airshipID;
};

/// Fired when the player did something for the guild in the war that the chat should announce.
struct GuildWarNews : EventManagerEvent {
  enum class Kind : std::int32_t { TerritoryTaken, FortBuilt, BountySet, BoostBought };
  GuildWarNews(Kind kind, std::string what, std::string previousGuild = {})
      : kind(kind), what(std::move(what)), previousGuild(std::move(previousGuild)) {}
  Kind kind;
  std::string what;           ///< text key of the territory's name, or the boost's id
  std::string previousGuild;  ///< previous holder, or empty
};

}  // namespace corvane

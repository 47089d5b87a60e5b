#pragma once

#include <string>

#include "features/guildwar/Wars.h"
#include "foundation/EventManager.h"

namespace corvane {

// Each kind of war has events of its own. They name territories and nodes by their ids, as every push replaces the
// records. The first three are fired by the war's manager once its model is up to date; screens hear these, and never
// the server.

/// The whole war is new.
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

/// A node has another guild. The model fires it while it takes over a territory.
template <class War>
struct WarNodeAttacked : EventManagerEvent {
  explicit WarNodeAttacked(std::string nodeID) : nodeID(std::move(nodeID)) {}
  std::string nodeID;
};

/// The player taps a territory of the board.
template <class War>
struct WarTerritoryClicked : EventManagerEvent {
  explicit WarTerritoryClicked(std::string territoryID) : territoryID(std::move(territoryID)) {}
  std::string territoryID;
};
/// The player wants to attack or defend a node.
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

/// Other airships are on their way now.
struct GuildWar2DeployingAirshipsRefreshedMessage : EventManagerEvent {};
/// The player's heroes are hurt, or well again.
struct QxGuildWar2CharacterDamageUpdatedMessage : EventManagerEvent {};
/// The player taps an airship on its way. Once more hides what is shown of it.
struct GuildWar2ToggleShowDeployingTask : EventManagerEvent {
  explicit GuildWar2ToggleShowDeployingTask(const QxGukey& airshipID) : airshipID(airshipID) {}
  QxGukey airshipID;
};

/// What the player has done for the guild in the war, and all should hear of in the chat.
struct GuildWarNews : EventManagerEvent {
  enum class Kind : std::int32_t { TerritoryTaken, FortBuilt, BountySet, BoostBought };
  GuildWarNews(Kind kind, std::string what, std::string previousGuild = {})
      : kind(kind), what(std::move(what)), previousGuild(std::move(previousGuild)) {}
  Kind kind;
  std::string what;           ///< the key of the territory's name, or the boost
  std::string previousGuild;  ///< from whom it was taken; empty: from nobody
};

}  // namespace corvane

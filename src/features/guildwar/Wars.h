#pragma once

#include "account/FeatureManager.h"
#include "protocol/guildwar.h"

namespace corvane {

class GuildWarData;
class GuildWarManager;
class GuildWarNodeContentCell;
class GuildWarTeamManagerContentCell;

/// What a kind of guild war is made of. All that its model, its screens and its dialogs do in the same way as the other
/// kind's is written once, as a class template over this; the bodies stand in the `.cpp` files, which make them for
/// each war. The final classes keep their own names and what only they can do:
///
///   class GuildWarManager final : public WarManager<FirstWar> { ... };
struct FirstWar {
  using Data = GuildWarData;
  using Manager = GuildWarManager;
  using NodeCell = GuildWarNodeContentCell;
  using TeamManagerCell = GuildWarTeamManagerContentCell;

  using War = QxGuildWar_War;
  using Territory = QxGuildWar_Territory;
  using Node = QxGuildWar_Node;

  using GetStateRequest = QxGuildWar_GetStateRequest;
  using GetTeamRequest = QxGuildWar_GetTeamRequest;
  using BuildFortRequest = QxGuildWar_BuildFortRequest;
  using SetBountyRequest = QxGuildWar_SetBountyRequest;

  using ClearDefenseMessageRequest = QxGuildWar_ClearDefenseMessageRequest;
  using ClearToastMessageRequest = QxGuildWar_ClearToastMessageRequest;
  using SetDefenseRequest = QxGuildWar_SetDefenseRequest;
  using ClaimFreeArtifactCoreRequest = QxGuildWar_ClaimFreeArtifactCoreRequest;
  using ClaimPointsRequest = QxGuildWar_ClaimPointsRequest;

  using RefreshState = QxGuildWar_RefreshStateMessage;
  using RefreshTerritory = QxGuildWar_RefreshTerritoryMessage;
  using RefreshNode = QxGuildWar_RefreshNodeMessage;
  using MajorityChanged = QxGuildWar_MajorityTerritoryControlChangedMessage;
  using Maintenance = QxGuildWar_MaintenanceMessage;

  static std::int32_t FreeArtifactPerTick(const Node& node) { return node.freeartifactPerTick; }

  static constexpr BusyContext busyContext = BusyContext::GuildWar;
  static constexpr const char* screen = "GuildWar";
  static constexpr const char* territoryDialog = "GuildWarTerritory";
  static constexpr const char* teamManagerDialog = "GuildWarTeamManager";
  static constexpr const char* board = "GuildWarBoard";  ///< the template, of the bundle "guildwarbase2"
};

}  // namespace corvane

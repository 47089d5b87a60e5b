/*
 * Describes each of the two guild wars as a struct of type aliases, constants and one small
 * function, with no data per object. A shared template takes one of them as its War parameter and
 * reaches everything specific through it, for example War::Manager for the model and
 * War::BuildFortRequest for the message to send. Both structs offer the same member names, so a
 * member that shared code uses must be added to both, or the instantiation for the other war won't
 * compile.
 */
#pragma once

#include "account/FeatureManager.h"
#include "battle/flow/MissionType.h"
#include "protocol/guildwar.h"
#include "protocol/guildwar2.h"
#include "protocol/task.h"

namespace corvane {

// Declarations are enough because the aliases only name these classes. This avoids including their
// headers, some of which need this one for their base classes. Code that uses members through an
// alias must include the full definition itself, as the toasts do with WarData.h.
class GuildWar2Data;
class GuildWar2Manager;
class GuildWar2NodeContentCell;
class GuildWar2TeamManagerCellContainer;
class GuildWarData;
class GuildWarManager;
class GuildWarNodeContentCell;
class GuildWarTeamManagerContentCell;

/// The types and settings of a kind of guild war. Models, screens and dialogs that both kinds share are class templates
/// over this, instantiated in their `.cpp` files. The final classes keep their own names and add what only they need:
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
  using BeginMissionRequest = QxGuildWar_BeginMissionRequest;
  using BuildFortRequest = QxGuildWar_BuildFortRequest;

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

  // The field is spelled differently in the two protocols, freeartifactPerTick here and
  // freeArtifactPerTick in the second war. Shared code calls this function so that it compiles for
  // both.
  static std::int32_t FreeArtifactPerTick(const Node& node) { return node.freeartifactPerTick; }

  // Each war has its own value, so a team that is busy in one can be told apart from a team in the
  // other.
  static constexpr BusyContext busyContext = BusyContext::GuildWar;
  // The pointless-looking pair in one declaration shares its type; both are compile-time constants
  // and can be used as template arguments or case labels.
  static constexpr MissionType againstGuards = MissionType::GuildWarPvE, againstPlayer = MissionType::GuildWarPvP;
  static constexpr const char* screen = "GuildWar";
  static constexpr const char* territoryDialog = "GuildWarTerritory";
  static constexpr const char* teamManagerDialog = "GuildWarTeamManager";
  // Shared code must look the value up by this name; the string itself isn't a duration.
  static constexpr const char* attackShield = "guild_war_seconds_after_attack_shield";  ///< name of a setting
  static constexpr const char* board = "GuildWarBoard";  ///< template in the bundle "guildwarbase2"
};

/// Teams travel by airship, keep their wounds, and stay to defend the nodes that they take.
struct SecondWar {
  using Data = GuildWar2Data;
  using Manager = GuildWar2Manager;
  using NodeCell = GuildWar2NodeContentCell;
  using TeamManagerCell = GuildWar2TeamManagerCellContainer;

  using War = QxGuildWar2_War;
  using Territory = QxGuildWar2_Territory;
  using Node = QxGuildWar2_Node;

  using GetStateRequest = QxGuildWar2_GetStateRequest;
  using GetTeamRequest = QxGuildWar2_GetTeamRequest;
  using BeginMissionRequest = QxGuildWar2_BeginMissionRequest;
  using BuildFortRequest = QxGuildWar2_BuildFortRequest;

  using ClearDefenseMessageRequest = QxGuildWar2_ClearDefenseMessageRequest;
  using ClearToastMessageRequest = QxGuildWar2_ClearToastMessageRequest;
  using SetDefenseRequest = QxGuildWar2_SetDefenseRequest;
  using ClaimFreeArtifactCoreRequest = QxGuildWar2_ClaimFreeArtifactCoreRequest;
  using ClaimPointsRequest = QxGuildWar2_ClaimPointsRequest;

  using RefreshState = QxGuildWar2_RefreshStateMessage;
  using RefreshTerritory = QxGuildWar2_RefreshTerritoryMessage;
  using RefreshNode = QxGuildWar2_RefreshNodeMessage;
  using MajorityChanged = QxGuildWar2_MajorityTerritoryControlChangedMessage;
  using Maintenance = QxGuildWar2_MaintenanceMessage;

  // Counterpart of the function in FirstWar, with the same name and signature but the other
  // spelling of the field.
  static std::int32_t FreeArtifactPerTick(const Node& node) { return node.freeArtifactPerTick; }

  static constexpr BusyContext busyContext = BusyContext::GuildWar2;
  static constexpr MissionType againstGuards = MissionType::GuildWar2PvE, againstPlayer = MissionType::GuildWar2PvP;
  static constexpr const char* screen = "GuildWar2";
  static constexpr const char* territoryDialog = "GuildWar2Territory";
  static constexpr const char* teamManagerDialog = "GuildWar2TeamManager";
  // A separate name from that of the first war, so the two shields can have different lengths.
  static constexpr const char* attackShield = "guild_war2_seconds_after_attack_shield";
  // Differs from the first war's name, so shared code must read War::board rather than use a fixed
  // string.
  static constexpr const char* board = "GuildWar2Board";
};

}  // namespace corvane

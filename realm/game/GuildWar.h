#pragma once

#include <string>
#include <vector>

#include "foundation/Table.h"
#include "protocol/guildwar.h"
#include "protocol/guildwar2.h"
#include "protocol/task.h"
#include "realm/game/Player.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

/// The two kinds of war, by their messages.
struct FirstWar {
  using Record = QxGuildWar_War;
  using Territory = QxGuildWar_Territory;
  using Node = QxGuildWar_Node;
  using RefreshState = QxGuildWar_RefreshStateMessage;
  using RefreshTerritory = QxGuildWar_RefreshTerritoryMessage;
  using MajorityChanged = QxGuildWar_MajorityTerritoryControlChangedMessage;

  using GetStateRequest = QxGuildWar_GetStateRequest;
  using GetTeamRequest = QxGuildWar_GetTeamRequest;
  using ClaimFreeArtifactCoreRequest = QxGuildWar_ClaimFreeArtifactCoreRequest;
  using BuildFortRequest = QxGuildWar_BuildFortRequest;
  using ClaimPointsRequest = QxGuildWar_ClaimPointsRequest;
  using ClearDefenseMessageRequest = QxGuildWar_ClearDefenseMessageRequest;
};
/// Teams come by airship, keep their wounds, and stay to defend what they have won.
struct SecondWar {
  using Record = QxGuildWar2_War;
  using Territory = QxGuildWar2_Territory;
  using Node = QxGuildWar2_Node;
  using RefreshState = QxGuildWar2_RefreshStateMessage;
  using RefreshTerritory = QxGuildWar2_RefreshTerritoryMessage;
  using MajorityChanged = QxGuildWar2_MajorityTerritoryControlChangedMessage;

  using GetStateRequest = QxGuildWar2_GetStateRequest;
  using GetTeamRequest = QxGuildWar2_GetTeamRequest;
  using ClaimFreeArtifactCoreRequest = QxGuildWar2_ClaimFreeArtifactCoreRequest;
  using BuildFortRequest = QxGuildWar2_BuildFortRequest;
  using ClaimPointsRequest = QxGuildWar2_ClaimPointsRequest;
  using ClearDefenseMessageRequest = QxGuildWar2_ClearDefenseMessageRequest;
};

/// Heroes who are busy in a war, with their airship.
struct WarTeam {
  QxGukey playerID = {}, airshipID = {};
  std::vector<QxGukey> heroIDs = {};
  std::string nodeID = {};  ///< which they defend
};

/// A guild that somebody plays in fights against two others of the realm, whose members attack now and then.
template <class Kind>
struct GuildWar : Kind::Record {
  DateTime start, end;
  std::int32_t ticks = 0;  ///< counts of the banners

  void Keep(const auto& keep) {
    keep("war", static_cast<typename Kind::Record&>(*this));
    keep("start", start), keep("end", end), keep("ticks", ticks);
  }

  bool IsFoughtNow() const;
  typename Kind::Territory& Territory(const std::string& id);
  /// Throws Refusal when there is no such node, or it has changed since.
  typename Kind::Node& Node(const std::string& id, std::int32_t version);
  QxGuildWar_GuildInfo& GuildOf(const Player& player);
  /// The player's, towards a free artifact core.
  std::int32_t& ArtifactPointsOf(const Player& player);
  /// All who are busy in it.
  std::vector<WarTeam> Teams() const;
  /// Whether heroes and airships are among them, but for who defends that node.
  bool AnyBusy(const std::vector<QxGukey>& ids, const std::string& butAt) const;

  /// The territories with their places on the board.
  Rows Plan(const GameData& data) const;
  std::vector<std::string> NeighboursOf(const GameData& data, const std::string& territory) const;
  bool IsHomeOrHeld(const GameData& data, const QxGukey& guild, const std::string& territory);
  /// Or lies next to what the guild holds.
  bool CanReach(const GameData& data, const QxGukey& guild, const std::string& territory);

 private:
  Row PlaceOf(const GameData& data, const std::string& territory) const;
};

}  // namespace corvane::realm

#pragma once

#include <string>
#include <vector>

#include "foundation/Table.h"
#include "protocol/guildwar.h"
#include "protocol/guildwar2.h"
#include "protocol/task.h"
#include "realm/game/Player.h"
#include "realm/game/WarTimetable.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

/// The messages of the two kinds of guild war.
struct FirstWar {
  static constexpr const char* battles = "war_";  ///< start of the keys of its battles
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
/// In this war, teams travel by airship, stay wounded, and defend the nodes that they have conquered.
struct SecondWar {
  static constexpr const char* battles = "airship_war_";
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

/// Heroes and an airship that are busy in a war.
struct WarTeam {
  QxGukey playerID = {}, airshipID = {};
  std::vector<QxGukey> heroIDs = {};
  std::string nodeID = {};  ///< the node that they defend, if any
};

/// A war of a player's guild against two other guilds of the realm, whose members attack sometimes.
template <class Kind>
struct GuildWar : Kind::Record {
  DateTime start, end;
  std::int32_t ticks = 0;    ///< number of times that banners were counted
  DateTime counted = Now();  ///< time of the last of them

  void Keep(const auto& keep) {
    keep("war", static_cast<typename Kind::Record&>(*this));
    keep("start", start), keep("end", end), keep("ticks", ticks), keep("counted", counted);
  }

  DateTime FightStart() const { return start + TimeSpan::FromMinutes(WarTimetable::prepMinutes); }
  DateTime FightEnd() const { return end - TimeSpan::FromMinutes(WarTimetable::postMinutes); }
  bool IsFoughtNow() const { return Now() >= FightStart() && Now() < FightEnd(); }
  typename Kind::Territory& Territory(const std::string& id);
  /// Throws Refusal if the node does not exist or has changed since `version`.
  typename Kind::Node& Node(const std::string& id, std::int32_t version);
  QxGuildWar_GuildInfo& GuildOf(const Player& player);
  /// Returns the player's points for a free artifact core.
  std::int32_t& ArtifactPointsOf(const Player& player);
  /// Returns all busy teams.
  std::vector<WarTeam> Teams() const;
  /// Returns true if any of these heroes and airships is busy, except in the defence of the node `butAt`.
  bool AnyBusy(const std::vector<QxGukey>& ids, const std::string& butAt) const;

  /// Returns the territories with their positions on the board.
  Rows Plan(const GameData& data) const;
  std::vector<std::string> NeighboursOf(const GameData& data, const std::string& territory) const;
  bool IsHomeOrHeld(const GameData& data, const QxGukey& guild, const std::string& territory);
  /// The same, or next to a territory of the guild.
  bool CanReach(const GameData& data, const QxGukey& guild, const std::string& territory);

 private:
  Row PlaceOf(const GameData& data, const std::string& territory) const;
};

}  // namespace corvane::realm

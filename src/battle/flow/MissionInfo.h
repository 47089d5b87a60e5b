#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "account/PerkManager.h"
#include "account/TeamType.h"
#include "battle/BattleMemory.h"
#include "battle/flow/MissionStage.h"
#include "battle/flow/MissionType.h"
#include "battle/flow/MissionXML.h"
#include "protocol/mission.h"

namespace corvane {

class BattleEntity;
class QxMultiplayer_Team;

/// What a battle is fought with: the player's side, the stages with their enemies, and the server's permission. All
/// that the battle makes belongs to it, so that results and portraits can be shown when the battle has gone.
class MissionInfo {
 public:
  static constexpr std::int32_t noLevel = -1;

  /// Of units that the caller has, who fight as clones. The caller may put other enemies into the stages. These throw
  /// FormatError when there is no readable definition of the mission.
  MissionInfo(std::span<const std::shared_ptr<BattleEntity>> units, std::string missionFilename, MissionType type,
              const QxGukey& opponentGukey = {}, std::int32_t nodeLevelOverride = noLevel);
  /// Of the server's permission, with the player's heroes and borrowed ones. Who is missing is left out and reported.
  explicit MissionInfo(QxMission_MissionInfo permission, std::int32_t nodeLevelOverride = noLevel);
  // The form within recorded battles: who fought, of what type, and the stages' teams and arenas.
  explicit MissionInfo(const JsonObject& json);
  static std::shared_ptr<MissionInfo> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;
  MissionInfo(const MissionInfo&) = delete;

  BattleMemory memory;

  std::string missionName;         ///< for the player
  std::string missionDescription;  ///< in the list of recorded battles
  std::string missionXMLFilename;
  std::shared_ptr<const MissionXML> missionXML;
  MissionType missionType = MissionType::Battle;
  bool allowContinue = false;  ///< after a defeat, when the player pays

  std::shared_ptr<Team> primaryTeam;
  std::vector<MissionStage> stages;
  PerkManager playerTeamPerkManager;
  PerkManager opponentTeamPerkManager;
  QxGukey opponentGukey;  ///< the player to whom the other side belongs

  const QxMission_Ticket& ticket() const { return permission_.ticket; }
  const QxGukey& ticketID() const { return ticket().ticket; }
  /// The server's, for a battle that was made of teams before it was asked.
  void SetTicketID(const QxGukey& id) { permission_.ticket.ticket = id; }
  const std::string& getNodeKey() const { return ticket().nodeKey; }

  /// To which tagged enemies grow.
  std::int32_t getNodeLevel() const;
  /// When the map does not know the node.
  void __SetCustomMissionDebugLevel(std::int32_t level) { customDebugLevel_ = level; }

  /// Co-op partners' heroes fight on the player's side.
  void AddAllyTeams(const std::vector<QxMultiplayer_Team>& teams);
  /// Drawn from the mission's pool, by weight.
  std::shared_ptr<Character> GetCharacterFromPool(const StageXML::EnemyEntry& entry) const;

  static TeamType opposingTeam(TeamType team) {
    return team == TeamType::Player ? TeamType::Opponent : TeamType::Player;
  }

 private:
  void SetDefinition(std::shared_ptr<const MissionXML> xml);
  void AddClone(const BattleEntity& unit, bool isLeader);

  QxMission_MissionInfo permission_;
  std::int32_t nodeLevelOverride_ = noLevel;
  std::int32_t customDebugLevel_ = noLevel;
};

}  // namespace corvane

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

/// The input of a battle: the player's team, the stages with their enemies, and the server's permission. It also owns
/// everything that the battle creates, so that results and portraits can be shown afterwards.
class MissionInfo {
 public:
  static constexpr std::int32_t noLevel = -1;

  /// Creates a battle with clones of these units. The caller can replace the enemies of the stages. Throws FormatError
  /// if the mission's definition is missing or invalid.
  MissionInfo(std::span<const std::shared_ptr<BattleEntity>> units, std::string missionFilename, MissionType type,
              const QxGukey& opponentGukey = {}, std::int32_t nodeLevelOverride = noLevel);
  /// Creates a battle from the server's permission, with the player's and borrowed heroes. Reports and omits missing
  /// heroes.
  explicit MissionInfo(QxMission_MissionInfo permission, std::int32_t nodeLevelOverride = noLevel);
  // The format of recorded battles: units, mission type, and the teams and arenas of the stages.
  explicit MissionInfo(const JsonObject& json);
  static std::shared_ptr<MissionInfo> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;
  MissionInfo(const MissionInfo&) = delete;

  BattleMemory memory;

  std::string missionName;         ///< localised
  std::string missionDescription;  ///< for the list of recorded battles
  std::string missionXMLFilename;
  std::shared_ptr<const MissionXML> missionXML;
  MissionType missionType = MissionType::Battle;
  bool allowContinue = false;  ///< the player can pay to continue after a defeat

  std::shared_ptr<Team> primaryTeam;
  std::vector<MissionStage> stages;
  PerkManager playerTeamPerkManager;
  PerkManager opponentTeamPerkManager;
  QxGukey opponentGukey;  ///< owner of the opposing team

  const QxMission_Ticket& ticket() const { return permission_.ticket; }
  const QxGukey& ticketID() const { return ticket().ticket; }
  /// Sets the server's ticket if the battle was created before it was requested.
  void SetTicketID(const QxGukey& id) { permission_.ticket.ticket = id; }
  const std::string& getNodeKey() const { return ticket().nodeKey; }

  /// The level for tagged enemies.
  std::int32_t getNodeLevel() const;
  /// Used if the level of the node is unknown.
  void __SetCustomMissionDebugLevel(std::int32_t level) { customDebugLevel_ = level; }

  /// Adds the heroes of co-op partners to the player's side.
  void AddAllyTeams(const std::vector<QxMultiplayer_Team>& teams);
  /// Chooses a random enemy from the mission's pool by weight.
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
